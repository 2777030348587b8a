/*
 * Shows the building counts of both sides and the remaining time, and plays notices about kills
 * one at a time. Take receives a battle packet, stores the new counts in ConstGuild and queues a
 * finished Kill; OnUpdate takes entries from that queue and fades each in and out. The labels for
 * the counts are written by Refresh, not by Take. The static instance gives other code access to
 * the living component.
 */
namespace Vandor.Client;

/// <summary>In a guild war: what stands on both sides, the time, and who has just fallen.</summary>
public sealed class MainUI_GuildWarScore : Component
{
    const float Lasts = 2,
        Fades = 0.3f;
    const string Ours = "[ffffff]",
        Theirs = "[d80504]";

    public SceneObject strip,
        notice;
    public Label txt_left_score,
        txt_right_score,
        txt_finished_time,
        txt_kill,
        txt_killer,
        txt_fallen;
    public Sprite spr_killer,
        spr_fallen;

    /// <summary>
    /// Holds finished display text with colour tags, so a notice no longer depends on its entities
    /// once it is queued.
    /// </summary>
    readonly record struct Kill(string Message, string Killer, string KillerIcon, string Fallen, string FallenIcon, bool IsBuilding);

    readonly Queue<Kill> _kills = [];
    float _shownAt;

    public static MainUI_GuildWarScore instance { get; private set; }

    protected override void OnCreated() => instance = this;

    protected override void OnDestroyed()
    {
        // A newer component may already have registered itself, and its reference must survive the
        // end of the older one.
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    protected override void OnUpdate()
    {
        strip.SetActive(ConstUtil.IsGuildWarZone());
        // Runs before the dequeue below, so no waiting notice starts outside the war zone; one
        // already on screen plays to its end.
        if (!strip.Active)
            _kills.Clear();
        if (notice.Active && Clock.Time < _shownAt + Lasts)
        {
            // The smaller of time shown and time left drives the fade at both ends: after 0.15 s
            // it is 0.15 / 0.3 = 0.5, after 1 s it is clamped to 1, and after 1.85 s it is 0.5
            // again.
            notice.Get<Widget>().Alpha = Math.Clamp(Math.Min(Clock.Time - _shownAt, _shownAt + Lasts - Clock.Time) / Fades, 0, 1);
            return;
        }
        // The result of the dequeue is the visibility, so an empty queue hides the notice.
        notice.SetActive(_kills.TryDequeue(out var next));
        if (!notice.Active)
            return;
        _shownAt = Clock.Time;
        (txt_kill.Text, txt_killer.Text, txt_fallen.Text) = (next.Message, next.Killer, next.Fallen);
        GUtil.SetUISpriteAtlasSpr(spr_killer, "GuildUI_Atlas", next.KillerIcon);
        GUtil.SetUISpriteAtlasSpr(spr_fallen, next.IsBuilding ? "GuildWarIcon_Atlas" : "GuildUI_Atlas", next.FallenIcon);
    }

    public void Refresh() =>
        (txt_left_score.Text, txt_right_score.Text) = (
            ConstGuild.iGuildWarScore_Building_My.ToString(),
            ConstGuild.iGuildWarScore_Building_Enemy.ToString()
        );

    public void SetGuildWarTime(string time) => txt_finished_time.Text = time;

    /// <summary>Each blow that felled somebody or something.</summary>
    public void Take(PACKET_ACK_BATTLE_PROGRESS_INFO pkt, BasePlayer me)
    {
        // The packet counts by sides a and b, and team 1 is a. With counts a = 3 and b = 5, a
        // player of team 2 gets 5 as his own and 3 as the enemy's.
        var first = me._teamId == 1;
        ConstGuild.SetGuildWarScore(
            first ? pkt.remain_building_count_a : pkt.remain_building_count_b,
            first ? pkt.remain_building_count_b : pkt.remain_building_count_a
        );
        var objects = NetObjectMgr.instance;
        // The counts above are already stored, so an entity that can't be found costs the notice
        // but not the score.
        if (
            !objects.GetAIEntityByObjectId(pkt.attacker_id).Is(out var killer)
            || !objects.GetAIEntityByObjectId(pkt.target_id).Is(out var fallen)
        )
            return;
        // The fallen side is taken to be the opposite of the attacker's, which is why !ours stands
        // for it below.
        var ours = pkt.attacker_team_id == me._teamId;
        var building = ConstGuild.GetBuildingType(!ours, pkt.target_id);
        // The first match wins: a building, then a loss of ours, then a chain from the second kill
        // on, then a single kill.
        var what =
            building > 0 ? ConstUtil.GetLanguageText("UI_GuildWar_StatusNotice_BuildingDestroy" + (ours ? "" : "_Owner"))
            : !ours ? ConstUtil.GetLanguageText("UI_GuildWar_StatusNotice_OwnerGuildMember_Death")
            : pkt.repeated_kill > 1 ? ConstUtil.StringFormatKey("UI_GuildWar_StatusNotice_Chain_Kill", pkt.repeated_kill)
            : ConstUtil.GetLanguageText("UI_GuildWar_StatusNotice_EnemyGuildMember_Kill");
        _kills.Enqueue(
            new(
                what,
                NameOf(killer, ours),
                IconOf(killer),
                NameOf(fallen, !ours),
                building > 0 ? GExcelTableMgr.GuildBuildingMainTable.TryGetData(building)?.IconSprite : IconOf(fallen),
                building > 0
            )
        );
    }

    /// <summary>
    /// The colour tag closes after the name, so the guild name on the second line keeps the label's
    /// colour; it's empty if the guild data is missing.
    /// </summary>
    static string NameOf(BaseAIEntity who, bool ours)
    {
        var guild = ours
            ? ConstGuild.GetMyGuildInfo()?.guild_basic_info
            : ConstGuild._guildWarConditionInfo?.target_guild_warfare_condition_info?.guild_basic_info;
        return $"{(ours ? Ours : Theirs)}{GUtilCore.Literal(who._objectName)}[-]\n{GUtilCore.Literal(guild?.guild_name ?? "")}";
    }

    /// <summary>
    /// Classes 1 to 4 decide before the entity id is looked at; anything unknown gets an empty icon
    /// name.
    /// </summary>
    static string IconOf(BaseAIEntity who) =>
        (who._netObjectInfo._classId, who._netObjectInfo._entityId) switch
        {
            (1, _) => "09_icon_class_slayer",
            (2, _) => "09_icon_class_wizard",
            (3, _) => "09_icon_class_berserk",
            (4, _) => "09_icon_class_ranger",
            (_, 255904) => "09_icon_class_dragon_red",
            (_, 255905) => "09_icon_class_dragon_blue",
            _ => "",
        };

    [Callable]
    public void OnClick_Buildings() => PopupGuildWarBuildingInfo.Open(0);

    [Callable]
    public void OnClick_Ranks() => PopupGuildWarBuildingInfo.Open(1);
}
