namespace Vandor.Client;

/// <summary>The dungeons beside the boards: one list for all tabs of a window, and what whoever opened it wants to see there.</summary>
public sealed class DungeonList : Component
{
    public UIScrollViewRecycle list;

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

    public void Show(List<DungeonEntry> entries, int chosen, DungeonTabController page, bool reposition)
    {
        list.Show(entries, (row, entry) => row.Get<DungeonScrollItem>().SetDungeonItem(page, entry, entry == entries[chosen]));
        if (!reposition)
            return;
        list.ResetPosition();
        list.ScrollTo(chosen, instant: true);
    }
}
