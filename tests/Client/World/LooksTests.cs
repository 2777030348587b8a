/*
 * Goes from the choice of parts to the models on a body. NewPartFullSet turns class, items and
 * hiding options into a PartFullSet, which the first tests compare by mesh name. Dressed gives
 * such a set to a ModelObj, whose meshes arrive over several steps, so a test waits for them with
 * Until. The last tests take effects from EfxMgr and follow them back to their pool or through the
 * register of their owner. The constructor supplies the tables and costumes that all this looks
 * up.
 */
namespace Vandor.Client.Tests;

/// <summary>Tests of heroes' equipment: which models are shown, how they are attached to the bones, and their effects.</summary>
public class LooksTests : ClientTest
{
    /// <summary>
    /// Digits of these ids return in the expected mesh names: Bow 10402 gives weapon_4_2, Helm
    /// 11202 armour_2_2, Plate 11303 armour_3_3 and Plate + 1 armour_3_4. Ring changes no part.
    /// When Leaf and Ember are both worn, the wing of Ember is shown.
    /// </summary>
    const int Bow = 10402,
        Helm = 11202,
        Plate = 11303,
        Ring = 12701,
        Leaf = 52001,
        Ember = 52002;

    public LooksTests()
    {
        GExcelTableMgr.LoadAllDataTableImmediately();
        new SceneObject("pools").Add<SpawnerMgr>();
        // A robe that replaces body and helmet; a cape; a full costume that also hides the weapon.
        GExcelTableMgr.Tables.ItemCostumeTable.Take(
            (TData_ItemCostume[])
                [
                    new()
                    {
                        ItemID = 1,
                        CostumeEquipSlotType = 3,
                        HasBodyArmor = 1,
                        HasHelm = 1,
                        BundleName = "ent_player",
                        Prefab = "robe",
                    },
                    new()
                    {
                        ItemID = 2,
                        CostumeEquipSlotType = 6,
                        HasWing = 1,
                        BundleName = "ent_player",
                        Prefab = "cape",
                    },
                    new()
                    {
                        ItemID = 3,
                        CostumeEquipSlotType = 3,
                        IsFull = 1,
                        HasWeapon = 1,
                        BundleName = "ent_player",
                        Prefab = "suit",
                    },
                ]
        );
    }

    static List<ITEM_INFO> Items(params int[] ids) => [.. ids.Select(id => new ITEM_INFO { item_id = id })];

    /// <summary>
    /// A missing part is written as a dash, so that each place in the string keeps standing for the
    /// same PartType.
    /// </summary>
    static string Shown(PartFullSet set) =>
        string.Join(' ', Enumerable.Range(0, (int)PartType.Max).Select(type => set[(PartType)type]?._meshPrefab ?? "-"));

    // Order of the expected parts: head, body, hands, feet, right and left weapon, wing, costume, hero.
    [Theory]
    [InlineData(2, new int[0], new int[0], new int[0], "", "part_2_2_0 part_2_3_0 part_2_4_0 part_2_5_0 part_2_1_0 - - - -")]
    [InlineData(
        4,
        new[] { Bow, Plate, Ring },
        new[] { Leaf, Ember },
        new int[0],
        "",
        "part_4_2_0 armour_3_3 part_4_4_0 part_4_5_0 - weapon_4_2 wing_2 - -"
    )]
    [InlineData(
        1,
        new[] { Helm },
        new[] { Leaf },
        new int[0],
        "helmet wing",
        "part_1_2_0 part_1_3_0 part_1_4_0 part_1_5_0 - part_1_1_0 - - -"
    )]
    [InlineData(1, new[] { Helm, Plate }, new[] { Leaf }, new[] { 1 }, "", "- robe part_1_4_0 part_1_5_0 - part_1_1_0 wing_1 - -")]
    [InlineData(
        1,
        new[] { Helm },
        new int[0],
        new[] { 1 },
        "costume",
        "armour_2_2_1_0 part_1_3_0 part_1_4_0 part_1_5_0 - part_1_1_0 - - -"
    )]
    [InlineData(3, new int[0], new[] { Leaf }, new[] { 2 }, "back", "part_3_2_0 part_3_3_0 part_3_4_0 part_3_5_0 part_3_1_0 - - - -")]
    [InlineData(3, new int[0], new[] { Leaf }, new[] { 3 }, "", "- suit - - - - - - -")]
    public void CostumesReplaceEquipmentUnlessHidden(int classId, int[] equipment, int[] wings, int[] costumes, string hidden, string shown)
    {
        // The words in hidden become the four switches. A hidden helmet falls back to the class's
        // own head, part_1_2_0, and a hidden robe lets the helmet beneath it return, whereas
        // hiding the back leaves out the Leaf wing as well as the cape.
        var custom = new ModelCustomSet();
        custom.Set(0, hidden.Contains("helmet"), hidden.Contains("wing"), hidden.Contains("costume"), hidden.Contains("back"));
        Assert.Equal(shown, Shown(ConstModelObj.NewPartFullSet(classId, Items(equipment), Items(wings), custom, Items(costumes), false)));
    }

