/*
 * Shows the 3D model that belongs to an item, at a position that depends on the window. The entry
 * points for each window hand their position keys to ShowAt, which picks one by item type and
 * calls ShowPreviewModel, where the type decides how the model is built. Mounts, pets and
 * transformations into creatures go to ShowBeast by entity id; costumes, wings and hero
 * transformations become a PartFullSet for ShowPerson. An item without table data, or of another
 * type, leaves the current view as it is.
 */
namespace Vandor.Client;

// 3D models of collection items in windows: mounts, pets and transformations alone, wings and costumes on my hero.
public static partial class ConstCollection
{
    /// <summary>Item id of the wings that are shown without a hero.</summary>
    const int LoneWing = 1400019;

    static int MyClass => GetCurrentPlayerClassId_Int();

    public static void ShowPreviewModel_CollectionUIWnd(ITEM_INFO itemInfo) =>
        ShowAt(
            itemInfo,
            ConstUIModelTexPos.Key_Pos_CostumeBoard,
            ConstUIModelTexPos.Key_Pos_MountBoard,
            ConstUIModelTexPos.Key_Pos_PetBoard,
            ConstUIModelTexPos.Key_Pos_ChangeformBoard,
            ConstUIModelTexPos.Key_Pos_WingBoard
        );

    /// <summary>
    /// The popup has a single place, so all types share one key.
    /// </summary>
    public static void ShowPreviewModel_Popup(ITEM_INFO itemInfo)
    {
        const string All = ConstUIModelTexPos.Key_Pos_PopupCollection;
        ShowAt(itemInfo, All, All, All, All, All);
    }

    public static void ShowPreviewModel_PopupPurchase(ITEM_INFO itemInfo) =>
        ShowAt(
            itemInfo,
            ConstUIModelTexPos.Key_Pos_PurchaseCollectionChangeform,
            ConstUIModelTexPos.Key_Pos_PurchaseCollectionMount,
            ConstUIModelTexPos.Key_Pos_PurchaseCollectionPet,
            ConstUIModelTexPos.Key_Pos_PurchaseCollectionChangeform,
            ConstUIModelTexPos.Key_Pos_PurchaseCollectionWing
        );

    static void ShowAt(ITEM_INFO item, string costume, string mount, string pet, string shape, string wing)
    {
        if (ConstItem.GetItemData(item) is not { } row)
            return;
        // Chooses the position key and whether a person is shown. A person's position also depends
        // on the class, so ShowAt adds my class id to the key, or 0 for creatures. A null key
        // means that the type has no preview.
        var (key, isPerson) = (eItemType)row.ItemType switch
        {
            eItemType.Costume => (costume, true),
            eItemType.Mount => (mount, false),
            eItemType.Pet => (pet, false),
            eItemType.Changeform => (shape, IsHero(row.ItemID)),
            eItemType.Wing => (wing, true),
            _ => (null, false),
        };
        if (key != null)
            ShowPreviewModel(item, new(key, isPerson ? MyClass : 0));
    }

    /// <summary>
    /// A missing row counts as no hero; the item then goes to ShowBeast with entity 0, which leaves
    /// the view empty.
    /// </summary>
    static bool IsHero(int itemId) =>
        GExcelTableMgr.ItemChangeformTable.TryGetData(itemId) is { ChangeformType: (int)eChangeformType.HeroChange };

    /// <summary>
    /// Unlike ShowAt, this leaves the position to the caller, who must pass one that suits the
    /// item's type.
    /// </summary>
    public static void ShowPreviewModel(ITEM_INFO itemInfo, UIModelTexPos texPos)
    {
        if (ConstItem.GetItemData(itemInfo) is not { } row)
            return;
        switch ((eItemType)row.ItemType)
        {
            case eItemType.Costume:
                ShowDressed(itemInfo, row, texPos);
                break;
            case eItemType.Mount:
                ShowBeast(
                    GExcelTableMgr.ItemMountTable.TryGetData(row.ItemID)?.EntityID ?? 0,
                    texPos,
                    ConstUIModelTexPos.Key_UIModelRotMount
                );
                break;
            case eItemType.Pet:
                ShowBeast(
                    GExcelTableMgr.ItemPetTable.TryGetData(row.ItemID)?.EntityID ?? 0,
                    texPos,
                    ConstUIModelTexPos.Key_UIModelRotPet,
                    leapsIn: true
                );
                break;
            // Must stay ahead of the plain Changeform case, which would otherwise take hero
            // transformations too.
            case eItemType.Changeform when IsHero(row.ItemID):
                var look = ConstModelObj.NewMyPartFullSet();
                // A transformation for another class isn't applied; my hero then appears in the
                // usual look.
                if (IsForMyClass(row.RequireClassID))
                    look.SetHeroChangeMeshInfo(itemInfo);
                ShowPerson(MyClass, look, texPos, ConstUIModelTexPos.Key_UIModelRotChangeform);
                break;
            case eItemType.Changeform:
                ShowBeast(
                    GExcelTableMgr.ItemChangeformTable.TryGetData(row.ItemID)?.EntityID ?? 0,
                    texPos,
                    ConstUIModelTexPos.Key_UIModelRotChangeform
                );
                break;
            case eItemType.Wing:
                ShowPerson(MyClass, WithWings(row), texPos, ConstUIModelTexPos.Key_UIModelRotWing);
                break;
        }
    }

