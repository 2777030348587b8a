/*
 * Draws the dungeon panel for the zone the hero is in and remembers only what it drew last.
 * Refresh redraws task, scores and clock, while OnUpdate polls the two values that can change in
 * between, the remaining time and auto play. Kind is worked out anew from the current zone at each
 * read and decides which parts are visible. RefreshBattleField takes a progress packet, redraws
 * the panel and passes a battlefield kill to KillLines, which recycles a fixed set of lines.
 */
namespace Vandor.Client;

/// <summary>Panel at the side of the main screen during a dungeon run: the task and its progress, the clock, ranks, scores and the exit
/// button. All data comes from <see cref="MyDungeon"/>.</summary>
public sealed class MainUI_DungeonQuestNotify : Component
{
    const string Title = BBC_COLOR_YELLOW,
        Mine = "[01c8ff]",
        Theirs = "[d80504]";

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

    /// <summary>
    /// What was drawn last, so that OnUpdate touches the labels only on a change. The -1 here and
    /// the null below stand for "nothing drawn yet" and make the first comparison differ.
    /// </summary>
    int _shownTime = -1;
    bool? _shownSelected;

    static eZoneUIType Kind => ConstDungeon.GetZoneUIType(GetCurrentZoneID());

    protected override void OnEnabled() => Refresh();

    protected override void OnUpdate()
    {
        if (MyDungeon.RemainTime != _shownTime)
            ShowStopWatch(MyDungeon.RemainTime);
        if (BattleInfoMgr.instance.IsAutoPlay() != _shownSelected)
            ShowSelected(BattleInfoMgr.instance.IsAutoPlay());
    }

    public void Refresh()
    {
        btn_exit.SetActive(Kind is not (eZoneUIType.Arena or eZoneUIType.Duel or eZoneUIType.BattleField));
        (txt_friendly_score.Text, txt_enemy_score.Text) = (MyDungeon.Score.Mine.ToString(), MyDungeon.Score.Theirs.ToString());
        // The task comes before the clock, because ShowStopWatch looks at DungeonUI to decide
        // where the abyss shows its time.
        ShowQuestUI();
        ShowStopWatch(MyDungeon.RemainTime);
    }

    void ShowSelected(bool bSelect)
    {
        _shownSelected = bSelect;
        GUtil.SetUISpriteAtlasSpr(spr_icon, "MainUI_Atlas2", bSelect ? "12_icon_monster" : "12_icon_npc");
    }

    // ---- The task

    void ShowQuestUI()
    {
        // The range relies on the order of the enum: a kind inserted between Dungeon and Raid
        // would show the task as well. "and" binds tighter than "or", so BossWave is added to the
        // range.
        DungeonUI.SetActive(Kind is >= eZoneUIType.Dungeon and <= eZoneUIType.Raid or eZoneUIType.BossWave);
        BattleField.SetActive(Kind == eZoneUIType.BattleField);
        if (!DungeonUI.Active)
            return;
        ranks.SetActive(Kind is eZoneUIType.Raid or eZoneUIType.BossWave);
        rewards.SetActive(Kind == eZoneUIType.BossWave);
        txt_time.Owner.SetActive(Kind == eZoneUIType.Abyss);
        // Without a main quest the zone's name stands in as the title, or an empty key if there is
        // no zone data. Returning here also skips the reward boxes and the ranks.
        if (MyDungeon.MainQuest is not { } info)
        {
            (txt_title.Text, txt_desc.Text) = (GetLanguageText(GetMyCharInfo().mZoneData?.Name ?? ""), "");
            return;
        }
        if (
            GExcelTableMgr.DungeonQuestTable.TryGetData(info.dungeon_quest_id) is not { } quest
            || MyDungeon.ObjectiveOf(info) is not { } step
        )
            return;
        txt_title.Text = $"{Title}{GetLanguageText(quest.Name)}[-]";
        var count = $"{GetLanguageText(step.Descriptions)} ({info.dungeon_quest_objective_value}/{step.ObjectiveValue})";
        // With objective 2 at 3 of 10, the abyss puts the round text for 2 before the description
        // and "(3/10)"; other kinds show the description and count alone.
        txt_desc.Text = Kind == eZoneUIType.Abyss ? $"{StringFormatKey("UI_Dungeon_Round", step.ObjectiveIndex)} {count}" : count;
        if (Kind == eZoneUIType.BossWave)
            ShowBoxes(rewards);
        if (ranks.Active)
            ShowRanks();
    }

