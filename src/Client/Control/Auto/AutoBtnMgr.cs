namespace Vandor.Client;

/// <summary>State of the buttons for auto battle (fights nearby enemies) and quest play. Turning one on turns the other off.</summary>
public sealed class AutoBtnMgr
{
    bool mIsAutoBattle,
        mIsAutoPlay;

    public bool IsAuto() => mIsAutoBattle || mIsAutoPlay;

    public bool IsAutoBattle() => mIsAutoBattle;

    public bool IsAutoPlay() => mIsAutoPlay;

    /// <summary>Changes only the button's state, without starting anything.</summary>
    public void SetAutoBattleButtonToggle(bool on) => mIsAutoBattle = on;

    public void SetAIPlayButtonToggle(bool on)
    {
        if (mIsAutoPlay == on)
            return;
        mIsAutoPlay = on;
        if (!on)
            ConstQuest.mAutoQuestID = 0;
    }

    public void OnClick_AutoBattle(bool on)
    {
        SetAutoBattleButtonToggle(on);
        if (on)
            OnClick_AI_Play(false, false);
        AutoPlayMgr.instance.SetAutoMode(on ? eAutoMode.War : eAutoMode.None);
    }

    public void OnClick_AI_Play(bool on, bool isQuestNotifyClick)
    {
        var chosen = ConstQuest.mAutoQuestID;
        SetAIPlayButtonToggle(on);
        if (!on)
        {
            if (mIsAutoBattle)
                return;
            AutoPlayMgr.instance.SetAutoMode(eAutoMode.None);
            MyNavMgr.instance.MyNav_StopMove();
            ConstQuest.mAutoQuestID = 0;
            return;
        }
        if (mIsAutoBattle)
            OnClick_AutoBattle(false);
        var isDungeon = ConstDungeon.IsDungeon(GetCurrentZoneID());
        var leadsOn =
            isDungeon ? MyDungeon.LeadsOn
            : isQuestNotifyClick && ConstQuest.IsProgressQuestInfo(chosen) ? Follow(chosen)
            : IsFindAutoQuest();
        if (!leadsOn)
        {
            SetAIPlayButtonToggle(false);
            if (!isQuestNotifyClick)
                GameMsgCore.instance.Show_GameMsgNotice(WhatElse());
            return;
        }
        if (isDungeon)
        {
            MyDungeon.AutoDungeonQuest();
            return;
        }
        if (!QuestFollow.IsAutoQuestCompleteCheck(ConstQuest.mAutoQuestID))
            QuestFollow.AutoQuest(isQuestNotifyClick);
    }

    /// <summary>Tells a player without a quest what else to do: to fight what is near or, if auto battle would find nobody or the zone isn't
    /// for the hero's level, to choose an enemy in the zone that is.</summary>
    static string WhatElse() =>
        IsMapUseful
        && (
            ZoneForLevel != GetCurrentZoneID()
            || AutoPlayUtil.instance.FixedPos_SearchAttackTargetEntity(GetCurrentPlayerPos(), null) == null
        )
            ? NameZone("UI_Auto_NoQuest_Left")
            : GetLanguageText(ConstUtil.IsPetRaceZone() ? "UI_Auto_NoQuest_Left" : "UI_Auto_NoQuest");

    /// <summary>Tells a player why his hero stands still in auto battle, and what to do. In a dungeon, quest play leads him to the next
    /// enemies.</summary>
    public static string WhyIdle() =>
        !IsMapUseful ? GetLanguageText(GUtilCore.IsPhaseChange() || MyDungeon.HasGoal ? "UI_Auto_LeadsOn" : "UI_Pad_NoTarget")
        : WaitsForMonsters ? GetLanguageText("UI_Auto_Waits")
        : NameZone("UI_Auto_Nobody");

    /// <summary>Whether the map can lead the hero to other enemies. Nobody can walk out of a dungeon or a quest's phase, and at the races the
    /// map shows no other zone.</summary>
    static bool IsMapUseful => !ConstDungeon.IsDungeon(GetCurrentZoneID()) && !GUtilCore.IsPhaseChange() && !ConstUtil.IsPetRaceZone();

    /// <summary>Whether the monsters that auto battle has killed here reappear soon.</summary>
    static bool WaitsForMonsters
    {
        get
        {
            const float soon = 60;
            var called = ZoneDisposeDataMgr.instance.Ambushes;
            return !BattleInfoMgr.instance._isSafetyZone
                && ZoneDisposeDataMgr.instance.MOBs.Exists(spot =>
                    spot is { IsDefaultMonster: true, AutoRespwan: true, SpawnInterval: <= soon }
                    && !called.Contains(spot.DisposeID)
                    && IsInnerDistance(GetCurrentPlayerPos(), spot.Position, Math.Max(GetMyCharInfo()._detectRange, spot.SpawnRadius))
                );
        }
    }

    /// <summary>The zone with enemies for the hero's level. Hunting grounds only let in heroes of a fitting level, and the map leads nobody
    /// out of them.</summary>
    static int ZoneForLevel =>
        ConstDungeon.IsEliteDungeon()
            ? GetCurrentZoneID()
            : Array
                .FindLast(
                    GExcelTableMgr.ZonePermanentTable.arrayData,
                    static row => row.IsWorldMap != 0 && row.QuestMinLevel <= GetCurrentLevel()
                )
                ?.ZoneID
                ?? GetCurrentZoneID();

    static string NameZone(string reason) =>
        StringFormatKey("UI_Auto_Map", GetLanguageText(reason), GetLanguageText(GExcelTableMgr.ZoneTable.TryGetData(ZoneForLevel)?.Name));

    static bool Follow(int questId)
    {
        ConstQuest.mAutoQuestID = questId;
        return questId != 0;
    }

    /// <summary>Chooses the quest to follow: the last one followed, the main quest, or a side quest, preferably in this zone.</summary>
    static bool IsFindAutoQuest()
    {
        // Elite dungeons have quests of their own.
        if (ConstDungeon.IsEliteDungeon())
            return Follow(ConstQuest.GetTrackedQuestList().Find(QuestFollow.IsLeading)?.quest_id ?? 0);
        if (
            ConstQuest.GetQuestProgressInfo(ConstQuest.mOldAutoQuestID) is { } last
            && ConstQuest.IsQuestLevel(last.quest_id)
            && QuestFollow.IsLeading(last)
        )
            return Follow(last.quest_id);
        if (ConstQuest.GetMainQuestProgressInfo() is { } main && ConstQuest.IsQuestLevel(main.quest_id))
            return Follow(main.quest_id);
        var (here, elsewhere) = (new List<QUEST_PROGRESS_INFO>(), new List<QUEST_PROGRESS_INFO>());
        ConstQuest.GetSubQuestProgressList(here, elsewhere);
        return Follow(here.Concat(elsewhere).FirstOrDefault(QuestFollow.IsLeading)?.quest_id ?? 0);
    }
}
