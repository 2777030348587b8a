/*
 * Decides which mesh each part of a hero shows and collects the result in a PartFullSet.
 * NewPartFullSet works in layers, each overwriting the one before: equipment with class defaults
 * for the gaps, then collected wings, then costumes, and at last head variants with the hero's
 * face. SetHeroChangeMeshInfo is a separate step that a caller applies to a finished set. The
 * default and top tier meshes come from two static tables that are built on first use and shared
 * by all sets.
 */
namespace Vandor.Client;

/// <summary>
/// The numbers index the array in PartFullSet, so they must run gapless from 0 to Max. None stands
/// for no part, and reading it gives null.
/// </summary>
public enum PartType
{
    None = -1,
    Head,
    Body,
    Hand,
    Feet,
    Weapon_R,
    Weapon_L,
    Wing,
    Costume,
    HeroChange,
    Max,
}

/// <summary>Record of the mesh for one part of a model, with an optional material that replaces the mesh's own.</summary>
public sealed record MeshInfo(string _meshPrefab, string _mtrlPrefab, string _meshBundle, string _mtrlBundle)
{
    /// <summary>Returns null if the table row names no mesh.</summary>
    public static MeshInfo New(string prefab, string material, string bundle, string materialBundle) =>
        string.IsNullOrEmpty(prefab) ? null : new(prefab, material ?? "", bundle, materialBundle ?? "");

    /// <summary>Whether this is a wing that is attached to the back, instead of being skinned to the skeleton.</summary>
    public bool _mIsWingAttach { get; } = _meshPrefab.Contains("tier7_wing", StringComparison.OrdinalIgnoreCase);
    /// <summary>
    /// Worked out only for attached wings, from the class in the mesh's name, since each class
    /// needs its own; skinned meshes give Unknown.
    /// </summary>
    public ePlayerClassId _mPlayerClassId =>
        _mIsWingAttach ? GameTypeConverter.GetPlayerClassIdByString(_meshPrefab) : ePlayerClassId.Unknown;
}

public readonly record struct PartInfo(PartType mPartType, int mItemId, int mItemValue);

/// <summary>Set of meshes for a hero's whole look: one for each part, null for parts that show nothing.</summary>
public sealed class PartFullSet
{
    /// <summary>
    /// Null means that the part is empty, and the fill methods rely on it to find gaps.
    /// </summary>
    readonly MeshInfo[] _parts = new MeshInfo[(int)PartType.Max];

    /// <summary>
    /// Item and value behind a part, such as the enchant level. It is kept apart from the meshes:
    /// clearing or replacing a mesh leaves its entries here.
    /// </summary>
    public List<PartInfo> mPartInfoList { get; } = [];
    public MeshInfo this[PartType part]
    {
        // Reading accepts any value and gives null outside the range, but writing None or Max
        // throws.
        get => GetMeshInfo(part);
        set => _parts[(int)part] = value;
    }
    public MeshInfo _costume => this[PartType.Costume];
    public MeshInfo _heroChange => this[PartType.HeroChange];

    public MeshInfo GetMeshInfo(PartType part) => part is > PartType.None and < PartType.Max ? _parts[(int)part] : null;

    /// <summary>
    /// Adds without looking for an earlier entry. Since FindPartInfo returns the first, a second
    /// entry for the same part stays hidden behind it.
    /// </summary>
    public void RegistPartInfo(PartType part, int itemId, int itemValue) => mPartInfoList.Add(new(part, itemId, itemValue));

    /// <summary>The first information registered for this part. All its fields are 0 if there is none.</summary>
    public PartInfo FindPartInfo(PartType part) => mPartInfoList.Find(info => info.mPartType == part);

    public void SetCostumeNull() => this[PartType.Costume] = null;

    public void SetHeroChangeNull() => this[PartType.HeroChange] = null;

    public void SetMeshInfo(eEquipSlotID slot, int classId, MeshInfo mesh)
    {
        // A null mesh empties the part. Slots with nothing to show, such as Necklace or Ring,
        // match no case and change nothing.
        switch (slot)
        {
            case eEquipSlotID.Head:
                this[PartType.Head] = mesh;
                break;
            case eEquipSlotID.Body:
                this[PartType.Body] = mesh;
                break;
            case eEquipSlotID.Hand:
                this[PartType.Hand] = mesh;
                break;
            case eEquipSlotID.Feet:
                this[PartType.Feet] = mesh;
                break;
            case eEquipSlotID.Wing:
                this[PartType.Wing] = mesh;
                break;
            case eEquipSlotID.Weapon:
                SetWeaponPrefab(classId, mesh);
                break;
        }
    }

