/*
 * Checks that SubtitlesParser turns a SAMI file on disk into timed lines, returns null for files
 * without usable subtitles, and strips tags from text.
 */
namespace Vandor.Client.Tests;

public class SubtitlesTest : ClientTest
{
    const string File = """
        <SAMI>
        <HEAD><STYLE>P { }</STYLE></HEAD>
        <BODY>
        <SYNC Start=1000><P Class=ENCC>
        Two<br><font color=red>words</font>
        <SYNC Start=4000><P Class=ENCC>
        &nbsp;
        <SYNC Start=5000><P Class=ENCC>&nbsp;
        <SYNC Start=9000><P Class=ENCC>
        The
         end
        """;

    static string Write(string text)
    {
        var path = Path.Combine(Device.DataFolder, "film.smi");
        // The full name is needed because the constant File hides the class here.
        System.IO.File.WriteAllText(path, text);
        return path;
    }

    /// <summary>
    /// A br tag becomes a line break, but a break in the source does not. A blank entry reads
    /// differently by its place: on its own line it stays as written, behind the P tag it becomes a
    /// line break.
    /// </summary>
    [Fact]
    public void SubtitlesAreReadFromAFile() =>
        Assert.Equal(
            [(1000, "ENCC", "Two\nwords"), (4000, "ENCC", "&nbsp;"), (5000, "ENCC", "\n"), (9000, "ENCC", "The end")],
            SubtitlesParser.Parse(Write(File)).Select(line => (line.mSync_Start, line.mClass_Name, line.mContext))
        );

    [Theory]
    [InlineData("")]
    [InlineData("<SAMI>\n<HEAD>")]
    [InlineData("<SAMI>\n<BODY>\n<SYNC Start=soon><P Class=ENCC>\nHello")]
    [InlineData("<SAMI>\n<BODY>\n<SYNC Start=99999999999><P Class=ENCC>\nHello")]
    [InlineData("<SAMI>\n<BODY>\n<SYNC>")]
    public void OtherFilesHaveNoSubtitles(string text) => Assert.Null(SubtitlesParser.Parse(Write(text)));

    /// <summary>
    /// Text with a "&gt;" ahead of its first tag comes back unchanged, tags included.
    /// </summary>
    [Theory]
    [InlineData("a > b <i>c</i>", "a > b <i>c</i>")]
    [InlineData("<i>a</i> < b", "a < b")]
    public void TagsAreRemovedFromSubtitles(string text, string plain) => Assert.Equal(plain, SubtitlesParser.ConvertString(text));
}
