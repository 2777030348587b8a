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
        txt_kill;
    public Sprite spr_kill;

    readonly Queue<(string Text, string Icon)> _kills = [];
    float _shownAt;

    public static MainUI_GuildWarScore instance { get; private set; }

    protected override void OnCreated() => instance = this;

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    protected override void OnUpdate()
    {
        strip.SetActive(ConstUtil.IsGuildWarZone());
        if (!strip.Active)
            _kills.Clear();
        if (notice.Active && Clock.Time < _shownAt + Lasts)
        {
            notice.Get<Widget>().Alpha = Math.Clamp(Math.Min(Clock.Time - _shownAt, _shownAt + Lasts - Clock.Time) / Fades, 0, 1);
            return;
        }
        notice.SetActive(_kills.TryDequeue(out var next));
        if (!notice.Active)
            return;
        (_shownAt, txt_kill.Text) = (Clock.Time, next.Text);
        GUtil.SetUISpriteAtlasSpr(
            spr_kill,
            next.Icon.StartsWith("building", StringComparison.Ordinal) ? "GuildWarIcon_Atlas" : "MainUI_Atlas2",
            next.Icon
        );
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
        var first = me._teamId == 1;
        ConstGuild.SetGuildWarScore(
            first ? pkt.remain_building_count_a : pkt.remain_building_count_b,
            first ? pkt.remain_building_count_b : pkt.remain_building_count_a
        );
        var objects = NetObjectMgr.instance;
        if (
            !objects.GetAIEntityByObjectId(pkt.attacker_id).Is(out var killer)
            || !objects.GetAIEntityByObjectId(pkt.target_id).Is(out var fallen)
        )
            return;
        var ours = pkt.attacker_team_id == me._teamId;
        var building = ConstGuild.GetBuildingType(!ours, pkt.target_id);
        var what =
            building > 0 ? ConstUtil.GetLanguageText("UI_GuildWar_StatusNotice_BuildingDestroy" + (ours ? "" : "_Owner"))
            : !ours ? ConstUtil.GetLanguageText("UI_GuildWar_StatusNotice_OwnerGuildMember_Death")
            : pkt.repeated_kill > 1 ? ConstUtil.StringFormatKey("UI_GuildWar_StatusNotice_Chain_Kill", pkt.repeated_kill)
            : ConstUtil.GetLanguageText("UI_GuildWar_StatusNotice_EnemyGuildMember_Kill");
        _kills.Enqueue(
            (
                $"{(ours ? Ours : Theirs)}{GUtilCore.Literal(killer._objectName)}[-]  »  {(ours ? Theirs : Ours)}{GUtilCore.Literal(fallen._objectName)}[-]\n{what}",
                building > 0 ? $"building_{building}" : "icon_skull"
            )
        );
    }

    [Callable]
    public void OnClick_Buildings() => PopupGuildWarBuildingInfo.Open(0);

    [Callable]
    public void OnClick_Ranks() => PopupGuildWarBuildingInfo.Open(1);
}
