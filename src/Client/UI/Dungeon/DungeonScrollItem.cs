namespace Vandor.Client;

/// <summary>List row for a dungeon, with a lock and, for raids, the opening hours.</summary>
public sealed class DungeonScrollItem : Component
{
    public Sprite spr_icon;
    public SceneObject spr_select,
        spr_lock,
        spr_badge;
    public Label txt_name,
        txt_sub_name;

    public DungeonEntry Entry { get; private set; }
    public TData_Zone _zoneData => Entry.Zone;

    public void SetDungeonItem(DungeonEntry entry, bool isChosen)
    {
        Entry = entry;
        spr_select.SetActive(isChosen);
        GUtil.SetUISpriteAtlasSpr(spr_icon, _zoneData.IconAtlas, _zoneData.IconSprite);
        Refresh();
    }

    public void Refresh()
    {
        var name = GetLanguageText(_zoneData.Name);
        txt_name.Text = Entry.Floor > 0 ? $"{name} - {StringFormatKey("UI_Dungeon_Floor", Entry.Floor)}" : name;
        var needs = DungeonLock.QuestNeeded(_zoneData.ZoneID);
        txt_sub_name.Text = needs ?? HoursOf(_zoneData) ?? StringFormatKey("UI_Char_Level", LevelOf(Entry));
        spr_lock.SetActive(needs != null || Entry.Floor > 1 && !ConstDungeon.IsInfinityComplete(_zoneData.ZoneID, Entry.Floor - 1));
        spr_badge.SetActive(Entry.Floor == 0 && BadgeRules.IsDungeonEnter(_zoneData.ZoneID));
    }

    /// <summary>The level that a hero needs to enter. Hunting grounds are only listed once he may enter, so theirs is that of the
    /// enemies.</summary>
    static int LevelOf(DungeonEntry entry) =>
        entry.Zone.IsEliteDungeon == 1
            ? entry.Zone.RecommendLevel
            : GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(entry.Zone.ZoneID, Math.Max(1, entry.Floor))?.MinEnterLevel
                ?? entry.Zone.RecommendLevel;

    /// <summary>The opening hours of a raid. The table's end is the last open minute, so 21:59 is shown as 22:00.</summary>
    static string HoursOf(TData_Zone zone)
    {
        if (
            GExcelTableMgr.ZoneInstanceTable.TryGetData(zone.ZoneID)
                is not { InstanceType: (int)eInstanceType.Raid, IsEnterTimeUIShowable: 1 } row
            || !TimeOnly.TryParse(row.EnterEndTime, out var end)
        )
            return null;
        var minutes = end.Hour * 60 + end.Minute + (end.Minute == 59 ? 1 : 0);
        return $"{GetLanguageText("UI_Dungeon_EnterableTime")} [{row.EnterStartTime} ~ {minutes / 60}:{minutes % 60:00}] {GTimeMgr._utcHourString}";
    }
}
