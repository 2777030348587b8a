namespace Vandor.Client;

/// <summary>Board with the guild's log, by kind. Loads older entries when the player has scrolled to the end.</summary>
public sealed class GuildActivityBoard : Component
{
    public TabRow tabs;
    public UIScrollViewRecycle list;
    public SceneObject font_hold;

    readonly Dictionary<GUILD_LOG_GROUP_TYPE, List<GUILD_LOG_INFO>> mGuildLogDic = [];

    /// <summary>Kinds of entries whose last page was loaded.</summary>
    readonly HashSet<GUILD_LOG_GROUP_TYPE> mEndLog = [];
    GUILD_LOG_GROUP_TYPE mGuildLogType;
    long _guild,
        _askedAfter;
    bool _waits;

    GUILD_LOG_GROUP_TYPE Chosen => (GUILD_LOG_GROUP_TYPE)(tabs.Chosen + 1);

    protected override void OnCreated()
    {
        tabs.Chose = _ => SetGuildActivityBoard();
        tabs.Mark(0);
        Redraw.With(this, eRecord.Guild, RequestLogPacket);
    }

    protected override void OnEnabled() => RequestLogPacket();

    public void Init()
    {
        mGuildLogType = GUILD_LOG_GROUP_TYPE.GUILD_LOG_GROUP_NONE;
        SetGuildActivityBoard();
    }

    /// <summary>Shows the entries loaded so far, and requests new ones.</summary>
    void SetGuildActivityBoard()
    {
        ForgetOthers();
        ShowGroup(Chosen);
        RequestLogPacket();
    }

    /// <summary>Requests the newest page; entries that are new are merged with the known ones.</summary>
    void RequestLogPacket()
    {
        if (!Owner.ActiveInHierarchy || !ConstGuild.IsGuild())
            return;
        ForgetOthers();
        Ask(after: 0);
    }

    void Ask(long after)
    {
        _waits = true;
        GamePacket.instance.SendReq_GuildLog(Chosen, _askedAfter = after);
    }

    protected override void OnUpdate()
    {
        if (
            !_waits
            && !mEndLog.Contains(Chosen)
            && mGuildLogDic.GetValueOrDefault(Chosen) is [.., var oldest]
            && list.scrollPosition.Y <= 0.02f
        )
            Ask(oldest.log_id);
    }

    /// <summary>Clears the log of the previous guild after the hero changed guilds.</summary>
    void ForgetOthers()
    {
        if (_guild == GetCurrentGuildID())
            return;
        _guild = GetCurrentGuildID();
        ClearActivity();
        ShowGroup(Chosen);
    }

    /// <summary>Called with a page of the log, newest entry first.</summary>
    public void SetGuildLog(GUILD_LOG_GROUP_TYPE type, List<GUILD_LOG_INFO> infoList)
    {
        if (!mGuildLogDic.TryGetValue(type, out var known))
            mGuildLogDic.Add(type, known = []);
        var fresh = infoList.FindAll(entry => !known.Exists(other => other.log_id == entry.log_id));
        // If all entries of a page are newer than the known ones, there may be a gap between them. So begin anew with this page.
        if (fresh.Count > 0 && known.Count > 0 && infoList.TrueForAll(entry => entry.log_id > known[0].log_id))
            known.Clear();
        known.AddRange(fresh);
        known.Sort((a, b) => b.log_id.CompareTo(a.log_id));
        // Some servers repeat the oldest entry on the last page.
        if (_askedAfter != 0 && fresh.Count == 0)
            mEndLog.Add(type);
        else if (known.Count == fresh.Count)
            mEndLog.Remove(type);
        if (type != Chosen)
            return;
        _waits = false;
        ShowGroup(type);
    }

    void ShowGroup(GUILD_LOG_GROUP_TYPE type)
    {
        var entries = mGuildLogDic.GetValueOrDefault(type) ?? [];
        list.Show(entries, (row, entry) => row.Get<GuildNewsScrollItem>().SetGuildNewsScrollItem(entry));
        if (mGuildLogType != type)
            list.ResetPosition();
        mGuildLogType = type;
        font_hold.SetActive(entries.Count == 0);
    }

    public void ClearActivity()
    {
        mGuildLogDic.Clear();
        mEndLog.Clear();
    }
}

/// <summary>List row for an entry of the guild's log.</summary>
public sealed class GuildNewsScrollItem : Component
{
    public Label txt_day,
        txt_desc;

    public void SetGuildNewsScrollItem(GUILD_LOG_INFO info)
    {
        txt_day.Text = GTimeMgr.DayText(info.create_time);
        txt_desc.Text = ConstGuild.ChangeGuildLogToString(info);
    }
}
