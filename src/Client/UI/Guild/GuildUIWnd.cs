namespace Vandor.Client;

/// <summary>Window of the guild: shows my hero's guild, or the guild finder if he has none.</summary>
public sealed class GuildUIWnd : BaseUIWndSingletonDestroyOnLoad<GuildUIWnd>
{
    public GuildFindController _guildFindController;
    public GuildController _guildController;

    DateTime mMissionRequestTime = DateTime.MinValue;

    /// <summary>The window if it was created before, else null; <see cref="instance"/> would create it.</summary>
    public static GuildUIWnd Existing => IsCreated() ? instance : null;

    protected override void AwakeSelf() => Redraw.With(this, eRecord.Guild, FollowGuild);

    protected override void OnEnabled()
    {
        if (ShowController())
            _guildController.Refresh();
        TrackingMgr.instance.ShowNoticePopup("notice_guild");
        if (!Globals.isLockPacket || mMissionRequestTime.AddSeconds(ConstDataMgr.mLoadMissionRequestDelayTime) >= Clock.UtcNow)
            return;
        mMissionRequestTime = Clock.UtcNow;
        GamePacket.instance.SendReq_RefreshMissionInfo();
    }

    public override void ShowFirstPage()
    {
        _guildFindController.ResetSelectedInfo();
        SetGuildWindow(GuildController.GuildTab.Summary);
    }

    bool ShowController()
    {
        var has = GetCurrentGuildID() != 0;
        _guildFindController.Owner.SetActive(!has);
        _guildController.Owner.SetActive(has);
        return has;
    }

    public void SetGuildWindow(GuildController.GuildTab guildTab)
    {
        if (!ShowController())
        {
            _guildFindController.SetGuildFindController(GUILD_RECOMMEND_TYPE.GUILD_RECOMMEND_RECOMMEND);
            _guildController._guildActivityBoard.ClearActivity();
            return;
        }
        if (guildTab != GuildController.GuildTab.None)
            _guildController.OnClick_TabBtn(guildTab);
        _guildController.Refresh();
    }

    /// <summary>Switches between the guild and the finder when my hero has joined or left a guild.</summary>
    void FollowGuild()
    {
        if (Owner.ActiveInHierarchy && _guildController.Owner.Active != (GetCurrentGuildID() != 0))
            SetGuildWindow(GuildController.GuildTab.None);
    }

    public override void WndRefresh()
    {
        if (_guildController.Owner.Active)
            _guildController.Refresh();
        else
            _guildFindController.Refresh();
    }
}
