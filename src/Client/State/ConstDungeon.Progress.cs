/*
 * Holds the running state of a dungeon in static members that outlive a single screen. For the
 * crystal mine, SetCrystalMineStatus stores state and countdown, SetCrystalNoticeOnce then reacts
 * to them and remembers the state as handled, and SetCrystalMineRemainTime counts down and shows
 * the notices that fall due between states. Boss wave rewards are summed by item in one list,
 * which its property seeds on first use. Team progress is merged only into members already listed,
 * and the ranking methods sort copies but write the rank into the shared progress objects.
 * ForgetHero resets all of this.
 */
#nullable enable
namespace Vandor.Client;

// State of the current dungeon: the teams and their progress, the rewards of boss waves, and the crystal mine event.
public static partial class ConstDungeon
{
    /// <summary>
    /// Keys of config values, not item ids; the property _bossWaveRewardItemAmountList looks up the
    /// id behind each key.
    /// </summary>
    static readonly string[] BossWaveBoxes =
    [
        "LootBox_BossRaid_Collection_Uncommon",
        "LootBox_BossRaid_Collection_Rare",
        "LootBox_BossRaid_Collection_Epic",
    ];

    /// <summary>
    /// The four lists have no setter and are emptied in place, so a reference held elsewhere keeps
    /// showing the current content.
    /// </summary>
    public static List<TEAM_MEMBER_INFO> mMyTeamMemberList { get; } = [];
    public static List<TEAM_MEMBER_INFO> mOtherTeamMemberList { get; } = [];
    public static List<TEAM_BUILDING_INFO> mMyBuildingList { get; } = [];
    public static List<TEAM_BUILDING_INFO> mOtherBuildingList { get; } = [];
    /// <summary>
    /// Empty means not seeded yet. Read it through _bossWaveRewardItemAmountList, which adds the
    /// boxes first; only the clearing methods use the field directly.
    /// </summary>
    static readonly List<ITEM_AMOUNT> mBossWaveRewardItemAmountList = [];

    /// <summary>Highest wave step that was reached.</summary>
    public static int mCurBossWaveQuestStepNum;

    /// <summary>
    /// The state set last. It differs from mBeforeCrystalEventState from the moment a new state is
    /// stored until SetCrystalNoticeOnce has run.
    /// </summary>
    public static CRYSTAL_MINE_EVENT mNextCrystalMineEventState { get; private set; }
    /// <summary>
    /// The state for which SetCrystalNoticeOnce last ran. It tells that method whether the end
    /// follows a running event.
    /// </summary>
    public static CRYSTAL_MINE_EVENT mBeforeCrystalEventState { get; private set; }
    /// <summary>
    /// In seconds, while the notice times in the config are in minutes.
    /// </summary>
    public static int mCrystalMineNextStepRemainTime { get; private set; }

    static void ForgetHero()
    {
        ResetTeamMemberList();
        mBossWaveRewardItemAmountList.Clear();
        (mCurBossWaveQuestStepNum, mCrystalMineNextStepRemainTime) = (0, 0);
        // Both states are reset together. If the earlier one stayed at BEGIN, a later END could
        // show "time over" for an event that the next hero did not see.
        mNextCrystalMineEventState = mBeforeCrystalEventState = CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_INVALID;
        mArenaDailyRewardInfo = new();
    }

    // ---- Crystal mine event

    static string NoticeText(string moment) => GetLanguageText("WorldMsgNotice_BigCrystalEvent_" + moment);

    /// <summary>
    /// In minutes, and may be a fraction: 0.5 stands for a mark at 30 seconds.
    /// </summary>
    static float NoticeMinutes(string moment) => ConstDataMgr.GetDesignerConfigValue($"CrystalMine_Event_{moment}MsgStartTime", 0);

    static void PushNotice(string text, string moment)
    {
        // The text is queued once per count. The cast drops fractions, and a count of 0 or less
        // shows nothing.
        for (var i = (int)ConstDataMgr.GetDesignerConfigValue($"CrystalMine_Event_{moment}MsgPushCount", 0); i > 0; i--)
            GameMsgCore.instance.Show_RollingText(text);
    }

    /// <summary>Shows or hides the button to the mine. In the mine it leads nowhere.</summary>
    static void ShowCrystalButton(bool shown) =>
        Screen.ShowWayToCrystals(
            shown && !IsEliteCrystal() && GameUtil.IsOpenUI(70) && DungeonLock.IsGroundOpen(GConsts.ID_Zone_CrystalMine)
        );

