namespace Vandor.Client;

/// <summary>The panel at the side of a dungeon: the task and its count, the clock, ranks, scores, and the way out.</summary>
public sealed class MainUI_DungeonQuestNotify : Component
{
    const string Title = BBC_COLOR_YELLOW,
        Mine = "[01c8ff]",
        Theirs = "[d80504]";
    const float RespawnTime = 10;

    public SceneObject DungeonUI,
        BattleField,
        ranks,
        rewards;
    public Sprite spr_icon;
    public Label txt_title,
        txt_desc,
        txt_time,
        txt_exit_time,
        txt_battle_time,
        txt_friendly_score,
        txt_enemy_score;
    public SceneObject btn_exit;
    public KillLines kills;

    /// <summary>The whole time of this run, for gauges.</summary>
    public float mExcelLimitTime;

    float mLimitTime,
        mRevivalTime;
    int mOldRound;
    bool _ticks,
        _tellsRespawn;

    public eDungeonState mDungeonState { get; private set; }

    static eZoneUIType Kind => ConstDungeon.GetZoneUIType(GetCurrentZoneID());
    static float Now => GUtilCore.GetRealTime();

    static MainUI_DungeonQuestController Tracker => MainUI_DungeonQuestController.instance;

    protected override void OnStarted()
    {
        ShowQuestUI();
        ShowSelected(false);
    }

    protected override void OnEnabled()
    {
        _ticks = false;
        if (mLimitTime > 0)
            SetDungeonState(eDungeonState.START);
    }

    protected override void OnDisabled()
    {
        CancelAll();
        _ticks = false;
    }

    public void InitRefresh()
    {
        ShowQuestUI();
        ShowBattleScore(0, 0);
        btn_exit.SetActive(Kind is not (eZoneUIType.Arena or eZoneUIType.Duel or eZoneUIType.BattleField));
        txt_exit_time.Owner.SetActive(Kind is not (eZoneUIType.BattleField or eZoneUIType.GuildWar or eZoneUIType.Abyss));
        (mOldRound, mLimitTime, mRevivalTime) = (0, 0, 0);
        End_StopWatch();
    }

    public void Refresh() => ShowQuestUI();

    public void ShowSelected(bool bSelect) =>
        GUtil.SetUISpriteAtlasSpr(spr_icon, "MainUI_Atlas2", bSelect ? "12_icon_monster" : "12_icon_npc");

    // ---- The task

    public void ShowQuestUI()
    {
        DungeonUI.SetActive(Kind is >= eZoneUIType.Dungeon and <= eZoneUIType.Raid or eZoneUIType.BossWave);
        BattleField.SetActive(Kind == eZoneUIType.BattleField);
        if (!DungeonUI.Active || Tracker == null)
            return;
        ranks.SetActive(Kind is eZoneUIType.Raid or eZoneUIType.BossWave);
        rewards.SetActive(Kind == eZoneUIType.BossWave);
        txt_time.Owner.SetActive(Kind == eZoneUIType.Abyss);
        if (Tracker.MainQuest is not { } info)
        {
            (txt_title.Text, txt_desc.Text) = (GetLanguageText(GetMyCharInfo().mZoneData?.Name ?? ""), "");
            return;
        }
        if (
            GExcelTableMgr.DungeonQuestTable.TryGetData(info.dungeon_quest_id) is not { } quest
            || MainUI_DungeonQuestController.ObjectiveOf(info) is not { } step
        )
            return;
        txt_title.Text = $"{Title}{GetLanguageText(quest.Name)}[-]";
        var count = $"{GetLanguageText(step.Descriptions)} ({info.dungeon_quest_objective_value}/{step.ObjectiveValue})";
        txt_desc.Text = Kind == eZoneUIType.Abyss ? $"{StringFormatKey("UI_Dungeon_Round", step.ObjectiveIndex)} {count}" : count;
        if (Kind == eZoneUIType.BossWave)
        {
            ConstDungeon.mCurBossWaveQuestStepNum = Math.Max(ConstDungeon.mCurBossWaveQuestStepNum, step.ObjectiveIndex);
            ShowBoxes(rewards);
        }
        if (Kind is eZoneUIType.Abyss or eZoneUIType.BossWave && step.ObjectiveIndex > mOldRound)
        {
            mOldRound = step.ObjectiveIndex;
            SetDungeonState(eDungeonState.READY);
        }
        if (ranks.Active)
            ShowRanks();
    }