    /// <summary>Each class holds its weapon in the left or the right hand.</summary>
    public void SetWeaponPrefab(int classId, MeshInfo mesh)
    {
        // Both hands are emptied first, so no weapon of another class remains in the other hand. A
        // class ID outside the four below ends up without a weapon.
        this[PartType.Weapon_L] = this[PartType.Weapon_R] = null;
        switch ((ePlayerClassId)classId)
        {
            case ePlayerClassId.Slayer or ePlayerClassId.Ranger:
                this[PartType.Weapon_L] = mesh;
                break;
            case ePlayerClassId.Wizard or ePlayerClassId.Berserker:
                this[PartType.Weapon_R] = mesh;
                break;
        }
    }

    /// <summary>
    /// Pairs part of a body's mesh name with the item ID of its wings. The search is case-sensitive
    /// and takes the first match, so no entry should be contained in a later one's name.
    /// </summary>
    static readonly (string Body, int WingId)[] HeroWings =
    [
        ("ChaosHero_slayer", 1300271),
        ("ChaosHero_wizard", 1300272),
        ("ChaosHero_berserker", 1300273),
        ("ChaosHero_ranger", 1300274),
        ("Slayer_siege", 1300371),
        ("Wizard_siege", 1300372),
        ("Berserker_siege", 1300373),
        ("Ranger_siege", 1300374),
    ];

    /// <summary>Sets the body of another hero, worn on the own skeleton, and the wings that some of these bodies have.</summary>
    public void SetHeroChangeMeshInfo(ITEM_INFO itemInfo)
    {
        // Runs before the checks, so null or an item of another kind takes off the former hero
        // body. The wings are untouched in that case.
        SetHeroChangeNull();
        if (
            itemInfo == null
            || GExcelTableMgr.ItemChangeformTable.GetData(itemInfo.item_id) is not { ChangeformType: (int)eChangeformType.HeroChange } form
            || !GExcelTableMgr.EntityTable.GetData(form.EntityID, out var row)
        )
            return;
        var body = this[PartType.HeroChange] = Named(row.Prefab, row.PrefabMaterial, row.BundleName, row.BundleNameMaterial);
        RegistPartInfo(PartType.HeroChange, itemInfo.item_id, 1);
        // The other hero's body replaces the wings too, even if it has none of its own.
        this[PartType.Wing] = null;
        // Without a match, Array.Find returns an empty pair whose WingId is 0, which the next line
        // takes as no wings.
        var wing = Array.Find(HeroWings, wing => body != null && body._meshPrefab.Contains(wing.Body)).WingId;
        if (wing == 0 || GExcelTableMgr.ItemWingTable.GetData(wing) is not { } wingRow)
            return;
        this[PartType.Wing] = Named(wingRow.Prefab, wingRow.PrefabMaterial, wingRow.BundleName, wingRow.BundleNameMaterial);
        RegistPartInfo(PartType.Wing, wing, 1);
    }

    static MeshInfo Named(string prefab, string material, string bundle, string materialBundle) =>
        MeshInfo.New(
            GUtilCore.AssetPathNameOnly(prefab),
            string.IsNullOrEmpty(material) || string.IsNullOrEmpty(materialBundle) ? "" : GUtilCore.AssetPathNameOnly(material),
            bundle,
            materialBundle
        );

    public string GetDesc_PartFullSet() => string.Concat(_parts.Select((mesh, i) => $"{(PartType)i}({mesh?._meshPrefab ?? "none"}, 0) "));

    public void DeepCopy(PartFullSet from)
    {
        // Null leaves this set as it is. Otherwise everything is replaced, not merged. The
        // MeshInfo records are shared by both sets, which does no harm as they don't change once
        // made. The source must be another set, because clearing the list would empty it too.
        if (from == null)
            return;
        from._parts.CopyTo(_parts, 0);
        mPartInfoList.Clear();
        mPartInfoList.AddRange(from.mPartInfoList);
    }
}

