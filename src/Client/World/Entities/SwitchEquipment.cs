/*
 * Dresses a model by binding skinned pieces to its own skeleton and hanging rigid weapons on its
 * hand bones. In SwitchEquipment, CreateThis wears the first set once, and ChangeEquipTest swaps
 * slot by slot through the matching add and remove methods; slots 0 to 5 are the first set and 6
 * to 11 the second, in the order of Pieces. Worn copies are remembered so that a swap or
 * OnDestroyed can destroy them. AttachWing works independently of it: it adds its wing and weapon
 * on start and then raises eventOnLoadEnd.
 */
namespace Vandor.Client;

/// <summary>Component with two sets of clothes for the skeleton below it, which wears one. The originals of worn pieces are
/// hidden.</summary>
public sealed class SwitchEquipment : GameBehaviour
{
    const int KindCount = 6,
        WeaponKind = 4;

    public SceneObject Helmet,
        body,
        Gloves,
        shoes,
        Weapon,
        Wing,
        Helmet2,
        body2,
        Gloves2,
        shoes2,
        Weapon2,
        Wing2;
    readonly SceneObject[] shortyOnceWorn = new SceneObject[KindCount * 2],
        shortyOnceWorn2 = new SceneObject[2];
    readonly bool[] EquipList = new bool[KindCount * 2];
    bool bChangeParts,
        _dressed;

    /// <summary>Whether the second set is worn.</summary>
    public bool bIsChanged { get; private set; }

    SceneObject[] Pieces => [Helmet, body, Gloves, shoes, Weapon, Wing, Helmet2, body2, Gloves2, shoes2, Weapon2, Wing2];

    protected override void OnStarted() => CreateThis();

    /// <summary>Puts on the first set. Later calls do nothing.</summary>
    public void CreateThis()
    {
        if (_dressed)
            return;
        _dressed = true;
        var pieces = Pieces;
        for (var slot = 0; slot < KindCount; slot++)
            PutOn(pieces[slot], slot);
        var wearer = GetInParents<BaseAIEntity>();
        // Without a BaseAIEntity above it, or on my own avatar, the model may change sets; on
        // other entities ChangeEquipTest stops after dressing.
        bChangeParts = wearer == null || wearer._isMyAvatar;
        // Helmet2 alone decides whether the first set is marked as worn; only marked slots are
        // taken off in ChangeEquipTest.
        if (Helmet2 != null)
            Array.Fill(EquipList, true, 0, KindCount);
    }

    /// <summary>Changes to the other set.</summary>
    [Callable]
    public void ChangeEquipTest()
    {
        // A call can come before OnStarted, so the first set is put on here if needed; OnStarted
        // then does nothing.
        CreateThis();
        if (!bChangeParts)
            return;
        var pieces = Pieces;
        // The two indexes run side by side through the sets. In the first change they start at 6
        // and 0, so at kind 4 the weapon in slot 4 goes and slot 10 comes; in the next they start
        // at 0 and 6.
        var (on, off) = bIsChanged ? (0, KindCount) : (KindCount, 0);
        for (var kind = 0; kind < KindCount; kind++, on++, off++)
        {
            if (EquipList[on])
                continue;
            if (EquipList[off])
            {
                if (kind == WeaponKind)
                    RemoveWeapon();
                else
                    RemoveEquipment(pieces[off], off);
                EquipList[off] = false;
            }
            PutOn(pieces[on], on);
            EquipList[on] = true;
        }
        bIsChanged = !bIsChanged;
    }

    void PutOn(SceneObject piece, int slot)
    {
        if (slot % KindCount == WeaponKind)
            AddWeapon(piece, slot);
        else
            AddEquipment(piece, slot);
    }

    public void AddEquipment(SceneObject piece, int slot)
    {
        if (piece == null)
            return;
        foreach (var skin in piece.GetAllInChildren<SkinnedRenderer>(inactive: true))
            ProcessBonedObject(skin, slot);
        piece.SetActive(false);
    }

    public void RemoveEquipment(SceneObject piece, int slot)
    {
        if (piece == null)
            return;
        GUtilCore.SafeDestroy(shortyOnceWorn[slot]);
        shortyOnceWorn[slot] = null;
        piece.SetActive(true);
    }