    /// <summary>What the waves have brought, box by box.</summary>
    public static void ShowBoxes(SceneObject cells)
    {
        for (var i = 0; i < cells.Transform.ChildCount; i++)
        {
            var cell = cells.Transform.GetChild(i).Owner;
            var reward = ConstDungeon._bossWaveRewardItemAmountList.ElementAtOrDefault(i);
            cell.SetActive(reward != null);
            if (reward != null && GExcelTableMgr.ItemTable.TryGetData(reward.item_id) is { } item)
                GUtil.SetUISpriteAtlasSpr(cell, "spr_icon", item.IconAtlas, item.IconSprite);
            GUtil.SetUILabelText(cell, "txt_count", $"x {reward?.amount ?? 0}");
        }
    }

    void ShowRanks()
    {
        var list = ConstDungeon.GetRaidRankList();
        for (var i = 0; i < ranks.Transform.ChildCount; i++)
        {
            var row = ranks.Transform.GetChild(i).Owner;
            row.SetActive(i < list.Count);
            if (i >= list.Count || !NetObjectMgr.instance.GetAIEntityByObjectId(list[i].object_id).Is(out var member))
                continue;
            GUtil.SetUILabelText(row, "txt_rank", list[i].ranking.ToString());
            GUtil.SetUILabelText(row, "txt_name", member._objectName);
            GUtil.SetUILabelText(row, "txt_damage", GUtilCore.NumberToCommaText(list[i].make_damage));
        }
    }

    // ---- The clock

    public void SetDungeonState(eDungeonState state)
    {
        mDungeonState = state;
        switch (state)
        {
            case eDungeonState.END:
                End_StopWatch();
                break;
            case eDungeonState.START:
                Start_StopWatch();
                break;
            case eDungeonState.READY:
                Ready_StopWatch();
                break;
        }
        GLog.Log("SetDungeonState : " + state);
    }

    void Ready_StopWatch()
    {
        var zone = GetCurrentZoneID();
        var limit = Kind switch
        {
            eZoneUIType.BossWave => 0,
            eZoneUIType.Abyss => MainUI_DungeonQuestController.ObjectiveOf(Tracker.MainQuest)?.LimitTime ?? 0,
            _ => GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(zone, GetMyCharInfo()._zoneParameter)?.LimitTime ?? 0,
        };
        if (limit <= 0)
            return;
        (mExcelLimitTime, mLimitTime) = (limit, Now + limit);
        ShowStopWatch((int)limit);
    }

    void Start_StopWatch()
    {
        if (_ticks || !Owner.ActiveInHierarchy)
            return;
        _ticks = true;
        Repeat(InvokeStopWatch, 0, 1);
    }

    void End_StopWatch()
    {
        CancelAll();
        _ticks = false;
        ShowStopWatch(0);
    }

    public void Remain_StopWatch(int remain_second)
    {
        mLimitTime = Now + remain_second;
        SetDungeonState(eDungeonState.START);
    }

    void InvokeStopWatch()
    {
        var (remain, revival) = (mLimitTime - Now, (int)(mRevivalTime - Now));
        if (remain < 0)
        {
            SetDungeonState(eDungeonState.END);
            remain = 0;
        }
        ShowStopWatch((int)remain);
        if (revival > 0 && remain > 0)
        {
            _tellsRespawn = true;
            GameMsgCore.instance.Show_SystemMsgText(
                StringFormatKey("UI_BattleField_Respawn_Time", $"{Theirs}{revival}[-]"),
                new Vector3(0, 200, 0)
            );
        }
        else
            Hide_RevivalTime();
    }

    /// <summary>Others have words there too: only its own go.</summary>
    public void Hide_RevivalTime()
    {
        mRevivalTime = 0;
        if (_tellsRespawn)
            GameMsgCore.instance.Hide_SystemMsgText();
        _tellsRespawn = false;
    }

