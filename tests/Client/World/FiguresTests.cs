/*
 * Checks components that change a figure's look or place: SwitchEquipment swaps clothes and
 * weapon, AttachWing adds a wing and a hand weapon, and ShakeObject moves an object about and puts
 * it back. The helpers build a bare skeleton and skinned parts, and Worn lists the skins below a
 * body for comparison after some Steps.
 */
namespace Vandor.Client.Tests;

public class FiguresTests : ClientTest
{
    static SceneObject Skeleton(string name)
    {
        var body = new SceneObject(name);
        foreach (var bone in (string[])["Chest", "Lhand_Bone", "Rhand_Bone"])
            new SceneObject(bone, body.Transform);
        return body;
    }

    /// <summary>
    /// The mesh names one bone that Skeleton makes and one, Tail, that it lacks, to cover both
    /// outcomes of the binding.
    /// </summary>
    static SceneObject Skin(string name)
    {
        var skin = new SceneObject(name).Add<SkinnedRenderer>();
        skin.Mesh = new Mesh { BoneNames = ["Chest", "Tail"] };
        return skin.Owner;
    }

    static string Worn(SceneObject body) =>
        string.Join(' ', body.GetAllInChildren<SkinnedRenderer>().Select(static skin => skin.Owner.Name).Order());

    [Fact]
    public void Clothes_are_replaced_completely()
    {
        var body = Skeleton("Ranger");
        var clothes = body.Add<SwitchEquipment>();
        (clothes.Helmet, clothes.body, clothes.Helmet2, clothes.body2) = (Skin("hat"), Skin("coat"), Skin("helmet"), Skin("plate"));
        (clothes.Weapon, clothes.Weapon2) = (new("bow"), new("long bow"));
        Steps(1);
        Assert.Equal("coat hat", Worn(body));
        Assert.False(clothes.Helmet.Active);
        // A bone that this body doesn't have stays null.
        Assert.Equal(["Chest", null], body.GetInChildren<SkinnedRenderer>().Bones.Select(static bone => bone?.Owner.Name));
        var hand = body.Find("Rhand_Bone").Transform;
        // ChangeEquipTest toggles, so its second call brings the first set back. Assert.Single
        // also proves that the old weapon has left the hand.
        foreach (var (worn, held) in (ReadOnlySpan<(string, string)>)[("helmet plate", "long bow"), ("coat hat", "bow")])
        {
            clothes.ChangeEquipTest();
            Steps(1);
            Assert.Equal(worn, Worn(body));
            Assert.StartsWith(held, Assert.Single(hand.Children).Owner.Name, StringComparison.Ordinal);
        }
    }

    [Fact]
    public void Wings_and_weapon_are_attached_and_get_events()
    {
        GameObjectDatabase.instance.AddGameObject("Prefabs/Items/NPC/sickle", SceneObject.NewTemplate("sickle"));
        var (body, heard) = (Skeleton("pedlar"), 0);
        var attach = body.Add<AttachWing>();
        (attach.Wing, attach.Weapon, attach._LeftHandWeapon) = (Skin("wing"), new("sickle") { Layer = Layers.NPC }, true);
        attach.eventOnLoadEnd += () => heard++;
        Steps(1);
        Assert.Equal(("wing", 1, 1, 0), (Worn(body), heard, Held("Lhand_Bone"), Held("Rhand_Bone")));

        int Held(string hand) => body.Find(hand).Transform.ChildCount;
    }

    [Fact]
    public void A_shaken_object_returns_to_its_position()
    {
        var thing = new SceneObject("thing").Add<ShakeObject>();
        thing.Transform.LocalPosition = new(3, 2, 1);
        thing.StartShake(0.05f, 0.3f);
        // This call comes while the first shake is running and must change nothing. The limit of
        // 0.0708 below is just above 0.05 times the root of 2, the distance for a shift of 0.05
        // along two axes.
        thing.StartShake(5, 9);
        var far = 0f;
        for (var i = 0; i < 15; i++)
        {
            Steps(1);
            far = Math.Max(far, Vector3.Distance(thing.Transform.LocalPosition, new(3, 2, 1)));
        }
        Assert.InRange(far, 0.001f, 0.0708f);
        Steps(60);
        Assert.Equal(new(3, 2, 1), thing.Transform.LocalPosition);
    }
}