/// <summary>Rules for a hero's look: they choose the mesh of each part from the class, equipment, wings and costumes.</summary>
public static class ConstModelObj
{
    public const string BONE_HAND_R = "B_RightHand",
        BONE_HAND_L = "B_LeftHand",
        BONE_WING = "Bip001 Spine1";

    /// <summary>
    /// Array sizes, one more than the highest index: class IDs run from 1 to 4 with index 0 unused,
    /// and head types from 0 to 2.
    /// </summary>
    const int MAX_CLASS_ID = 5,
        MAX_EQUIPMENT_TYPE = 8,
        MAX_CUSTOM_TYPE = 3;

    // Indexed by class, equipment type and head type.
    static MeshInfo[,,] mDefaultPartPrefabList,
        mTopTierPartPrefabList;

    /// <summary>
    /// Drops both tables together; the next lookup builds them again from the table data loaded by
    /// then.
    /// </summary>
    static void ResetStatics() => mDefaultPartPrefabList = mTopTierPartPrefabList = null;

    static void BuildDefaultPartList()
    {
        // The first table stands for both, so they must be created and reset together.
        if (mDefaultPartPrefabList != null)
            return;
        mDefaultPartPrefabList = new MeshInfo[MAX_CLASS_ID, MAX_EQUIPMENT_TYPE, MAX_CUSTOM_TYPE];
        mTopTierPartPrefabList = new MeshInfo[MAX_CLASS_ID, MAX_EQUIPMENT_TYPE, MAX_CUSTOM_TYPE];
        for (var classId = 1; classId < MAX_CLASS_ID; classId++)
            foreach (var row in GExcelTableMgr.ClassBasicResource.dicData.GetValueOrDefault(classId) ?? [])
            {
                // Rows outside the ranges are skipped, because their numbers are used directly as
                // array indexes below.
                if (
                    row.EquipmentType is < (int)eEquipmentType.Weapon or > (int)eEquipmentType.Boots
                    || row.HeadType is < 0 or >= MAX_CUSTOM_TYPE
                )
                    continue;
                // The first row that names a mesh wins. A row with an empty prefab gives null, so
                // a later row for the same place can still fill it, separately for the default and
                // the top tier.
                mDefaultPartPrefabList[classId, row.EquipmentType, row.HeadType] ??= MeshInfo.New(
                    row.DefaultPrefab,
                    "",
                    row.BundleNameDefault,
                    ""
                );
                mTopTierPartPrefabList[classId, row.EquipmentType, row.HeadType] ??= MeshInfo.New(
                    row.TopTierPerfab,
                    "",
                    row.BundleNameTopTier,
                    ""
                );
            }
    }

    static MeshInfo Entry(bool topTier, int classId, eEquipmentType type, ModelCustomSet customSet)
    {
        BuildDefaultPartList();
        // Without custom settings the hero has head type 0.
        var head = customSet == null ? 0 : customSet._headType;
        // An unknown class or head type gives null instead of an exception. The equipment type
        // isn't checked, so callers must pass one that fits the table.
        return classId is < 0 or >= MAX_CLASS_ID || head is < 0 or >= MAX_CUSTOM_TYPE
            ? null
            : (topTier ? mTopTierPartPrefabList : mDefaultPartPrefabList)[classId, (int)type, head];
    }

    public static MeshInfo GetDefaultPartPrefab(int classId, eEquipmentType type, ModelCustomSet customSet) =>
        Entry(false, classId, type, customSet);

    public static MeshInfo GetTopTierPartPrefab(int classId, eEquipmentType type, ModelCustomSet customSet) =>
        Entry(true, classId, type, customSet);

    static bool IsWorn(TData_Item row) => (eItemType)row.ItemType is eItemType.AntiqueEquipment or eItemType.Equipment;

    /// <summary>
    /// Gives the part under which an item's information is registered. Every weapon counts as
    /// Weapon_L here, whichever hand holds the mesh: a Wizard's mesh is in Weapon_R, but his
    /// enchant level is found under Weapon_L.
    /// </summary>
    public static PartType GetEquipPartType(TData_Item row) =>
        !IsWorn(row)
            ? PartType.None
            : (eEquipmentType)ConstItem.GetEquipmentType(row.ItemID) switch
            {
                eEquipmentType.Weapon => PartType.Weapon_L,
                eEquipmentType.Helm => PartType.Head,
                eEquipmentType.Armor => PartType.Body,
                eEquipmentType.Gloves => PartType.Hand,
                eEquipmentType.Boots => PartType.Feet,
                _ => PartType.None,
            };

