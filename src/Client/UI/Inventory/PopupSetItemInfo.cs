/*
 * Shows an equipment set with one tab for each quality. SetInfo finds the set of an item and keeps
 * its whole group in mEquipmentSetDataList; Show draws the tabs from it, and a click on a tab
 * calls Show again with that tab's set.
 */
namespace Vandor.Client;

/// <summary>Popup about an equipment set: its pieces and effects, with a tab for each quality.</summary>
public sealed class PopupSetItemInfo : BasePopup
{
    public ItemInfo_StatList StatList;
    public SceneObject tabs;

    int mClassID;
    List<TData_EquipmentSet> mEquipmentSetDataList = [];

    public void SetInfo(int itemID, int classID)
    {
        // An item without a set leaves before the popup is opened.
        if (ConstItem.GetSetItemData(itemID, classID) is not { } set)
            return;
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
        (mClassID, mEquipmentSetDataList) = (classID, ConstItem.GetSetItemList_BySetGroup(itemID, classID) ?? [set]);
        Show(set);
    }

    void Show(TData_EquipmentSet set)
    {
        // If sets share a quality, the first in the group gets the tab.
        GUtil.FillRows(
            tabs,
            [.. mEquipmentSetDataList.DistinctBy(other => other.ItemQualityType).OrderBy(other => other.ItemQualityType)],
            (tab, other) =>
            {
                GUtil.SetUILabelText(tab, "txt", ConstItem.ItemQualityToStringKOR(other.ItemQualityType));
                tab.Get<Button>().NormalSprite = other.ItemQualityType == set.ItemQualityType ? "tab_on" : "tab";
                GUtil.SetUIButtonOnClickEvent(tab.Get<Button>(), () => Show(other));
            }
        );
        // The first piece stands for the set; without pieces the list keeps its earlier content.
        if (GExcelTableMgr.EquipmentSetPieceTable.TryGetDataListById(set.EquipmentSetID) is [var piece, ..])
            StatList.SetSetInfo(set, piece.ItemID, mClassID);
    }

    [Callable]
    public void OnClick_Close() => CloseSelf();
}
