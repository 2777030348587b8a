#nullable enable
namespace Vandor.Client;

// Quests in the tracker at the side of the screen. Auto play can follow only these.
public static partial class ConstQuest
{
    static readonly List<QUEST_PROGRESS_INFO> _here = [],
        _elsewhere = [];

    /// <summary>Main quest first, then finished sub quests, then those of this zone and of other zones. In elite dungeons only their own
    /// sub quests are listed.</summary>
    public static void GetTrackedQuestList(List<QUEST_PROGRESS_INFO> list)
    {
        list.Clear();
        var elite = ConstDungeon.IsEliteDungeon();
        if (
            !elite
            && GetMainQuestProgressInfo() is { } main
            && GExcelTableMgr.QuestTable.TryGetData(main.quest_id) is { } row
            && row.QuestLevel <= (int)ConstDataMgr.GetDesignerConfigValue("MaxLevel", 700)
        )
            list.Add(main);
        if (GUtilCore.IsPhaseChange())
            return;
        _here.Clear();
        _elsewhere.Clear();
        GetSubQuestProgressList(_here, _elsewhere);
        list.AddRange(GetFinishedSubQuestProgressList());
        list.AddRange(_here);
        if (!elite)
            list.AddRange(_elsewhere);
    }

    public static List<QUEST_PROGRESS_INFO> GetTrackedQuestList()
    {
        var list = new List<QUEST_PROGRESS_INFO>();
        GetTrackedQuestList(list);
        return list;
    }

    /// <summary>Quest that auto play follows, or null if the tracker doesn't list it.</summary>
    public static QUEST_PROGRESS_INFO? GetSelectQuestProgressInfo() =>
        mAutoQuestID == 0 ? null : GetTrackedQuestList().Find(static info => info.quest_id == mAutoQuestID);

    /// <summary>Whether the hero can take a new sub quest.</summary>
    public static bool IsPossibleSubQuest() =>
        !GUtilCore.IsPhaseChange()
        && !ConstDungeon.IsEliteDungeon()
        && IsSubQuestAcceptLimit()
        && Array.Exists(GExcelTableMgr.QuestSubTable.arrayData, static row => IsSubQuestCheck(row, true) && HasRoomFor(row));
}
