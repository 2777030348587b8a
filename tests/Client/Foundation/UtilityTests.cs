/*
 * Checks small helpers for text parsing, queues, scene searches and object placement, and two
 * components with state of their own: HeadLookAt and the GameObjectDatabase singleton. The scene
 * tests build their objects with Tree or SceneObject, and the head test runs frames between its
 * changes because the neck turns gradually. Many expected values record how lenient or strict a
 * helper is with odd input.
 */
namespace Vandor.Client.Tests;

public class UtilityTests : ClientTest
{
    [Fact]
    public void Reads_values_from_texts()
    {
        var place = Vector3.Zero;
        MyUtil.GetVector3ToString(ref place, "1.5, 2,-3", false);
        Assert.Equal(new(1.5f, 2, -3), place);
        // The last argument flips the sign of Y alone: 2 becomes -2, while X and Z stay.
        MyUtil.GetVector3ToString(ref place, "1.5,2,-3", true);
        Assert.Equal(new(1.5f, -2, -3), place);
        // Fewer than three parts throw; no default is filled in.
        Assert.ThrowsAny<Exception>(() => MyUtil.GetVector3ToString(ref place, "1,2", false));
        Assert.Equal(MyUtil.StringToColor("255, 128, 0"), MyUtil.HexToColor("FF8000"));
        Assert.Equal("FF8000", MyUtil.ColorToHex(MyUtil.StringToColor("255,128,0")));
        // Rounds up to a power of two: 5 and 33 go up to 32 and 64, while 32 is one already and
        // stays.
        Assert.Equal((32, 32, 64), (MyUtil.GetPow2(5), MyUtil.GetPow2(32), MyUtil.GetPow2(33)));
        Assert.Equal(["a", "", "b"], StringUtils.GetSplitToStrings("a,,b", ","));
        // Letter case matters: "True" counts but "tRue" does not, and null gives false instead of
        // throwing.
        Assert.Equal([true, true, false, false], new[] { "True", "1", "tRue", null }.Select(StringUtils.GetBool));
    }

    [Fact]
    public void Queues_keep_their_order()
    {
        var queue = new Queue<int>([1, 2, 3, 2]);
        // Index 4 is one past the last of four entries, so nothing is removed. Remove then takes
        // out both 2s, not just the first.
        QueueUtils.RemoveAt(queue, 4);
        QueueUtils.Remove(queue, 2);
        Assert.Equal([1, 3], queue);
        QueueUtils.RemoveAt(queue, 0);
        Assert.Equal([3], queue);
    }

    [Fact]
    public void Finds_descendants_but_never_the_start_itself()
    {
        // The root bears the same name as a node below it, so a search that included its start
        // would return the wrong object.
        var root = Tree("Bip01 Head", "arm/Hand", "leg/Bip01 Head");
        Assert.Same(root.Find("leg/Bip01 Head"), GameObjectUtils.FindChildWithName(root, "Bip01 Head"));
        // The shallow search accepts a part of the name; FindChildWithName needs the whole name
        // and finds nothing for "Head".
        Assert.Same(root.Find("leg/Bip01 Head"), GameObjectUtils.ShallowFindChildWithName(root, "Head"));
        Assert.Null(GameObjectUtils.FindChildWithName(root, "Head"));
        // The last argument limits the depth: Hand, a child of arm, is out of reach at 0 and found
        // at 1.
        Assert.Empty(GameObjectUtils.FindChildrenListWithName(root, "Hand", 0));
        Assert.Single(GameObjectUtils.FindChildrenListWithName(root, "Hand", 1));
        Assert.Equal("/Bip01 Head/arm/Hand", GameObjectUtils.GetGameObjectPath(root.Find("arm/Hand")));
    }

    [Fact]
    public void Places_objects_on_a_line()
    {
        SceneObject[] items = [new("a"), null, new("c")];
        GameObjectUtils.PositionInGrid(items, Vector3.Zero, 2, 0, 0);
        // The null entry takes no place: with a spacing of 2, c stands at 0, right beside a at -2.
        Assert.Equal((-2f, 0f), (items[0].Transform.Position.X, items[2].Transform.Position.X));
    }

    [Fact]
    public void The_head_follows_only_targets_in_front()
    {
        var model = Tree("model", "neck");
        var target = new SceneObject("target").Transform;
        target.Position = new(5, 0, 10);
        var head = model.Add<HeadLookAt>();
        var neck = model.Find("neck").Transform;
        neck.Euler = new(0, 0, 30);
        // The bone is added while the component is off, so that it is already listed when the
        // component is switched on.
        head.Enabled = false;
        head.m_RotationBone.Add(new() { Bone = neck });
        head.Enabled = true;
        Steps(10);
        Assert.Equal(30, neck.Euler.Z, 2);
        head.m_Target = target;
        Steps(300);
        // The target is 5 to the side and 10 ahead, and atan(5 / 10) is 26.565 degrees. The 300
        // steps give the gradual turn time to settle.
        Assert.Equal(26.565, neck.Euler.Y, 1);
        // The neck also turns correctly if the model lies below another node and is turned round.
        model.Transform.SetParent(new SceneObject("level").Transform, keepWorld: true);
        (model.Transform.Euler, target.Position) = (new(0, 180, 0), new(-5, 0, -10));
        // Model and target are both turned by 180 degrees, so the target lies in the same
        // direction as seen from the model and the local angle must match the earlier one.
        Steps(300);
        Assert.Equal(26.565, neck.LocalEuler.Y, 1);
        model.Transform.Euler = default;
        target.Position = new(0, 0, -10);
        Steps(300);
        // With the target behind the model, the neck returns to the front. DeltaAngle lets an
        // angle just below 360 count as close to 0.
        Assert.Equal(0, Maths.DeltaAngle(0, neck.Euler.Y), 1);
    }

    [Fact]
    public void Templates_of_the_previous_zone_are_removed()
    {
        var database = GameObjectDatabase.instance;
        foreach (var path in new[] { "Prefabs/Entity/Mob/Wolf", "Prefabs/Entity/NPC/Smith", "Prefabs/Items/Player/Sword" })
            database.AddGameObject(path, SceneObject.NewTemplate(path));
        // With an empty list the wolf's template goes, while the player's item template outlives
        // the change of zone.
        database.ZoneDatabaseDelete([]);
        Assert.Null(database.InstantiateGameObject("Prefabs/Entity/Mob/Wolf"));
        Assert.Contains(Lines.All, line => line.Contains("InstantiateGameObject - Load Failed [Prefabs/Entity/Mob/Wolf]"));
        Assert.NotNull(database.InstantiateGameObject("Prefabs/Items/Player/Sword"));
    }
}
