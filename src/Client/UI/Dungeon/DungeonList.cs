namespace Vandor.Client;

/// <summary>The rows beside the boards: one list for all tabs of a window, and what whoever opened it wants to see there.</summary>
public sealed class DungeonList : Component
{
    const string RowPrefab = "Prefabs/UI/UIObj/DungeonUIWnd/DungeonScrollItem";

    public ScrollView scroll;
    public Grid list;

    readonly List<DungeonScrollItem> mDungeonItemList = [];

    /// <summary>Forgotten as soon as the player chooses for himself.</summary>
    public int _selectZoneID { get; private set; }
    public int _selectDifficulty { get; private set; }

    public void Select(int zoneId, int difficulty)
    {
        if (zoneId != 0)
            _selectZoneID = zoneId;
        _selectDifficulty = difficulty;
    }

    public void Forget() => (_selectZoneID, _selectDifficulty) = (0, 0);

    public List<DungeonScrollItem> ShowList(List<DungeonEntry> entries, DungeonTabController page, bool reposition)
    {
        while (mDungeonItemList.Count < entries.Count)
            mDungeonItemList.Add(
                GUtilCore
                    .NewPrefabGameObj(Resources.Load<SceneObject>(RowPrefab), list.Owner, nameof(DungeonScrollItem))
                    .Get<DungeonScrollItem>()
            );
        for (var i = 0; i < mDungeonItemList.Count; i++)
        {
            mDungeonItemList[i].Owner.SetActive(i < entries.Count);
            if (i < entries.Count)
                mDungeonItemList[i].SetDungeonItem(page, entries[i]);
        }
        list.Reposition();
        if (reposition)
            scroll.ResetPosition();
        return mDungeonItemList;
    }

    /// <summary>Brings a row into view that lies below the first ones.</summary>
    public void ScrollTo(int row, int rows)
    {
        const int seen = 5;
        if (row >= seen)
            scroll.SetDragAmount(0, (float)(row + 1) / rows);
    }
}