    /// <summary>Sets the event's state and countdown. A time of -1 keeps the countdown.</summary>
    public static void SetCrystalMineStatus(CRYSTAL_MINE_EVENT state, int remainTime)
    {
        // A repeated message with the same state only updates the countdown, so the chat line
        // appears once for each change to BEGIN.
        if (state != mNextCrystalMineEventState)
        {
            mNextCrystalMineEventState = state;
            if (state == CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_BEGIN)
                ConstSocial.AddSystemChat(NoticeText("Running"), true);
        }
        if (remainTime != -1)
            mCrystalMineNextStepRemainTime = remainTime;
    }

    /// <summary>Shows the notices and the button that belong to the new state.</summary>
    public static void SetCrystalNoticeOnce(bool isEndByPlayer)
    {
        // Dividing by a float keeps part minutes: 90 seconds give 1.5, which is still above a mark
        // of 1, where whole numbers would already have reached it.
        var minutes = mCrystalMineNextStepRemainTime / 60f;
        switch (mNextCrystalMineEventState)
        {
            // With more time left than the mark no case applies and nothing is announced here;
            // SetCrystalMineRemainTime shows the same notice when the countdown reaches the mark.
            case CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_READY when minutes <= NoticeMinutes("Ad"):
                ShowCrystalButton(true);
                PushNotice(NoticeText("AD"), "Ad");
                break;
            case CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_BEGIN:
                ShowCrystalButton(true);
                // Time exactly on the mark counts as hurry. This fits the countdown, which
                // announces hurry only when coming from above the mark, so a start at or below it
                // does not announce it a second time.
                if (minutes > NoticeMinutes("Hurry"))
                    PushNotice(NoticeText("Running"), "Run");
                else
                    PushNotice(NoticeText("Hurry"), "Hurry");
                break;
            case CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_END:
                // Show "time over" only if nobody found the crystal, and only to players who saw the event running.
                if (!isEndByPlayer && mBeforeCrystalEventState == CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_BEGIN)
                {
                    PushNotice(NoticeText("TimeOver"), "TimeOver");
                    ConstSocial.AddSystemChat(NoticeText("TimeOver"), true);
                }
                ShowCrystalButton(false);
                break;
        }
        // Must follow the switch, because the END case still needs the previous state.
        mBeforeCrystalEventState = mNextCrystalMineEventState;
        Screen.ShowCrystalClock();
    }

    /// <summary>Counts down one second. A notice is shown when its time is passed, even if a tick comes late.</summary>
    public static void SetCrystalMineRemainTime()
    {
        // Stops at 0, so the countdown does not turn negative and no mark is passed again.
        if (mCrystalMineNextStepRemainTime <= 0)
            return;
        // The decrement happens after the read: before holds the old value and the field is now
        // one lower.
        var before = mCrystalMineNextStepRemainTime--;
        // True only on the step from above the mark to the mark or below. With a mark of 5 minutes
        // (300 seconds), the step from 301 to 300 is a hit and the step from 300 to 299 is not.
        bool Crossed(string moment) => NoticeMinutes(moment) * 60 is var mark && before > mark && mCrystalMineNextStepRemainTime <= mark;
        if (mNextCrystalMineEventState == CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_READY && Crossed("Ad"))
        {
            ShowCrystalButton(true);
            PushNotice(NoticeText("AD"), "Ad");
        }
        else if (mNextCrystalMineEventState == CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_BEGIN && Crossed("Hurry"))
            PushNotice(NoticeText("Hurry"), "Hurry");
        Screen.ShowCrystalClock();
    }

    // ---- Rewards of boss waves

    public static List<ITEM_AMOUNT> _bossWaveRewardItemAmountList
    {
        get
        {
            // Seeding with amount 0 lets the boxes appear in the list before any was won. The live
            // list is returned, and after a clear the next read seeds it again.
            if (mBossWaveRewardItemAmountList.Count == 0)
                foreach (var box in BossWaveBoxes)
                    mBossWaveRewardItemAmountList.Add(
                        new ITEM_AMOUNT { item_id = (int)ConstDataMgr.GetDesignerConfigValue(box, 0), amount = 0 }
                    );
            return mBossWaveRewardItemAmountList;
        }
    }