    /// <summary>Shows the rewards that the boss waves have given so far.</summary>
    public static void ShowBoxes(SceneObject cells)
    {
        // Cells and rewards are matched by position. ElementAtOrDefault gives null past the end of
        // the list, so with 2 rewards and 5 cells the last 3 are hidden. The method is static
        // because the result popup draws its own cells with it.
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
        // The scene fixes the number of rows: rows beyond the list are hidden, and entries beyond
        // the rows are not shown.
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

    void ShowStopWatch(int time)
    {
        // Stored at once, so that OnUpdate stays quiet until RemainTime changes again.
        _shownTime = time;
        // Hidden until the run has a time: "00:00" would look as if it were lost.
        var isTimed = time > 0 || MyDungeon.mDungeonState == eDungeonState.END || Kind == eZoneUIType.GuildFort;
        // The abyss shows its clock beside the task, which is hidden while the panel is folded or shows the party.
        var isBesideTask = Kind == eZoneUIType.Abyss && DungeonUI.ActiveInHierarchy;
        // At time 0 this label appears only after the run has ended or in a guild fort. The
        // battlefield has a label of its own, and a guild war shows none here.
        txt_exit_time.Owner.SetActive(isTimed && !isBesideTask && Kind is not (eZoneUIType.BattleField or eZoneUIType.GuildWar));
        var text = GUtilCore.GetTimeStringMMSS(time);
        // Text is written even to a label that is hidden. The abyss fills both of its labels, so
        // whichever is visible has the right time, and a guild war falls to the default case while
        // its label is off.
        switch (Kind)
        {
            case eZoneUIType.Abyss:
                txt_time.Text = $"{Mine}{text}[-]";
                txt_exit_time.Text = StringFormatKey("UI_Dungeon_Countdown", text);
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
            default:
                txt_exit_time.Text = StringFormatKey("UI_Dungeon_Countdown", text);
                break;
        }
    }

    // ---- Battles between two teams

    public void RefreshBattleField(PACKET_ACK_BATTLE_PROGRESS_INFO pkt)
    {
        // Runs before the checks below, so the scores are redrawn even when the packet names no
        // kill.
        Refresh();
        if (!GetCurrentPlayer().Is(out var me))
            return;
        if (Kind == eZoneUIType.GuildWar && GuildWarKillInfoNotify.instance.Is(out var notice))
            notice.SetGuildWarKillInfoNotify(pkt, me);
        // Both ids are optional in the packet; unless both are set there is no kill to list.
        if (Kind != eZoneUIType.BattleField || !pkt.attacker_idSpecified || !pkt.target_idSpecified)
            return;
        var objects = NetObjectMgr.instance;
        if (
            !objects.GetAIEntityByObjectId(pkt.attacker_id).Is(out var killer)
            || !objects.GetAIEntityByObjectId(pkt.target_id).Is(out var fallen)
        )
            return;
        // Colours are relative to the hero's team: if it made the kill, the killer gets Mine and
        // the fallen gets Theirs, otherwise the reverse. The colour tags opened here are closed by
        // KillLines.Add.
        var ours = pkt.attacker_team_id == me._teamId;
        kills.Add(
            (ours ? Mine : Theirs) + GUtilCore.Literal(killer._objectName),
            (ours ? Theirs : Mine) + GUtilCore.Literal(fallen._objectName),
            pkt.attacker_team_id
        );
    }
}

/// <summary>Component that lists the last three kills on a battlefield, the newest at the bottom.</summary>
public sealed class KillLines : Component
{
    const float LineHeight = 24;

    /// <summary>
    /// Ordered from oldest to newest. The first Add fills it from the child objects, so there must
    /// be at least one child with a KillInfoNotifyText; after that its length stays the same.
    /// </summary>
    readonly List<KillInfoNotifyText> _shown = [];

    /// <summary>Adds a kill. A tower belongs to no team and has a picture of its own.</summary>
    public void Add(string from, string to, int team)
    {
        if (_shown.Count == 0)
            for (var i = 0; i < Transform.ChildCount; i++)
                _shown.Add(Transform.GetChild(i).Owner.Get<KillInfoNotifyText>());
        // Reuse the oldest line for the newest kill.
        var line = _shown[0];
        _shown.RemoveAt(0);
        _shown.Add(line);
        line.Begin(from + "[-]", to + "[-]", team);
        // Each line moves, since each one's age has changed. With three lines the heights are 48,
        // 24 and 0, which puts the newest at the bottom.
        for (var i = 0; i < _shown.Count; i++)
            _shown[i].SetPosition(new(0, (_shown.Count - 1 - i) * LineHeight, 0));
    }
}