    /// <summary>Shows a monster or animal. Materials for leveling up have no model and show nothing.</summary>
    static void ShowBeast(int entity, UIModelTexPos place, Vector3 turned, bool leapsIn = false)
    {
        // Hides the last model first, so that an item without an entity leaves the view empty
        // instead of showing the previous item's model.
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture_False();
        if (entity == 0 || GExcelTableMgr.EntityTable.TryGetData(entity) is not { } row)
            return;
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture(ConstUIModelTexPos.Key_UICameraPosDefault, place);
        UIModelObjRenderTextureMgr.LoadUIModel(row, leapsIn);
        UIModelObjRenderTextureMgr.SetUIModelRotation(turned);
    }

    /// <summary>
    /// Used for all human figures. The view opens with the default camera, which is then moved to
    /// the wing position once the character has been requested, so the second camera setting is the
    /// one that counts.
    /// </summary>
    static void ShowPerson(int classId, PartFullSet look, UIModelTexPos place, Vector3 turned)
    {
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture(ConstUIModelTexPos.Key_UICameraPosDefault, place);
        UIModelObjRenderTextureMgr.LoadUICharModel(classId, look);
        UIModelObjRenderTextureMgr.SetCamPosVector3(ConstUIModelTexPos.Key_UICameraPosWing);
        UIModelObjRenderTextureMgr.SetUIModelRotation(turned);
    }

    /// <summary>
    /// Builds my hero's look for a wing. LoneWing is put into an otherwise empty set; other wings
    /// are added to the current equipment, and wings for another class are left out, so that the
    /// hero appears without them.
    /// </summary>
    static PartFullSet WithWings(TData_Item row)
    {
        var look = new PartFullSet();
        if (row.ItemID == LoneWing)
        {
            ConstModelObj.FillPartFullSetFrom_CollectionList(look, [row.ItemID]);
            return look;
        }
        var custom = new ModelCustomSet();
        // The third argument, where ShowDressed passes IsHideWing, is false here: the wings being
        // previewed appear even if the player hides wings.
        custom.Set(GetMyCharInfo()._modelCustomSet._headType, IsHideHelmet(), false, false, false);
        return ConstModelObj.NewPartFullSet(
            MyClass,
            ConstItem.GetCurrentEquipItemList(),
            IsForMyClass(row.RequireClassID) ? [row.ItemID] : (List<int>)[],
            custom,
            null,
            false
        );
    }

    /// <summary>Shows my hero wearing the item, without the equipment that it covers.</summary>
    static void ShowDressed(ITEM_INFO item, TData_Item row, UIModelTexPos place)
    {
        var custom = new ModelCustomSet();
        custom.Set(GetMyCharInfo()._modelCustomSet._headType, IsHideHelmet(), IsHideWing(), false, false);
        // A costume for another class is shown on a figure of that class, with no equipment and
        // only this costume, because my hero's own things wouldn't fit.
        if (!IsForMyClass(row.RequireClassID))
        {
            ShowPerson(
                row.RequireClassID,
                ConstModelObj.NewPartFullSet(row.RequireClassID, [], (List<int>)null, custom, [item], false),
                place,
                ConstUIModelTexPos.Key_UIModelRotCharEquip
            );
            return;
        }
        var worn = ConstItem.GetCurrentCostumeItemList();
        // Takes off the worn costumes that conflict with the item, then adds it. Wearing hat A and
        // suit B, trying hat C that conflicts only with A gives B and C.
        List<ITEM_INFO> dress = [.. worn.Except(ConstItem.GetConflictCostumeList(worn, item)), item];
        // The registered wing is passed along as well; the hide switch in custom decides whether
        // it is seen.
        ShowPerson(
            MyClass,
            ConstModelObj.NewPartFullSet(
                MyClass,
                ConstItem.GetCurrentEquipItemList(),
                [GetRegistedCollectionItem(eItemType.Wing, 0)],
                custom,
                dress,
                false
            ),
            place,
            ConstUIModelTexPos.Key_UIModelRotCharEquip
        );
    }
}
