namespace Vandor.Client;

/// <summary>Component of the dungeon list beside the boards, shared by all tabs of a window. It also remembers which dungeon the window was
/// opened for.</summary>
public sealed class DungeonList : Component
{
    InfiniteListPopulator _list;
    DungeonTabController _page;
    List<DungeonEntry> _entries;
    int _chosen;

    /// <summary>The dungeon that the window was opened for; cleared once a tab has shown it or the player chooses another.</summary>
    public int _selectZoneID { get; private set; }
    public int _selectDifficulty { get; private set; }

    public void Select(int zoneId, int difficulty)
    {
        if (zoneId != 0)
            _selectZoneID = zoneId;
        _selectDifficulty = difficulty;
    }

    public void Forget() => (_selectZoneID, _selectDifficulty) = (0, 0);

    public void Show(List<DungeonEntry> entries, int chosen, DungeonTabController page, bool reposition)
    {
        if (_list == null)
        {
            _list = Get<InfiniteListPopulator>();
            _list.ItemWithScrollIndexEvent += (row, index) =>
                row.Get<DungeonScrollItem>().SetDungeonItem(_entries[index], index == _chosen);
            _list.InfiniteItemIsClickedEvent += index => _page.SelectScrollItem(_entries[index]);
        }
        var isAsLong = entries.Count == _entries?.Count;
        (_entries, _chosen, _page) = (entries, chosen, page);
        if (isAsLong && !reposition)
        {
            _list.RefreshTableView();
            return;
        }
        _list.InitScrollItem([.. entries.Select(static entry => entry.Zone.ZoneID)]);
        _list.JumpToIndex(chosen);
    }
}