    /// <summary>
    /// Covers Necklace and Ring as well, which GetEquipPartType reports as None since they have no
    /// mesh.
    /// </summary>
    public static eEquipSlotID GetEquipSlotID(TData_Item row) =>
        !IsWorn(row)
            ? eEquipSlotID.None
            : (eEquipmentType)ConstItem.GetEquipmentType(row.ItemID) switch
            {
                eEquipmentType.Weapon => eEquipSlotID.Weapon,
                eEquipmentType.Helm => eEquipSlotID.Head,
                eEquipmentType.Armor => eEquipSlotID.Body,
                eEquipmentType.Gloves => eEquipSlotID.Hand,
                eEquipmentType.Boots => eEquipSlotID.Feet,
                eEquipmentType.Necklace => eEquipSlotID.Necklace,
                eEquipmentType.Ring => eEquipSlotID.Ring,
                _ => eEquipSlotID.None,
            };

    public static PartFullSet NewPartFullSet(
        int classId,
        List<ITEM_INFO> equipment,
        List<int> collection,
        ModelCustomSet customSet,
        List<ITEM_INFO> costumes,
        bool forceHideCostume
    )
    {
        var set = new PartFullSet();
        // Comes first because it fills every gap with defaults; wings and costumes have to
        // overwrite these, not be overwritten.
        FillPartFullSetFrom_EquipItemList(set, classId, equipment, customSet);
        if (collection != null && (customSet == null || !customSet._hideWing))
            FillPartFullSetFrom_CollectionList(set, collection);
        // Both the caller and the player's own settings can suppress costumes; either is enough.
        if (costumes != null && !forceHideCostume && (customSet == null || !customSet._hideCostume))
            FillPartFullSetFrom_CostumeList(set, classId, costumes, customSet != null && customSet._hideCostumeBack);
        // Done last, since only now is it certain whether equipment, a default or a costume
        // supplies the head and body.
        foreach (var part in (ReadOnlySpan<PartType>)[PartType.Head, PartType.Body])
            set[part] = WithFace(set[part], classId, customSet == null ? 0 : customSet._headType);
        return set;
    }

    /// <summary>A helmet has variants that include the hero's face and hair. Their names end with the class and the head type.</summary>
    static MeshInfo WithFace(MeshInfo mesh, int classId, int headType)
    {
        if (mesh == null)
            return null;
        // For class 2 and head type 1, a mesh named helm is looked up as helm_2_1. If the bundle
        // has no such asset, the plain mesh stays.
        var own = $"{mesh._meshPrefab}_{classId}_{headType}";
        return Resources.Has<SceneObject>(GUtilCore.AssetPathNameOnly(mesh._meshBundle), GUtilCore.AssetPathNameOnly(own))
            ? mesh with
            {
                _meshPrefab = own,
            }
            : mesh;
    }

    public static PartFullSet NewPartFullSet(
        int classId,
        List<ITEM_INFO> equipment,
        List<ITEM_INFO> collection,
        ModelCustomSet customSet,
        List<ITEM_INFO> costumes,
        bool forceHideCostume
    ) =>
        NewPartFullSet(
            classId,
            equipment,
            collection?.Where(item => item != null).Select(item => item.item_id).ToList(),
            customSet,
            costumes,
            forceHideCostume
        );

    /// <summary>My hero's present look, without the costume if it would cover equipment that is being tried on.</summary>
    public static PartFullSet NewMyPartFullSet(bool forceHideCostume = false) =>
        NewPartFullSet(
            GetMyCharInfo()._classId,
            ConstItem.GetCurrentEquipItemList(),
            [
                ConstCollection.GetRegistedCollectionItem(eItemType.Changeform, 0),
                ConstCollection.GetRegistedCollectionItem(eItemType.Wing, 0),
            ],
            GetMyCharInfo()._MyNetPlayerInfo._modelCustomSet,
            ConstItem.GetCurrentCostumeItemList(),
            forceHideCostume
        );

