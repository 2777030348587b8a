/*
 * Tests how bundles and text layouts become live objects. The bundle tests write files to a
 * temporary folder, point the static Resources.ContentFolder at it, and at the end restore the
 * folder and close the bundle. The layout tests parse text into object trees and look at the
 * references, values and reported errors that result. Shelf is the component those layouts fill:
 * its fields receive parsed values, and its Callable methods record what button taps pass to them.
 */
using System.Numerics;
using Vandor.Engine.UI;

namespace Vandor.Engine.Tests;

public class LayoutTests : EngineTest
{
    public sealed class Shelf : Component
    {
        /// <summary>
        /// Filled from the layout by field name: Title and Rows from paths to nodes, Rise from
        /// time:value pairs, and Places from number pairs separated by semicolons.
        /// </summary>
        public Label? Title;
        public SceneObject[] Rows = [];
        public Curve? Rise;
        public List<Vector2> Places = [];
        public readonly List<object?> Heard = [];

        /// <summary>
        /// The two overloads differ only in the type of their argument, so a call from a layout
        /// must be matched by what is written: 7 leads here, 'x' to the one below.
        /// </summary>
        [Callable]
        public void Hear(int number) => Heard.Add(number);

        [Callable]
        public void Hear(string text) => Heard.Add(text);

        [Callable]
        public void Turn(Pivot side) => Heard.Add(side);

        /// <summary>
        /// Lacks the Callable attribute, so a layout that names it gets an error and a tap on that
        /// button adds nothing to Heard.
        /// </summary>
        public void Hidden() => Heard.Add("hidden");
    }

    [Fact]
    public void A_patched_bundle_is_loaded_even_if_the_old_one_is_in_use()
    {
        var (folder, usual) = (Directory.CreateTempSubdirectory("vandor-bundle"), Resources.ContentFolder);
        Resources.ContentFolder = folder.FullName;
        void Write(string text)
        {
            var bundle = new BundleWriter();
            bundle.Add("text", "word", text);
            bundle.Save(Path.Combine(folder.FullName, "bundles", "words"));
        }
        Write("old");
        var old = Resources.Load<string>("words", "word");
        Resources.Close("words");
        // Closing the bundle doesn't forget an asset that is still referenced, so loading it again
        // gives the same instance.
        Assert.Same(old, Resources.Load<string>("words", "word"));
        // Called before the new file is written; after it, the same name is read from the new
        // bundle.
        Resources.Renew("words");
        Write("new");
        Assert.Equal(("old", "new"), (old, Resources.Load<string>("words", "word")));
        Resources.ContentFolder = usual;
        Resources.Close("words");
        folder.Delete(true);
    }

    [Fact]
    public void Unused_textures_are_released()
    {
        var (folder, usual) = (Directory.CreateTempSubdirectory("vandor-bundle"), Resources.ContentFolder);
        Resources.ContentFolder = folder.FullName;
        var bundle = new BundleWriter();
        foreach (var name in (string[])["shown", "seen"])
            bundle.Add("texture", name, static writer => AssetFiles.WriteTexture(writer, 1, 1, new byte[4]));
        bundle.Save(Path.Combine(folder.FullName, "bundles", "pictures"));
        // One texture stays referenced by a local variable, while the other is held through a weak
        // reference and may be collected.
        var (shown, seen) = (Resources.Load<Texture>("pictures", "shown"), LookAt("seen"));
        Resources.DropUnreferenced();
        GC.Collect();
        Assert.False(seen.IsAlive);
        Assert.Same(shown, Resources.Load<Texture>("pictures", "shown"));
        Assert.NotNull(Resources.Load<Texture>("pictures", "seen"));
        Resources.ContentFolder = usual;
        Resources.Close("pictures");
        folder.Delete(true);

        // Without this, the texture could be kept alive by a temporary in the calling method, and
        // the check after the collection would fail.
        [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
        static WeakReference LookAt(string picture) => new(Resources.Load<Texture>("pictures", picture));
    }

    [Fact]
    public void Templates_are_filled_and_take_the_nodes_below_their_use()
    {
        Layouts.AddShared(
            """
            style big font=40
            define Frame
              Panel frame depth=3
                Label title style=big text={title:none}
                Node inside slot
            """,
            "shared"
        );
        // Values given at the use replace those of the template: first gets depth 9 instead of 3
        // and its own title, while second falls back to "none". The child goes into the node
        // marked as slot.
        var made = Layouts.Parse(
            """
            Node window
              use Frame first title="Two words" depth=9
                Node child
              use Frame second
              +Shelf Title=first/title Rows=first;second/inside Rise="0:0 1:2" Places=1,2;3,4
            """,
            "test"
        );
        Assert.Empty(Lines.Errors);
        var shelf = made.Get<Shelf>()!;
        Assert.Equal(("Two words", 40), (shelf.Title!.Text, shelf.Title.FontSize));
        Assert.Equal("none", made.Find("second/title")!.Get<Label>()!.Text);
        Assert.NotNull(made.Find("first/inside/child"));
        Assert.Equal(9, made.Find("first")!.Get<Panel>()!.Depth);
        Assert.Equal([made.Find("first")!, made.Find("second/inside")!], shelf.Rows);
        Assert.Equal([new(1, 2), new(3, 4)], shelf.Places);
        Assert.Equal(2, shelf.Rise!.Evaluate(1));

        // In a copied tree, references between its nodes must lead to the copy's own nodes, not to
        // those of the source.
        var copy = Objects.Copy(made);
        Assert.Same(copy.Find("first/title")!.Get<Label>(), copy.Get<Shelf>()!.Title);
    }

    [Fact]
    public void A_wrong_line_is_reported_and_skipped()
    {
        var made = Objects.Copy(
            Layouts.Parse(
                """
                Node window
                  Button ok tap=Shelf.Hear(7);Shelf.Hear('x');Shelf.Turn(Left)
                  Button sly tap=Shelf.Hidden
                  Button lost tap=Nobody.Hear
                  Label text colour=red size=ten
                  Thing odd
                  +Shelf Title=nowhere
                  use Missing
                  Button blind tap=Shelf.Turn(3)
                """,
                "window.txt"
            )
        );
        Assert.Equal(
            ["(3)", "(4)", "(5)", "(5)", "(6)", "(7)", "(8)", "(9)"],
            Lines.Errors.Select(line => line[line.IndexOf('(')..(line.IndexOf(')') + 1)]).Order()
        );
        Assert.All(Lines.Errors, line => Assert.StartsWith("window.txt(", line));
        made.Find("ok")!.Get<Button>()!.Tap();
        made.Find("sly")!.Get<Button>()!.Tap();
        // Only the first button has valid calls, and they run in the order written. The refused
        // one adds nothing.
        Assert.Equal([7, "x", Pivot.Left], made.Get<Shelf>()!.Heard);
        Assert.NotNull(made.Find("odd"));
    }

    [Theory]
    [InlineData("../secrets")]
    [InlineData("/etc/passwd")]
    [InlineData("a/../../b")]
    [InlineData("C:\\x")]
    [InlineData("")]
    public void Asset_names_cannot_leave_their_folder(string name)
    {
        Assert.Null(Resources.SafePath("/data", name));
        Assert.Null(Resources.Load<string>(name, "text"));
    }
}
