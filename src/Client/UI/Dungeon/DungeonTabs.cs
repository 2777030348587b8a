namespace Vandor.Client;

/// <summary>Entry of the dungeon list: a dungeon, or one floor of the infinity tower.</summary>
public readonly record struct DungeonEntry(TData_Zone Zone, int Floor = 0);

/// <summary>Base class of the dungeon window's tabs: chooses the dungeons to list, and owns the board about the chosen one.</summary>
public abstract class DungeonTabController : Component
{
    (int Zone, int Floor) _chosen;

    /// <summary>The dungeon list of the window, shared with the other tabs.</summary>
    public DungeonList dungeons;

    public DungeonBoard _board => GUtilCore.GetChild<DungeonBoard>(Owner, "Board");

    protected abstract IEnumerable<DungeonEntry> Entries();

    /// <summary>Index of the entry to show until the player chooses one.</summary>
    protected virtual int FirstChoice(List<DungeonEntry> entries) => 0;

    protected static int Level => GetCurrentLevel();

    protected static IEnumerable<DungeonEntry> Instances(eInstanceType type) =>
        GExcelTableMgr
            .ZoneInstanceTable.arrayData.Where(row => row.InstanceType == (int)type)
            .Select(static row => new DungeonEntry(GExcelTableMgr.ZoneTable.TryGetData(row.ZoneID)))
            .Where(static entry => entry.Zone != null);

    /// <summary>Dungeons of that category whose level range includes my hero's level.</summary>
    protected static IEnumerable<(TData_ZoneEliteDungeon Ground, TData_Zone Zone)> Grounds(eDungeonCategoryType category) =>
        GExcelTableMgr
            .ZoneEliteDungeonTable.arrayData.Where(static row => Level >= row.MinEnterLevel && Level <= row.MaxEnterLevel)
            .Select(static row => (row, GExcelTableMgr.ZoneTable.TryGetData(row.ZoneID)))
            .Where(entry => entry.Item2 != null && entry.Item2.DungeonCategoryType == (int)category);

    public virtual void Refresh(bool bReposition)
    {
        var entries = Entries().ToList();
        var at = dungeons._selectZoneID != 0 ? entries.FindIndex(entry => entry.Zone.ZoneID == dungeons._selectZoneID) : -1;
        var difficulty = at >= 0 ? dungeons._selectDifficulty : 0;
        // The dungeon that the window was opened for is chosen only once; after that the player's choice counts.
        if (at >= 0)
            dungeons.Forget();
        else
            at = entries.FindIndex(entry => (entry.Zone.ZoneID, entry.Floor) == _chosen);
        if (at < 0 && entries.Count > 0)
            at = FirstChoice(entries);
        dungeons.Show(entries, at, this, bReposition);
        _board.Owner.SetActive(at >= 0);
        if (at < 0)
            return;
        var (zone, floor) = entries[at];
        _chosen = (zone.ZoneID, floor);
        _board.SetBoard(zone, floor > 0 ? floor : difficulty);
    }

    protected void ForgetChoice()
    {
        dungeons.Forget();
        _chosen = default;
    }

    /// <summary>Called when the player clicks a list row.</summary>
    public void SelectScrollItem(DungeonEntry entry)
    {
        dungeons.Forget();
        _chosen = (entry.Zone.ZoneID, entry.Floor);
        Refresh(false);
    }

    public void RefreshBoardButton() => _board.RefreshButton();
}

public sealed class ScenarioController : DungeonTabController
{
    protected override IEnumerable<DungeonEntry> Entries() => Instances(eInstanceType.Dungeon);
}

public sealed class DailyDungeonController : DungeonTabController
{
    protected override IEnumerable<DungeonEntry> Entries() => Instances(eInstanceType.DailyDungeon);
}

public sealed class RaidDungeonController : DungeonTabController
{
    protected override IEnumerable<DungeonEntry> Entries() =>
        Instances(eInstanceType.Raid).OrderBy(static entry => GExcelTableMgr.ZoneInstanceTable.TryGetData(entry.Zone.ZoneID).Order);
}

/// <summary>Tab that lists the floors of the infinity tower. It always opens on the floor after the highest one that my hero has
/// cleared.</summary>
public sealed class InfinityTowerController : DungeonTabController
{
    public override void Refresh(bool bReposition)
    {
        if (bReposition)
            ForgetChoice();
        base.Refresh(bReposition);
    }

    protected override IEnumerable<DungeonEntry> Entries() =>
        Instances(eInstanceType.InfinityTower)
            .SelectMany(static entry =>
                (GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetDataListById(entry.Zone.ZoneID) ?? []).Select(row =>
                    entry with
                    {
                        Floor = row.DungeonDifficultyType,
                    }
                )
            );

    protected override int FirstChoice(List<DungeonEntry> entries) =>
        Math.Min(ConstDungeon.GetDungeonCompleteDifficulty(entries[0].Zone.ZoneID), entries.Count - 1);
}

public sealed class EliteDungeonController : DungeonTabController
{
    bool mIsOrder;

    protected override IEnumerable<DungeonEntry> Entries()
    {
        var grounds = Grounds(eDungeonCategoryType.EliteDungeon)
            .Where(static entry => entry.Zone.ZoneUIType == (int)eZoneUIType.EliteDungeon);
        return (
            mIsOrder ? grounds.OrderByDescending(static entry => entry.Ground.Order) : grounds.OrderBy(static entry => entry.Ground.Order)
        ).Select(static entry => new DungeonEntry(entry.Zone));
    }

    [Callable]
    public void OnClick_Order()
    {
        mIsOrder = !mIsOrder;
        GUtil.SetUIButtonLabel(
            GUtilCore.GetChild<Button>(Owner, "btn_order"),
            GetLanguageText(mIsOrder ? "UI_Dungeon_SortLevel_Low" : "UI_Dungeon_SortLevel_High")
        );
        Refresh(true);
    }
}

/// <summary>Tab that lists the special dungeons in this order: crystal mine, boss waves, event dungeons, pet race.</summary>
public sealed class SpecialDungeonController : DungeonTabController
{
    const int Race = 300;

    public static SpecialDungeonController instance { get; private set; }

    static void ResetStatics() => instance = null;

    public SpecialDungeonBoard _specialDungeonBoard => (SpecialDungeonBoard)_board;

    protected override void OnCreated() => instance = this;

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    protected override IEnumerable<DungeonEntry> Entries()
    {
        var grounds = Grounds(eDungeonCategoryType.SpecialDungeon).Select(static entry => new DungeonEntry(entry.Zone)).ToList();
        static bool IsMine(DungeonEntry entry) => entry.Zone.ZoneUIType == (int)eZoneUIType.EliteCrystalMine;
        var race = GExcelTableMgr.ZoneTable.TryGetData(Race);
        return
        [
            .. grounds.Where(IsMine).Take(1),
            .. Instances(eInstanceType.BossWave),
            .. grounds.Where(static entry => !IsMine(entry)),
            .. race == null ? Array.Empty<DungeonEntry>() : [new DungeonEntry(race)],
        ];
    }
}