    /// <summary>
    /// An empty name means no glow: level 0, or a class and level without a row.
    /// </summary>
    public static string GetWeaponEnchantVFXAssetName(int classId, int enchantLevel) =>
        enchantLevel > 0 && GExcelTableMgr.EquipmentEnchantEffect.TryGetData(classId, enchantLevel) is { } row ? row.EnchantVFX : "";

    /// <summary>Gets the hand bones on which the glow of an enchanted weapon shows.</summary>
    public static void GetWeaponEnchantVFXBone(ePlayerClassId classId, ref string boneLeft, ref string boneRight) =>
        (boneLeft, boneRight) = classId switch
        {
            ePlayerClassId.Slayer => (BONE_HAND_L, BONE_HAND_R),
            ePlayerClassId.Wizard or ePlayerClassId.Berserker => ("", BONE_HAND_R),
            ePlayerClassId.Ranger => (BONE_HAND_L, ""),
            _ => ("", ""),
        };

    /// <summary>
    /// The weapon is missing because its part depends on the class; SetWeaponPrefab chooses the
    /// hand.
    /// </summary>
    static readonly (PartType Part, eEquipmentType Type)[] Defaults =
    [
        (PartType.Head, eEquipmentType.Helm),
        (PartType.Body, eEquipmentType.Armor),
        (PartType.Hand, eEquipmentType.Gloves),
        (PartType.Feet, eEquipmentType.Boots),
    ];

    public static void FillPartFullSetFrom_EquipItemList(PartFullSet set, int classId, List<ITEM_INFO> equipment, ModelCustomSet customSet)
    {
        foreach (var item in equipment ?? [])
        {
            // Items that the table doesn't know are skipped, and their slot gets the default
            // below.
            if (!GExcelTableMgr.ItemTable.TryGetData(item.item_id, out var row))
                continue;
            var slot = GetEquipSlotID(row);
            if (slot is eEquipSlotID.None or eEquipSlotID.Necklace or eEquipSlotID.Ring)
                continue;
            // Registered before the mesh is looked up, so the enchant level is known even if the
            // item has no mesh or the helmet is hidden.
            if (item.enchant_level > 0)
                set.RegistPartInfo(GetEquipPartType(row), item.item_id, item.enchant_level);
            // Without a mesh the slot isn't touched, so the default can fill it. If two items
            // share a slot, the later one shows.
            if (MeshOf(row, slot, classId, customSet) is { } mesh)
                set.SetMeshInfo(slot, classId, mesh);
        }
        foreach (var (part, type) in Defaults)
            set[part] ??= GetDefaultPartPrefab(classId, type, customSet);
        // One filled hand is enough, since each class uses only one; the default goes in only if
        // both are empty.
        if (set[PartType.Weapon_L] == null && set[PartType.Weapon_R] == null)
            set.SetWeaponPrefab(classId, GetDefaultPartPrefab(classId, eEquipmentType.Weapon, customSet));
    }

    static MeshInfo MeshOf(TData_Item row, eEquipSlotID slot, int classId, ModelCustomSet customSet)
    {
        // Heads are settled before the item type is tested, so antique helmets also come from the
        // helmet table, which has one row per item and head type.
        if (slot == eEquipSlotID.Head)
        {
            // A hidden helmet is replaced by the class's default head, because an empty part would
            // leave the hero headless.
            if (customSet != null && customSet._hideHelmet)
                return GetDefaultPartPrefab(classId, eEquipmentType.Helm, customSet);
            return GExcelTableMgr.ItemHemlTable.TryGetData(row.ItemID, customSet == null ? 0 : customSet._headType) is { } helm
                ? MeshInfo.New(helm.Prefab, helm.PrefabMaterial, helm.BundleName, helm.BundleNameMaterial)
                : null;
        }
        if ((eItemType)row.ItemType == eItemType.AntiqueEquipment)
            return GExcelTableMgr.ItemAntiqueEquipmentTable.TryGetData(row.ItemID) is { } antique
                ? MeshInfo.New(antique.Prefab, antique.PrefabMaterial, antique.BundleName, antique.BundleNameMaterial)
                : null;
        return GExcelTableMgr.ItemEquipmentTable.TryGetData(row.ItemID) is { } worn
            ? MeshInfo.New(worn.Prefab, worn.PrefabMaterial, worn.BundleName, worn.BundleNameMaterial)
            : null;
    }