    public static void SetBossWaveRewardItemList(List<ITEM_AMOUNT> rewardItemList)
    {
        if (!IsBossWaveDungeon())
            return;
        // A null list counts as empty, and entries that are null or have an id or amount below 1
        // are skipped. Amounts add up by item: a box seeded with 0 that receives 2 and then 3 ends
        // at 5. An unknown item gets an entry of its own, so later sums do not change the caller's
        // object.
        foreach (var reward in rewardItemList ?? [])
            if (reward is not { item_id: >= 1, amount: >= 1 })
                continue;
            else if (_bossWaveRewardItemAmountList.Find(held => held.item_id == reward.item_id) is { } known)
                known.amount += reward.amount;
            else
                _bossWaveRewardItemAmountList.Add(new ITEM_AMOUNT { item_id = reward.item_id, amount = reward.amount });
    }

    public static void ClearBossWaveRewardItem()
    {
        mBossWaveRewardItemAmountList.Clear();
        mCurBossWaveQuestStepNum = 0;
    }

    // ---- Teams

    public static void ResetTeamMemberList()
    {
        mMyTeamMemberList.Clear();
        mOtherTeamMemberList.Clear();
        mMyBuildingList.Clear();
        mOtherBuildingList.Clear();
    }

    static int MyTeam => GetCurrentPlayer().Is(out var me) ? me._teamId : 0;

    public static void SetTeamMemberProgressList(int teamId, TEAM_MEMBER_PROGRESS_INFO member_progress_info)
    {
        // Without a current player MyTeam would be 0, and the progress could be looked up in the
        // wrong team's list.
        if (GetCurrentPlayer() == null)
            return;
        var mine = teamId == MyTeam;
        var member = (mine ? mMyTeamMemberList : mOtherTeamMemberList).Find(member => member.object_id == member_progress_info.object_id);
        if (member == null)
        {
            // Progress for an unknown member is only logged. Members are not created here, so the
            // lists have to be filled before progress arrives.
            GLog.Log($"{(mine ? "myTeam" : "otherTeam")} member is not : {member_progress_info.object_id}team :{teamId}");
            return;
        }
        (member.progress_info ??= new()).TakePresent(member_progress_info);
        // Signalled after the new values are taken over; the early exits above raise no signal.
        Records.Changed(eRecord.Run);
    }

    /// <summary>My hero's progress, followed by that of the two other team members with the most damage.</summary>
    public static List<TEAM_MEMBER_PROGRESS_INFO> GetRaidRankList()
    {
        if (!GetCurrentPlayer().Is(out var me))
            return [];
        // Sorts a copy, so the order of the team list stays. Missing progress counts as 0 damage,
        // and ties keep their list order.
        var ranked = mMyTeamMemberList.OrderByDescending(member => member.progress_info?.make_damage ?? 0).ToList();
        // Missing progress is created here, so the result below holds no null. Damage of 50, 90
        // and none gives the ranks 2, 1 and 3.
        for (var i = 0; i < ranked.Count; i++)
            (ranked[i].progress_info ??= new() { object_id = ranked[i].object_id }).ranking = i + 1;
        // Ranks refer to the whole team, not to the rows returned: if my hero is fifth, the rows
        // carry the ranks 5, 1 and 2.
        return
        [
            .. ranked.Where(member => member.object_id == me._objectId).Select(member => member.progress_info),
            .. ranked.Where(member => member.object_id != me._objectId).Take(2).Select(member => member.progress_info),
        ];
    }

    public static List<TEAM_MEMBER_INFO> GetGuildRankList(bool isMyTeam)
    {
        // Kills decide only between equal scores: 10 points with 3 kills stand before 10 points
        // with 1.
        var ranked = (isMyTeam ? mMyTeamMemberList : mOtherTeamMemberList)
            .OrderByDescending(member => member.progress_info?.score ?? 0)
            .ThenByDescending(member => member.progress_info?.kill_player ?? 0)
            .ToList();
        // Writes the same ranking field as GetRaidRankList, so for my own team the method called
        // last determines its value.
        for (var i = 0; i < ranked.Count; i++)
            (ranked[i].progress_info ??= new()).ranking = i + 1;
        return ranked;
    }

    public static int GetKillTotalCount(bool isMyTeam) =>
        (isMyTeam ? mMyTeamMemberList : mOtherTeamMemberList).Sum(member => member.progress_info?.kill_player ?? 0);

    public static int GetDungeonTeamMemberCount() => mMyTeamMemberList.Count;
}

public partial interface IScreen
{
    void ShowWayToCrystals(bool isOpen);
    void ShowCrystalClock();
}
