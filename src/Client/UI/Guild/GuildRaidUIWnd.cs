/*
 * Lists the guild raids, shows the details of the chosen one and lets the player enter it.
 * WndRefresh reads the raids from the tables, makes sure that _zone is one of them, fills the rows
 * and calls ShowRaid; a click on a row comes back through Select and takes the same path. ShowRaid
 * works out _whyNot before it calls UpdateRaidTime, which shows that reason or, for an open raid,
 * the time left. OnUpdate repeats only this last step, about once a second.
 */
namespace Vandor.Client;

/// <summary>Window of the guild's raids. A member opens a raid; the others can join while it is open.</summary>
public sealed class GuildRaidUIWnd : BaseUIWndSingletonDestroyOnLoad<GuildRaidUIWnd>
{
    const string Low = BBC_COLOR_LIGHTRED;

    public UIScrollViewRecycle list;
    public Picture uitexture_thumb_nail;
    public SceneObject Reward;
    public Label txt_name,
        txt_desc,
        txt_exp,
        txt_gold,
        txt_battle_power,
        txt_enter_count,
        txt_raid_time;
    public Button btn_quick_start;

    /// <summary>
    /// The chosen raid. It may hold an id that isn't in the list until WndRefresh has checked it.
    /// </summary>
    int _zone;
    /// <summary>
    /// The picture shown now, and the text key of what keeps the player out, or null.
    /// </summary>
    string _picture,
        _whyNot;
    float _clock;

    protected override void OnEnabled()
    {
        // Start with the raid that is open now.
        _zone = ConstGuild.GetOpenGuildRaidID();
        WndRefresh();
    }

    protected override void OnUpdate()
    {
        _clock += Clock.Delta;
        if (_clock < 1)
            return;
        // The fraction above one second is dropped. This doesn't add up to an error, because the
        // time left is computed anew from the raid's end.
        _clock = 0;
        UpdateRaidTime();
    }

    public override void WndRefresh()
    {
        var raids = GExcelTableMgr
            .ZoneInstanceTable.arrayData.Where(row =>
                row.InstanceType == (int)eInstanceType.Raid_Guild && GExcelTableMgr.ZoneTable.IsValidData(row.ZoneID)
            )
            .OrderBy(row => row.Order)
            .ToList();
        if (raids.Count == 0)
            return;
        // Falls back to the first raid by Order, for example if no raid is open when the window
        // appears.
        if (!raids.Exists(row => row.ZoneID == _zone))
            _zone = raids[0].ZoneID;
        list.Show(raids, (row, raid) => row.Get<GuildRaidScrollItem>().SetRaid(this, raid.ZoneID, raid.ZoneID == _zone));
        ShowRaid(raids.Find(row => row.ZoneID == _zone));
    }

    public void Select(int zone)
    {
        _zone = zone;
        WndRefresh();
    }

    void ShowRaid(TData_ZoneInstance raid)
    {
        // The row exists, because WndRefresh lists only raids with a valid zone.
        var zone = GExcelTableMgr.ZoneTable.TryGetData(_zone);
        (txt_name.Text, txt_desc.Text) = (GetLanguageText(zone.Name), GetLanguageText(zone.Descriptions));
        // ShowRaid runs on every refresh, so the texture is loaded only if the picture differs
        // from the last one.
        if (_picture != raid.ThumbnailSprite)
        {
            _picture = raid.ThumbnailSprite;
            uitexture_thumb_nail.Texture = Resources.Load<Texture>("ingameui", _picture);
        }
        if (GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(_zone, 1) is { } row)
        {
            (txt_exp.Text, txt_gold.Text) = (GUtilCore.NumberToCommaText(row.RewardExp), GUtilCore.NumberToCommaText(row.RewardGold));
            txt_battle_power.Text = DungeonBoard.PowerLine(row.RecommendBattlePower);
            var (item, amount) = ConstDungeon.NextReward(row);
            QuestReward.Fill(Reward, ConstItem.GetShownReward(item, amount), fromLeft: true);
        }
        // A raid without info counts as 0 entries. With 2 of 3 used the text is white, with 3 of 3
        // it has the color of Low.
        var (count, most) = (ConstGuild.GetOpenGuildRaidInfo(_zone)?.enterance_count ?? 0, ConstDungeon.GetDungeonFreeMaxEnterCount(_zone));
        txt_enter_count.Text = (count < most ? "[ffffff]" : Low) + StringFormatKey("UI_Dungeon_EnterCount", count, most);
        // While a raid is open, only the choice of raid matters: it can be joined without entries
        // left or a permission. Those two count for opening a raid, entries first.
        _whyNot = WhyNot(count < most);
        GUtil.SetGoldButton(btn_quick_start, _whyNot == null);
        // The namespace is needed, because in this class the plain name WhyNot means the method
        // below.
        Client.WhyNot.Set(btn_quick_start, _whyNot == null, _whyNot);
        UpdateRaidTime();
    }

    /// <summary>Text key of the reason why my hero can't enter; null if he can.</summary>
    string WhyNot(bool hasEntries) =>
        ConstGuild.IsOpenGuildRaidNow()
            ? ConstGuild.GetOpenGuildRaidID() == _zone
                ? null
                : "UI_Guild_Raid_Other"
            : !hasEntries
                ? "UI_Guild_Raid_NoMore"
                : ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_REQUEST_GUILD_RAID)
                    ? null
                    : "UI_Guild_Raid_NoRight";

    void UpdateRaidTime()
    {
        // The info is used only if the chosen raid is the open one; for the others the reason is
        // shown instead of a time.
        var open = ConstGuild.GetOpenGuildRaidID() == _zone ? ConstGuild.GetOpenGuildRaidInfo(_zone) : null;
        // If a raid was opened 100 seconds ago with a limit of 600, 500 seconds are left. After
        // the end, Max keeps the display at 0.
        var limit = GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(_zone, 1)?.LimitTime ?? 0;
        txt_raid_time.Text =
            open == null
                ? GetLanguageText(_whyNot)
                : StringFormatKey(
                    "UI_Guild_GuildRaid_LeftTime",
                    GUtilCore.GetTimeStringMMSS((int)Math.Max(0, GTimeMgr.SecondsUntil(open.open_time + (long)limit)))
                );
    }

    [Callable]
    public void OnClickEnter() => ConstGuild.EnterZone(_zone);
}

/// <summary>
/// List row for a raid. A click doesn't change the row itself but calls Select on the window, which
/// redraws the rows with the new choice; SetRaid has to run first, as it supplies the window and
/// the zone.
/// </summary>
public sealed class GuildRaidScrollItem : Component
{
    public Sprite spr_icon;
    public Label txt_name,
        txt_sub_name;

    GuildRaidUIWnd _window;
    int _zone;

    public void SetRaid(GuildRaidUIWnd window, int zoneId, bool chosen)
    {
        (_window, _zone) = (window, zoneId);
        var zone = GExcelTableMgr.ZoneTable.TryGetData(zoneId);
        Get<Sprite>().SpriteName = chosen ? "row_on" : "row";
        GUtil.SetUISpriteAtlasSpr(spr_icon, zone.IconAtlas, zone.IconSprite);
        txt_name.Text = GetLanguageText(zone.Name);
        // The open raid shows that it is running in place of its recommended level.
        txt_sub_name.Text = ConstGuild.GetOpenGuildRaidID() == zoneId ? GetLanguageText("UI_Guild_Raid_Now") : $"Lv.{zone.RecommendLevel}";
    }

    [Callable]
    public void OnClick() => _window.Select(_zone);
}