    public static void FillPartFullSetFrom_CollectionList(PartFullSet set, List<int> collection)
    {
        // Entries that aren't wings, such as a Changeform item, are passed over. If there are
        // several wings, the last one shows.
        foreach (var id in collection)
            if (
                GExcelTableMgr.ItemTable.TryGetData(id) is { } row
                && (eItemType)row.ItemType == eItemType.Wing
                && GExcelTableMgr.ItemWingTable.TryGetData(id) is { } wing
            )
                set[PartType.Wing] = MeshInfo.New(wing.Prefab, wing.PrefabMaterial, wing.BundleName, wing.BundleNameMaterial);
    }

    /// <summary>Adds the costumes. A costume's mesh shows in its own slot; the other slots that it covers show nothing.</summary>
    public static void FillPartFullSetFrom_CostumeList(PartFullSet set, int classId, List<ITEM_INFO> costumes, bool hideBack)
    {
        foreach (var item in costumes)
        {
            if (item == null || item.item_id <= 0 || GExcelTableMgr.ItemCostumeTable.GetData(item.item_id) is not { } costume)
                continue;
            var mesh = MeshInfo.New(costume.Prefab, costume.PrefabMaterial, costume.BundleName, costume.BundleNameMaterial);
            var own = (eCostumeEquipSlotType)costume.CostumeEquipSlotType;
            // A full costume hides the whole outfit, wings included, and shows its one mesh in its
            // own slot. Emptying comes first, or it would remove that mesh again. The weapon stays
            // unless HasWeapon says that the costume covers it.
            if (costume.IsFull >= 1)
            {
                foreach (var part in (ReadOnlySpan<PartType>)[PartType.Head, PartType.Body, PartType.Hand, PartType.Feet, PartType.Wing])
                    set[part] = null;
                set.SetMeshInfo(BitCostume.ConvertEquipSlotId(own), classId, mesh);
                if (costume.HasWeapon > 0)
                    set.SetWeaponPrefab(classId, null);
                continue;
            }
            // Each bit of the mask is a covered slot. If the costume's own slot is the body and
            // the mask also has the hands, the body gets the mesh and the hands become empty.
            // Slots outside the mask keep their equipment, and later costumes overwrite earlier
            // ones.
            var covers = BitCostume.MaskOf(costume);
            for (var slot = eCostumeEquipSlotType.Weapon; slot < eCostumeEquipSlotType.Max; slot++)
                if ((covers & BitCostume.mArrayBitFlag[(int)slot]) != 0)
                    set.SetMeshInfo(
                        BitCostume.mArrayEquipSlotId[(int)slot],
                        classId,
                        slot == own && !(hideBack && slot == eCostumeEquipSlotType.Wing) ? mesh : null
                    );
        }
    }

    public static PartFullSet GetTopTierPartFullSet(int classId, int headType, bool hideHelmet)
    {
        // A temporary settings object carries the head type, because the lookups take it from
        // there.
        var custom = new ModelCustomSet();
        custom.SetHeadType(headType);
        var set = new PartFullSet();
        // Takes the meshes straight from the tables: a part without a top tier mesh stays empty
        // instead of falling back to the default. Only a hidden helmet uses the default head.
        foreach (var (part, type) in Defaults)
            set[part] =
                hideHelmet && part == PartType.Head
                    ? GetDefaultPartPrefab(classId, type, custom)
                    : GetTopTierPartPrefab(classId, type, custom);
        set.SetWeaponPrefab(classId, GetTopTierPartPrefab(classId, eEquipmentType.Weapon, custom));
        return set;
    }
}

/// <summary>
/// Slots of worn items, not parts of the model. Head to Feet have the numbers 0 to 3 in PartType
/// too, but 4 is Necklace here and Weapon_R there, so convert through SetMeshInfo or
/// GetEquipPartType and don't cast.
/// </summary>
public enum eEquipSlotID
{
    None = -1,
    Head,
    Body,
    Hand,
    Feet,
    Necklace,
    Ring,
    Quick0,
    Quick1,
    Costume,
    Weapon,
    Wing,
    Ride,
    Pet,
    MaxCount,
}