    [Fact]
    public void AHelmetKeepsTheFaceVisible()
    {
        for (var classId = 1; classId <= 4; classId++)
        for (var head = 0; head < 3; head++)
        {
            var custom = new ModelCustomSet();
            custom.SetHeadType(head);
            var worn = ConstModelObj.NewPartFullSet(classId, Items(Helm), Items(), custom, Items(), false);
            var best = ConstModelObj.GetTopTierPartFullSet(classId, head, false);
            // The chosen head stays in the helmet's mesh name: class 3 with head 1 wears
            // armour_2_2_3_1. The best set for a class follows the same pattern with armour_2_5.
            Assert.Equal($"armour_2_2_{classId}_{head}", worn[PartType.Head]._meshPrefab);
            Assert.Equal($"armour_2_5_{classId}_{head}", best[PartType.Head]._meshPrefab);
        }
    }

    /// <summary>
    /// No step is taken here, so the caller must wait for the meshes, although the parts can be
    /// asked for at once.
    /// </summary>
    static ModelObj Dressed(PartFullSet look)
    {
        var body = GUtilCore.NewPrefabGameObj("ent_player", "player_4", null, "hero");
        body.SetActive(true);
        return ModelObj.AddModelObjComponent(body, 4, look);
    }

    static PartFullSet Ranger(params int[] equipment) => ConstModelObj.NewPartFullSet(4, Items(equipment), Items(), null, Items(), false);

    /// <summary>
    /// Gives up after 100 steps, so a part that never loads fails the assertion instead of hanging
    /// the test. A condition that already holds takes no step.
    /// </summary>
    void Until(Func<bool> done)
    {
        for (var i = 0; i < 100 && !done(); i++)
            Steps();
        Assert.True(done());
    }

    [Fact]
    public void OnlyChangedPartsAreLoadedAndOnlyTheLastLookIsShown()
    {
        var model = Dressed(Ranger());
        var arrived = new List<PartType>();
        model.eventOnCompletedLoadAndSetPart += part => arrived.Add(part._partType);
        SceneObject On(PartType type) => model.GetPart(type)._goCur;
        // Without equipment this class has five parts: head, body, hands, feet and the weapon in
        // the left hand.
        Until(() => arrived.Count == 5);
        Assert.Equal("B_LeftHand", On(PartType.Weapon_L).Transform.Parent.Name);
        var (head, body) = (On(PartType.Head), On(PartType.Body));
        // The loaded skin must be bound to bones of this hero, or it wouldn't follow the hero's
        // movements.
        Assert.All(body.Get<SkinnedRenderer>().Bones, bone => Assert.True(bone.IsBelow(model.Transform)));

        // Two changes at once: parts of the first one that are loaded late are dropped.
        arrived.Clear();
        model.ApplyCharFullSet(Ranger(Plate));
        model.ApplyCharFullSet(Ranger(Plate + 1));
        Until(() => arrived.Count == 2);
        // Both changes report a body, hence two arrivals. The extra steps leave time for an
        // unwanted third one to show up.
        Steps(2);
        Assert.Equal([PartType.Body, PartType.Body], arrived);
        Assert.Equal("armour_3_4", model.GetPart(PartType.Body)._meshName);
        // The head didn't change and must be the same object as before, while the former body is
        // destroyed and so compares equal to null.
        Assert.True(head == On(PartType.Head) && body == null);
        Assert.Single(model.GetAllInChildren<SkinnedRenderer>(), skin => skin.Mesh.Name.StartsWith("armour"));
        // The model is switched off while its parts are loading, and on again.
        model.ApplyCharFullSet(Ranger(Plate));
        model.Owner.SetActive(false);
        // Loading begun before the switch-off must still end with armour_3_3 once the model is on
        // again.
        Steps(3);
        model.Owner.SetActive(true);
        Until(() => model.GetPart(PartType.Body)._meshName == "armour_3_3");
        // Max is the bound of the enum and not a part, so the lookup gives null and logs nothing.
        Assert.Null(model.GetPart(PartType.Max));
        Assert.Empty(Lines.Errors);
    }