    /// <summary>Attaches a weapon. The name of this object contains the class, which decides the hands that hold it.</summary>
    public void AddWeapon(SceneObject piece, int slot)
    {
        var classId = GameTypeConverter.GetPlayerClassIdByString(Owner.Name);
        if (piece == null || classId == ePlayerClassId.Unknown)
            return;
        var skins = piece.GetAllInChildren<SkinnedRenderer>(inactive: true);
        foreach (var skin in skins)
            ProcessBonedObject(skin, slot);
        // A skinned weapon follows the skeleton and needs no hand. A rigid one is copied to the
        // right hand; a Slayer gets a second copy in the left. Ranger uses index 1, though the
        // bone is still the right hand.
        if (skins.Length > 0)
            return;
        shortyOnceWorn2[classId == ePlayerClassId.Ranger ? 1 : 0] = InHand(piece, "Rhand_Bone", ConstModelObj.BONE_HAND_R);
        if (classId == ePlayerClassId.Slayer)
            shortyOnceWorn2[1] = InHand(piece, "Lhand_Bone", ConstModelObj.BONE_HAND_L);
    }

    SceneObject InHand(SceneObject piece, string bone, string otherBone)
    {
        // The skeleton may use either bone name. If neither is found, the copy is created with a
        // null parent.
        var hand = Transform.FindDeep(bone);
        if (hand == null)
            hand = Transform.FindDeep(otherBone);
        return GUtilCore.NewPrefabGameObj(piece, hand == null ? null : hand.Owner);
    }

    public void RemoveWeapon()
    {
        foreach (var held in shortyOnceWorn2)
            GUtilCore.SafeDestroy(held);
        Array.Clear(shortyOnceWorn2);
    }

    public void ProcessBonedObject(SkinnedRenderer skin, int slot) =>
        shortyOnceWorn[slot] = ModelObj.Rebind(skin, Transform, skin.Owner.Name, Layers.Player).Owner;

    /// <summary>Destroys the worn copies together with the component.</summary>
    protected override void OnDestroyed()
    {
        foreach (var worn in shortyOnceWorn)
            GUtilCore.SafeDestroy(worn);
        RemoveWeapon();
    }
}

/// <summary>Component that adds wings, skinned to the model's skeleton, and a weapon in its hands.</summary>
public sealed class AttachWing : GameBehaviour
{
    public SceneObject Wing,
        Weapon;
    public bool _RightHandWeapon,
        _LeftHandWeapon;
    SceneObject shortyOnceWorn;

    public event Action eventOnLoadEnd;

    protected override void OnStarted()
    {
        AddEquipment(Wing);
        AddWeapon(Weapon);
        // Raised once, after both pieces are handled; a listener added after the start hears
        // nothing.
        eventOnLoadEnd?.Invoke();
    }

    public void AddEquipment(SceneObject piece)
    {
        if (piece == null)
            return;
        foreach (var skin in piece.GetAllInChildren<SkinnedRenderer>(inactive: true))
            ProcessBonedObject(skin);
        piece.SetActive(false);
    }

    public void RemoveEquipment(SceneObject piece)
    {
        if (piece == null)
            return;
        GUtilCore.SafeDestroy(shortyOnceWorn);
        shortyOnceWorn = null;
        piece.SetActive(true);
    }

    /// <summary>Loads the weapon with the given object's name, from the folder for its layer (monsters, NPCs or heroes).</summary>
    public void AddWeapon(SceneObject piece)
    {
        if (piece == null)
            return;
        // The given object supplies only its layer and name: one called Axe on layer Mob leads to
        // Prefabs/Items/Mob/Axe. With both hand flags set, Hold instantiates it twice.
        var path = $"Prefabs/Items/{(piece.Layer == Layers.Mob ? "Mob" : piece.Layer == Layers.NPC ? "NPC" : "Player")}/{piece.Name}";
        if (_RightHandWeapon)
            Hold(path, "Rhand_Bone");
        if (_LeftHandWeapon)
            Hold(path, "Lhand_Bone");
    }

    void Hold(string path, string hand)
    {
        var weapon = GameObjectDatabase.instance.InstantiateGameObject(path);
        if (weapon == null)
            return;
        weapon.Transform.SetParent(Transform.FindDeep(hand), keepWorld: false);
        GUtilCore.InitLocalPos(weapon);
        weapon.SetActive(true);
    }

    public void ProcessBonedObject(SkinnedRenderer skin)
    {
        // Keeps the renderer's own layer, whereas SwitchEquipment puts its copies on Player.
        var worn = ModelObj.Rebind(skin, Transform, skin.Owner.Name, skin.Owner.Layer);
        worn.CastsShadow = false;
        shortyOnceWorn = worn.Owner;
    }
}