    void ShowStopWatch(int time)
    {
        var text = GUtilCore.GetTimeStringMMSS(time);
        switch (Kind)
        {
            case eZoneUIType.Abyss:
                txt_time.Text = $"{Mine}{text}[-]";
                break;
            case eZoneUIType.BattleField:
                txt_battle_time.Text = text;
                break;
            case eZoneUIType.Arena:
                txt_exit_time.Text = StringFormatKey("UI_Arena_Countdown", text);
                break;
            case eZoneUIType.Duel:
                txt_exit_time.Text = StringFormatKey("UI_Duel_Countdown", text);
                break;
            case eZoneUIType.GuildFort:
                txt_exit_time.Text = GetLanguageText("UI_MainScenes_Fort_Exit");
                break;
            case eZoneUIType.BossWave:
                txt_exit_time.Text = GetLanguageText("UI_GuildWar_Process_EndRemainTime") + " " + text;
                break;
            case eZoneUIType.GuildWar:
                if (MainUI_GuildWarScore.instance.Is(out var strip))
                    strip.SetGuildWarTime(time);
                break;
            default:
                txt_exit_time.Text = StringFormatKey("UI_Dungeon_Countdown", text);
                break;
        }
    }

    // ---- Two teams

    public void ShowBattleScore(int myTeamScore, int enemyScore)
    {
        (txt_friendly_score.Text, txt_enemy_score.Text) = (myTeamScore.ToString(), enemyScore.ToString());
        if (Kind == eZoneUIType.GuildWar)
            ConstGuild.SetGuildWarScore(myTeamScore, enemyScore);
    }

    public void RefreshBattleField(PACKET_ACK_BATTLE_PROGRESS_INFO pkt)
    {
        if (Kind is not (eZoneUIType.BattleField or eZoneUIType.GuildWar) || !BattleInfoMgr.MyPlayer.Is(out var me))
            return;
        if (Kind == eZoneUIType.GuildWar)
        {
            var mine = me._teamId == 1;
            ConstGuild.SetGuildWarScore(
                mine ? pkt.remain_building_count_a : pkt.remain_building_count_b,
                mine ? pkt.remain_building_count_b : pkt.remain_building_count_a
            );
            if (GuildWarKillInfoNotify.instance.Is(out var notice))
                notice.SetGuildWarKillInfoNotify(pkt, me);
            if (pkt.target_id == me._objectId)
                mRevivalTime = Now + RespawnTime;
            return;
        }
        var first = me._teamId == 1;
        ShowBattleScore(first ? pkt.a_team_score : pkt.b_team_score, first ? pkt.b_team_score : pkt.a_team_score);
        if (!pkt.attacker_idSpecified || !pkt.target_idSpecified)
            return;
        var objects = NetObjectMgr.instance;
        if (
            objects.GetAIEntityByObjectId(pkt.attacker_id).Is(out var killer)
            && objects.GetAIEntityByObjectId(pkt.target_id).Is(out var fallen)
        )
        {
            var ours = pkt.attacker_team_id == me._teamId;
            kills.Add(
                (ours ? Mine : Theirs) + GUtilCore.Literal(killer._objectName),
                (ours ? Theirs : Mine) + GUtilCore.Literal(fallen._objectName)
            );
        }
        if (pkt.target_id == me._objectId)
            mRevivalTime = Now + RespawnTime;
    }
}

/// <summary>Who has felled whom: the last three, the newest below.</summary>
public sealed class KillLines : Component
{
    const float LineHeight = 24;

    readonly List<KillInfoNotifyText> _shown = [];

    public void Add(string from, string to)
    {
        if (_shown.Count == 0)
            for (var i = 0; i < Transform.ChildCount; i++)
                _shown.Add(Transform.GetChild(i).Owner.Get<KillInfoNotifyText>());
        // The oldest begins anew as the newest.
        var line = _shown[0];
        _shown.RemoveAt(0);
        _shown.Add(line);
        line.Begin(from + "[-]", to + "[-]", 1);
        for (var i = 0; i < _shown.Count; i++)
            _shown[i].SetPosition(new(0, (_shown.Count - 1 - i) * LineHeight, 0));
    }
}

public enum eDungeonState
{
    NONE,
    READY,
    START,
    WARK,
    END,
}