    [Fact]
    public void AnEnchantedWeaponGlowsUntilItsLevelChanges()
    {
        // Look passes this same item each time, so changing its level here changes the next set.
        var bow = new ITEM_INFO { item_id = Bow, enchant_level = 1 };
        PartFullSet Look() => ConstModelObj.NewPartFullSet(4, [bow], Items(), null, Items(), false);
        var model = Dressed(Look());
        var part = model.GetPart(PartType.Weapon_L);
        var glow = part.mEnchantVFX;
        Assert.Equal("B_LeftHand", glow.Transform.Parent.Name);
        // An unchanged level keeps the running effect. Level 15 brings another one and switches
        // the old one off, and level 0 leaves none.
        model.ApplyCharFullSet(Look());
        Assert.Same(glow, part.mEnchantVFX);
        bow.enchant_level = 15;
        model.ApplyCharFullSet(Look());
        Assert.NotSame(glow, part.mEnchantVFX);
        Assert.False(glow.Owner.Active);
        bow.enchant_level = 0;
        model.ApplyCharFullSet(Look());
        Assert.True(part.mEnchantVFX == null);
    }

    [Fact]
    public void EffectsReturnToTheirPoolAtTheirEndOrWithTheirBody()
    {
        var body = new SceneObject("body");
        // The lifetime is set before the effect is played. With 0 it has no end of its own and
        // stays until its body is switched off, as the 600 steps below show.
        SceneObject Show(float life)
        {
            var made = EfxMgr.NewEfxObj("vfx_common", "Common/hit_1");
            made.Transform.SetParent(body.Transform, keepWorld: false);
            made.Get<VFXCore>().SetLifeTime(life);
            made.Get<VFXCore>().ResetAndPlay();
            return made;
        }
        var first = Show(0.5f);
        Steps(20);
        Assert.True(first.Active);
        Steps(20);
        Assert.False(first.Active);
        // The expired effect is handed out again first. It is then in use, so the second request
        // must get a different object.
        var (again, beside) = (Show(0), Show(0));
        Assert.True(first == again && first != beside);
        Steps(600);
        Assert.True(again.Active && beside.Active);
        body.SetActive(false);
        // The effects must also have left the body, since they would be destroyed with it
        // otherwise.
        Assert.True(!again.Active && !beside.Active && again.Transform.Parent.Owner != body);
        // An effect destroyed together with its body is missing in the pool, which then creates a new one.
        body.SetActive(true);
        var lost = Show(0);
        GUtilCore.SafeDestroy(body);
        Steps(2);
        Assert.True(lost == null);
        body = new SceneObject("next");
        // Two effects are wanted at once, but one of the two made so far was destroyed, so the
        // pool can't serve both from what it has left.
        Assert.True(Show(1).ActiveInHierarchy && Show(1).ActiveInHierarchy);
        Assert.Null(EfxMgr.NewEfxObj("vfx_common", "nobody made this"));
    }

    [Fact]
    public void LastingEffectsAreFoundByKindNumberAndKey()
    {
        var owner = new SceneObject("owner").Add<BaseGather>();
        VFXCore Keep(eVFXObjType type, long serial, string key)
        {
            owner.RegistVFXObj(EfxMgr.NewEfxObj("vfx_common", "Buff_Might"), type, serial, key);
            return owner.ContainVFXObj(type, serial, key) ? SceneObject.FindAll<VFXCore>()[^1] : null;
        }
        Keep(eVFXObjType.VFXObj_Buff, 7, "");
        Keep(eVFXObjType.VFXObj_Buff, 8, "");
        Keep(eVFXObjType.VFXObj_HPState, 0, "alive");
        // Kind None with number 0 matches nothing, so all three effects stay.
        owner.UnregistVFXObj(eVFXObjType.None, 0, "");
        // Number 7 was registered as a buff but is found as an ability too, so the number
        // outweighs the kind. Kind None finds nothing here, although removing by None and 7 works
        // in the next step.
        Assert.True(owner.ContainVFXObj(eVFXObjType.VFXObj_Ability, 7, "") && !owner.ContainVFXObj(eVFXObjType.None, 7, ""));
        owner.UnregistVFXObj(eVFXObjType.None, 7, "");
        // Number 0 stands for any number of the given kind: effect 8 is still found this way, and
        // the next call removes it without touching the HPState effect.
        Assert.True(!owner.ContainVFXObj(eVFXObjType.VFXObj_Buff, 7, "") && owner.ContainVFXObj(eVFXObjType.VFXObj_Buff, 0, ""));
        owner.UnregistVFXObj(eVFXObjType.VFXObj_Buff, 0, "");
        Assert.True(!owner.ContainVFXObj(eVFXObjType.VFXObj_Buff, 0, "") && owner.ContainVFXObj(eVFXObjType.VFXObj_HPState, 0, "alive"));
        owner.UnregistVFXListAll();
        Assert.Empty(SceneObject.FindAll<VFXCore>());
    }
}
