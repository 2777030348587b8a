namespace Vandor.Client;

/// <summary>The background images for loading screens: which rows of the table are valid now, and which of their images exist.</summary>
public static class LoadingScreens
{
    /// <summary>Images for the patch screen; <see cref="mLoadingTexInfoList"/> holds those for loading a zone.</summary>
    public static List<TData_LoadingScreen> Pages { get; } = [];
    public static List<TData_LoadingScreen> mLoadingTexInfoList { get; } = [];

    static void ResetStatics()
    {
        Pages.Clear();
        mLoadingTexInfoList.Clear();
    }

    public static void Choose()
    {
        ResetStatics();
        foreach (var row in GExcelTableMgr.LoadingScreenTable.arrayData)
        {
            if (!IsNow(row))
                continue;
            if (row.IsUpdate > 0)
                Pages.Add(row);
            if (row.IsSceneLoading > 0)
                mLoadingTexInfoList.Add(row);
        }
    }

    static bool IsNow(TData_LoadingScreen row)
    {
        static bool Read(string text, out DateTime moment) =>
            DateTime.TryParse(
                text,
                System.Globalization.CultureInfo.InvariantCulture,
                System.Globalization.DateTimeStyles.None,
                out moment
            );
        var now = GTimeMgr.GetNow_Server();
        return Read(row.StartDate, out var start)
            && start <= now
            && (string.IsNullOrEmpty(row.EndDate) || Read(row.EndDate, out var end) && now <= end);
    }

    /// <summary>The image of a row; null if it doesn't exist.</summary>
    public static Texture Load(TData_LoadingScreen row)
    {
        var picture = Resources.Load<Texture>(row.BundleName, row.Resource);
        if (picture == null)
            GLog.LogError($"[PatchScene] Error. {row.BundleName} {row.Resource}");
        return picture;
    }

    /// <summary>The image of a dungeon; for other zones, a random one.</summary>
    public static Texture LoadFor(int zoneId) =>
        ConstDungeon.GetPicture(zoneId) is { Length: > 0 } picture ? Resources.Load<Texture>("ui_places", picture) ?? LoadAny() : LoadAny();

    /// <summary>A random image for zones. Rows whose image can't be loaded are removed from the list.</summary>
    public static Texture LoadAny()
    {
        while (mLoadingTexInfoList.Count > 0)
        {
            var index = GUtilCore.Rand(0, mLoadingTexInfoList.Count);
            if (Load(mLoadingTexInfoList[index]) is { } picture)
                return picture;
            mLoadingTexInfoList.RemoveAt(index);
        }
        return null;
    }
}

/// <summary>Component that shows images during a long download. They change by themselves or with two arrow buttons.</summary>
public sealed class PatchPage : Component
{
    const float mAutoPageTime = 5,
        Fade = 0.6f;

    Picture mBG1,
        mBG2;
    int mPageSelect;
    double mTurnAt;
    bool mIsMulti;

    public bool IsShowing { get; private set; }

    static List<TData_LoadingScreen> Pages => LoadingScreens.Pages;

    protected override void OnCreated() =>
        (mBG1, mBG2) = (GUtilCore.GetChild<Picture>(Owner, "tex_bg1"), GUtilCore.GetChild<Picture>(Owner, "tex_bg2"));

    public void CreatePageUI(bool isMulti)
    {
        IsShowing = true;
        if (Pages.Count < 2)
            return;
        mIsMulti = isMulti;
        mPageSelect = isMulti ? 0 : GUtilCore.Rand(0, Pages.Count);
        GUtilCore.SetActive(Owner, "Panel_Front/btn_left", isMulti);
        GUtilCore.SetActive(Owner, "Panel_Front/btn_right", isMulti);
        Turn(0);
    }

    // The previous image stays below until the new one has faded in.
    void Turn(int by)
    {
        Texture next = null;
        for (var tries = 0; tries < Pages.Count && next == null; tries++)
        {
            mPageSelect = (mPageSelect + by + Pages.Count) % Pages.Count;
            next = LoadingScreens.Load(Pages[mPageSelect]);
            by = by == 0 ? 1 : by;
        }
        mTurnAt = Clock.Time + mAutoPageTime;
        if (next == null)
            return;
        (mBG1.Texture, mBG2.Texture, mBG2.Alpha) = (mBG2.Alpha > 0 ? mBG2.Texture : mBG1.Texture, next, 0);
        TweenAlpha.Begin(mBG2.Owner, Fade, 1);
        if (mIsMulti)
            GUtil.FillRows(
                GUtilCore.GetChild(Owner, "Panel_Front/page_list"),
                Pages,
                (mark, page) => mark.Get<Widget>().Alpha = ReferenceEquals(page, Pages[mPageSelect]) ? 1 : 0.35f
            );
    }

    protected override void OnUpdate()
    {
        if (mIsMulti && Clock.Time > mTurnAt)
            Turn(1);
    }

    [Callable]
    public void OnClick_RightButton() => TurnByHand(1);

    [Callable]
    public void OnClick_LeftButton() => TurnByHand(-1);

    // Not while an image is still fading in.
    void TurnByHand(int by)
    {
        if (mBG2.Alpha > 0.99f)
            Turn(by);
    }
}
