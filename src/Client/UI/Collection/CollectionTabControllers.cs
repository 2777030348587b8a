/*
 * Decides which inventory items each tab of the collection window lists, and passes the chosen
 * item to the tab's board. InitProperty has to run first: it stores the tab's object and has the
 * board looked up, and until then SetActive and the board methods do nothing. GetItemList filters
 * the inventory with IsListed, which reads the filters and open panels of CollectionUIWnd, so the
 * window has to exist by then. The classes at the end only name a board type and an item type.
 */
namespace Vandor.Client;

/// <summary>Base class of the collection window's tabs: chooses the items to list, and owns the board that describes the chosen
/// item.</summary>
public abstract class BaseCollectionTabController : Component
{
    protected SceneObject m_Go;

    protected static CollectionUIWnd parentUIWnd => CollectionUIWnd.instance;

    public abstract eCollectionType GetCollectionType();

    public abstract void SetOwnBoard();

    public abstract void Board_Refresh();

    public abstract void SelectItem(ITEM_INFO item);

    public virtual void InitProperty()
    {
        // m_Go doubles as the mark that setup is done, so a second call doesn't search for the
        // board again.
        if (m_Go != null)
            return;
        m_Go = Owner;
        SetOwnBoard();
    }

    public void SetActive(bool bActive)
    {
        if (m_Go != null && m_Go.ActiveInHierarchy != bActive)
            m_Go.SetActive(bActive);
    }

    /// <summary>The items to list; while the player levels up or combines items, only those that can be used for it.</summary>
    public virtual List<ITEM_INFO> GetItemList(bool sort)
    {
        // FindAll returns a new list, so sorting it leaves the inventory's own order alone.
        var items = ConstItem.GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM).FindAll(IsListed);
        if (sort)
            items.Sort((a, b) => ConstCollection.CompareItems(a, b, parentUIWnd._filter_quality, parentUIWnd._filter_level, true));
        return items;
    }

    /// <summary>
    /// An item needs rows in both the item and the collection table and has to match the tab's
    /// type, where type 0 fits them all. Shapes must also pass the shape filter, which is off below
    /// 1. Each open panel then adds its own condition.
    /// </summary>
    bool IsListed(ITEM_INFO item) =>
        ConstItem.GetItemData(item) is { } row
        && ConstItem.GetCollectionType(item.item_id) is var type
        && (type == 0 || type == GetCollectionType())
        && GExcelTableMgr.ItemCollectionTable.TryGetData(item.item_id) is { } collection
        && (
            row.ItemType != (int)eItemType.Changeform
            || parentUIWnd._filter_ChangeformType < 1
            // Food suits shapes of all kinds.
            || collection.IsGrowMaterial > 0 && parentUIWnd._levelUpUI.Owner.Active
            || GExcelTableMgr.ItemChangeformTable.TryGetData(item.item_id)?.ChangeformType == parentUIWnd._filter_ChangeformType
        )
        && (!parentUIWnd._levelUpUI.Owner.Active || CanTakePart(parentUIWnd._levelUpUI, item, collection))
        && (!parentUIWnd._compoundUI.Owner.Active || CanTakePart(parentUIWnd._compoundUI, item, row, collection));

    /// <summary>
    /// With no item chosen yet, the list offers those that can be leveled up, so material is left
    /// out. Once one is chosen, it offers what can be fed to it: material too, but not the item
    /// itself, nor one that has links or is called.
    /// </summary>
    static bool CanTakePart(Collection_LevelUpUI meal, ITEM_INFO item, TData_ItemCollection collection) =>
        item.item_id != ConstCollection.Untouchable
        && item.expiry_time < 1
        && !ConstCollection.IsCollectionInDispatchMission(item)
        && (
            meal._itemInfo == null
                ? collection.IsGrowMaterial < 1
                : item != meal._itemInfo && item.symboliclink_info_list.Count == 0 && !ConstCollection.IsCalledCollectionItem(item)
        );

    /// <summary>
    /// The first item can be of any quality that combines; the second has to match its quality.
    /// Shape types are compared only if both items have a shape row, so other items pass that test.
    /// </summary>
    static bool CanTakePart(Collection_CompoundUI pair, ITEM_INFO item, TData_Item row, TData_ItemCollection collection) =>
        item.item_id != ConstCollection.Untouchable
        && collection.IsGrowMaterial < 1
        && ConstCollection.IsCompoundableCollectionItem(item)
        && (
            pair._itemInfoMain == null
            || row.ItemQualityType == pair._mainGradeType
                && (
                    GExcelTableMgr.ItemChangeformTable.TryGetData(item.item_id) is not { } form
                    || GExcelTableMgr.ItemChangeformTable.TryGetData(pair._itemInfoMain.item_id) is not { } main
                    || form.ChangeformType == main.ChangeformType
                )
        );
}

public abstract class BoardTabController<TBoard> : BaseCollectionTabController
    where TBoard : CollectionBoard
{
    protected TBoard m_Board;

    /// <summary>
    /// The board may be inactive when the tab is set up, so inactive children are searched too.
    /// </summary>
    public override void SetOwnBoard() => m_Board = GetInChildren<TBoard>(inactive: true);

    public override void Board_Refresh()
    {
        if (m_Board != null)
            m_Board.Refresh();
    }

    public override void SelectItem(ITEM_INFO item)
    {
        if (m_Board != null)
            m_Board.SetItem(item);
    }
}

public sealed class WingController_CollectionTab : BoardTabController<WingBoard>
{
    public override eCollectionType GetCollectionType() => eCollectionType.Wing;
}

public sealed class MountController_CollectionTab : BoardTabController<MountBoard>
{
    public override eCollectionType GetCollectionType() => eCollectionType.Mount;
}

public sealed class PetController_CollectionTab : BoardTabController<PetBoard>
{
    public override eCollectionType GetCollectionType() => eCollectionType.Pet;
}

public sealed class ChangeformController_CollectionTab : BoardTabController<ChangeformBoard>
{
    public override eCollectionType GetCollectionType() => eCollectionType.Changeform;
}
