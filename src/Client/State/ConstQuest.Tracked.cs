#nullable enable
namespace Vandor.Client;

// What the player has before him, at the side of the screen or in his head: only that can be followed.
public static partial class ConstQuest
{
    static readonly List<QUEST_PROGRESS_INFO> _here = [],
        _elsewhere = [];

    /// <summary>The story first, then what is done, then errands here and elsewhere. A hunting ground knows only its own.</summary>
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

    /// <summary>What auto play follows, as long as it can be seen.</summary>
    public static QUEST_PROGRESS_INFO? GetSelectQuestProgressInfo() =>
        mAutoQuestID == 0 ? null : GetTrackedQuestList().Find(static info => info.quest_id == mAutoQuestID);

    /// <summary>Whether there is an errand that I could take.</summary>
    public static bool IsPossibleSubQuest() =>
        !GUtilCore.IsPhaseChange()
        && !ConstDungeon.IsEliteDungeon()
        && IsSubQuestAcceptLimit()
        && Array.Exists(GExcelTableMgr.QuestSubTable.arrayData, static row => IsSubQuestCheck(row, true));
}
