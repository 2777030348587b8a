namespace Vandor.Client;

/// <summary>How a guild war stands: the buildings of both sides, and what the members of each have done.</summary>
public sealed class PopupGuildWarBuildingInfo : ZonePopup<PopupGuildWarBuildingInfo>
{
    const float AsksAgain = 3;

    public TabRow tabs;
    public SceneObject buildings;
    public UIScrollViewRecycle ranks;
    public Label txt_left_name,
        txt_right_name,
        txt_left_info,
        txt_right_info;

    int _tab;
    float _askedAt;

    protected override void OnCreated() =>
        tabs.Chose = tab =>
        {
            _tab = tab;
            Refresh();
        };

    public static void Open(int tab)
    {
        if (!Self.Is(out var popup))
            return;
        popup.Show();
        popup.tabs.Choose(tab);
        popup._askedAt = 0;
    }

    public static void RefreshOpen()
    {
        if (IsOpen)
            Self.Refresh();
    }

    protected override void OnUpdate()
    {
        if (Clock.Time < _askedAt + AsksAgain)
            return;
        _askedAt = Clock.Time;
        GamePacket.instance.SendReq_GuildWarfareCondition();
        Refresh();
    }

    void Refresh()
    {
        var info = ConstGuild._guildWarConditionInfo;
        var (mine, theirs) = (info?.my_guild_warfare_condition_info, info?.target_guild_warfare_condition_info);
        (txt_left_name.Text, txt_right_name.Text) = (NameOf(mine), NameOf(theirs));
        (txt_left_info.Text, txt_right_info.Text) = (Line(mine, true), Line(theirs, false));
        buildings.SetActive(_tab == 0);
        ranks.Owner.SetActive(_tab > 0);
        if (_tab > 0)
            ranks.Show(ConstDungeon.GetGuildRankList(_tab == 1), static (row, member) => ShowMember(row, member));
        else
            GUtil.FillRows(
                buildings,
                GExcelTableMgr.GuildBuildingMainTable.arrayData,
                (row, building) =>
                {
                    GUtil.SetUISpriteAtlasSpr(row, "spr_icon", "GuildWarIcon_Atlas", building.IconSprite);
                    GUtil.SetUILabelText(row, "txt_name", ConstUtil.GetLanguageText(building.Name));
                    ShowHealth(row.Transform.Find("left").Owner, mine, building.GuildBuildingID);
                    ShowHealth(row.Transform.Find("right").Owner, theirs, building.GuildBuildingID);
                }
            );
    }

    static string NameOf(GUILD_WARFARE_CONDITION_INFO side) =>
        side?.guild_basic_info is { } basics ? $"{GUtilCore.Literal(basics.guild_name)} Lv.{basics.guild_level}" : "-";

    static int Cap => (int)ConstDataMgr.GetDesignerConfigValue("GuildWar_Max_Basic_GuildMember_Number", 20f);

    static string Line(GUILD_WARFARE_CONDITION_INFO side, bool mine) =>
        ConstUtil.StringFormatKey(
            "UI_GuildWar_Status_Line",
            GUtilCore.NumberToCommaText(side?.score ?? 0),
            Math.Min(side?.join_guild_member_count ?? 0, Cap),
            ConstDungeon.GetKillTotalCount(mine),
            Cap
        );

    static void ShowHealth(SceneObject part, GUILD_WARFARE_CONDITION_INFO side, int type)
    {
        var building = side?.guild_building_info_list.Find(info => (int)info.guild_building_type == type);
        part.SetActive(building != null);
        if (building == null)
            return;
        var most = ConstGuild.GetGuildBuildingHpMax(type, building.guild_building_level);
        var now = building.stat_info_list.Find(stat => stat.stat_type == STAT_TYPE.HP)?.value ?? 0;
        part.Transform.Find("gauge").Owner.Get<Slider>().Value = most <= 0 ? 0 : now / most;
        var worth = GExcelTableMgr.GuildBuildingLevelTable.TryGetData(type, building.guild_building_level);
        GUtil.SetUILabelText(part, "txt_gold", GUtilCore.NumberToCommaText(worth?.GuildWarGuildGoldBasicReward ?? 0));
        GUtil.SetUILabelText(part, "txt_aether", GUtilCore.NumberToCommaText(worth?.GuildWarDarkAetherBasicReward ?? 0));
        GUtil.SetUILabelText(
            part,
            "txt_points",
            $"{ConstUtil.GetLanguageText("UI_GuildWar_StatusInfo_DestroyScore")} {worth?.GuildWarDestroyPoint ?? 0}pt"
        );
        GUtil.SetUILabelText(
            part,
            "txt",
            now <= 0 ? ConstUtil.GetLanguageText("UI_GuildWar_Fallen") : $"Lv.{building.guild_building_level}  {now / Math.Max(1, most):P0}"
        );
    }

    public static void ShowMember(SceneObject row, TEAM_MEMBER_INFO member)
    {
        var progress = member.progress_info ?? new();
        row.Get<Sprite>().SpriteName = member.char_id == ConstUtil.GetMyCharInfo()._charId ? "row_on" : "row";
        GUtil.SetUILabelText(row, "txt_rank", progress.ranking.ToString());
        GUtil.SetUISpriteAtlasSpr(row, "spr_class", "MainUI_Atlas2", $"00_spr_class_{member.class_id}");
        GUtil.SetUILabelText(row, "txt_name", $"{GUtilCore.Literal(member.name)}  Lv.{member.level}");
        GUtil.SetUILabelText(row, "txt_score", ConstUtil.StringFormatKey("UI_GuildWar_StatusInfo_BuildingPoints", progress.score));
        GUtil.SetUILabelText(row, "txt_kills", $"{progress.kill_player}/{progress.death}");
    }
}
