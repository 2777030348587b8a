/*
 * Queues announcements of guild war kills and plays them one after another.
 * SetGuildWarKillInfoNotify turns a battle packet into a Kill with finished texts and icon names,
 * and OnUpdate hands the next one to Begin when the current one has run its time. Outside the war
 * zone the queue is emptied every frame. The static instance is set on creation and released on
 * destruction.
 */
namespace Vandor.Client;

/// <summary>Component that announces the kills of a guild war, one after the other.</summary>
public sealed class GuildWarKillInfoNotify : Component
{
    /// <summary>
    /// Total seconds an announcement stays up; both fades, of Fades seconds each, lie within it.
    /// </summary>
    const float _fadeOutTime = 2,
        Fades = 0.3f;
    const string Ours = "[ffffff]",
        Theirs = "[d80504]";

    public SceneObject notice;
    public Label txt_msg,
        txt_left_name,
        txt_right_name;
    public Sprite spr_left_class_icon,
        spr_right_class_icon;

    /// <summary>
    /// IsBuilding is kept beside the icon name because buildings take their icon from another
    /// atlas.
    /// </summary>
    readonly record struct Kill(string Message, string Killer, string KillerIcon, string Fallen, string FallenIcon, bool IsBuilding);

    readonly Queue<Kill> mKillInfoList = [];
    double _shownAt;

    public static GuildWarKillInfoNotify instance { get; private set; }

    protected override void OnCreated() => instance = this;

    protected override void OnDestroyed()
    {
        // Released only by its holder, so destroying an old component doesn't remove a newer one.
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    protected override void OnUpdate()
    {
        if (!ConstUtil.IsGuildWarZone())
            Clear();
        if (notice.Active && Clock.Time < _shownAt + _fadeOutTime)
        {
            // Opacity rises for the first 0.3 s and falls for the last 0.3 s: 1.9 s after the
            // start 0.1 s is left, which gives about 0.33.
            notice.Get<Widget>().Alpha = Maths.Clamp01(
                (float)Math.Min(Clock.Time - _shownAt, _shownAt + _fadeOutTime - Clock.Time) / Fades
            );
            return;
        }
        // Reached when nothing is shown or the time is up; with an empty queue this hides the
        // notice.
        notice.SetActive(mKillInfoList.TryDequeue(out var next));
        if (notice.Active)
            Begin(next);
    }

    void Begin(Kill kill)
    {
        _shownAt = Clock.Time;
        // Starts invisible, since OnUpdate computes the opacity only from the next frame on;
        // otherwise the value left by the last announcement would show for a frame.
        notice.Get<Widget>().Alpha = 0;
        (txt_msg.Text, txt_left_name.Text, txt_right_name.Text) = (kill.Message, kill.Killer, kill.Fallen);
        GUtil.SetUISpriteAtlasSpr(spr_left_class_icon, "GuildUI_Atlas", kill.KillerIcon);
        GUtil.SetUISpriteAtlasSpr(spr_right_class_icon, kill.IsBuilding ? "GuildWarIcon_Atlas" : "GuildUI_Atlas", kill.FallenIcon);
    }

    /// <summary>Clears the queue; the announcement on screen still fades out.</summary>
    public void Clear() => mKillInfoList.Clear();

    /// <summary>
    /// Drops the packet without a notice if either entity is unknown, because names, icons and
    /// teams are read from both.
    /// </summary>
    public void SetGuildWarKillInfoNotify(PACKET_ACK_BATTLE_PROGRESS_INFO pkt, BasePlayer me)
    {
        var objects = NetObjectMgr.instance;
        if (
            !objects.GetAIEntityByObjectId(pkt.attacker_id).Is(out var killer)
            || !objects.GetAIEntityByObjectId(pkt.target_id).Is(out var fallen)
        )
            return;
        // Each side is read from its own entity, so neither is inferred from the other.
        var (ours, lost) = (killer._teamId == me._teamId, fallen._teamId == me._teamId);
        var building = ConstGuild.GetBuildingType(lost, pkt.target_id);
        // Buildings are tested first, then losses of my team; the repeat count matters only for
        // kills of enemy members, where 1 gives the plain text and 2 or more the chain text.
        var what =
            building > 0 ? GetLanguageText("UI_GuildWar_StatusNotice_BuildingDestroy" + (lost ? "_Owner" : ""))
            : lost ? GetLanguageText("UI_GuildWar_StatusNotice_OwnerGuildMember_Death")
            : pkt.repeated_kill > 1 ? StringFormatKey("UI_GuildWar_StatusNotice_Chain_Kill", pkt.repeated_kill)
            : GetLanguageText("UI_GuildWar_StatusNotice_EnemyGuildMember_Kill");
        // A building without a table row passes a null icon name but is still announced.
        mKillInfoList.Enqueue(
            new(
                what,
                NameOf(killer, ours),
                IconOf(killer),
                NameOf(fallen, lost),
                building > 0 ? GExcelTableMgr.GuildBuildingMainTable.TryGetData(building)?.IconSprite : IconOf(fallen),
                building > 0
            )
        );
    }

    static string NameOf(BaseAIEntity who, bool ours)
    {
        // The enemy's guild comes from the last condition answer, so its line stays empty until
        // that answer has arrived.
        var guild = ours
            ? ConstGuild.GetMyGuildInfo()?.guild_basic_info
            : ConstGuild._guildWarConditionInfo?.target_guild_warfare_condition_info?.guild_basic_info;
        return $"{(ours ? Ours : Theirs)}{GUtilCore.Literal(who._objectName)}[-]\n{GUtilCore.Literal(guild?.guild_name ?? "")}";
    }

    /// <summary>
    /// The class id takes precedence, and the entity id is considered only if the class is none of
    /// the four listed.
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
}
