/*
 * Drives the small map and the controls round it: channel list, zoom, folding, transparency and
 * hiding. InitMapRefresh fills everything for the current zone, while SetScaleRatio runs ten times
 * a second as long as the component is enabled, to keep my hero in the middle and to catch a
 * change of zone. Hiding switches the whole Owner off, but folding only the view, so the two
 * states are independent of each other.
 */
namespace Vandor.Client;

/// <summary>Minimap of the zone, centred on my hero and with north at the top. Below it are the zone's name and channel.</summary>
public sealed class MainMinimapUI : Component
{
    const string s_KeySliderMapAlpha = "KeySliderMapAlpha";
    const float LeastAlpha = 0.2f,
        Every = 0.1f;
    const int FirstQuest = 1;
    /// <summary>
    /// Picked by mZoomValue modulo 3. It starts at 1, so clicks on zoom go from 0.85 to 1, then
    /// 1.5, then 0.85 again.
    /// </summary>
    static readonly float[] Scales = [1.5f, 0.85f, 1];

    public Panel mPnZoneMap;
    public SceneObject view,
        mMapImage,
        mBtnFold;
    public ZoneMapController mZoneMapController;
    public Label mTxtZoneName;
    public Slider mSlider;
    public DropDown mPopupDropDown_Class;

    int mZoomValue = 1;
    /// <summary>
    /// The player's choice outside dungeons, applied again by InitMapRefresh.
    /// </summary>
    bool mIsShowTownMap = true,
        bFold;

    float Scale => Scales[mZoomValue % Scales.Length];
    static int Here => GetCurrentZoneID();

    protected override void OnCreated() => (mZoneMapController.IsSmallMinimap, mSlider.Value) = (true, 1);

    protected override void OnStarted()
    {
        OnValueChange_Alpha();
        Redraw.With(this, eRecord.Zone, SetChannelList);
        Redraw.With(this, eRecord.Zone, mZoneMapController.FollowPhase);
        Redraw.With(this, eRecord.Party, mZoneMapController.SetNeedUpdateIndunSync);
    }

    protected override void OnEnabled()
    {
        // Without main quest information the pattern doesn't match, and the fold controls are
        // shown.
        SetMinimapDefaultMode(ConstQuest.GetMainQuestProgressInfo() is { quest_id: <= FirstQuest });
        // The check keeps a second timer from being started beside a pending one. OnDisabled
        // cancels it.
        if (!IsPending(SetScaleRatio))
            Repeat(SetScaleRatio, 0, Every);
    }

    protected override void OnDisabled() => Cancel(SetScaleRatio);

    protected override void OnDestroyed()
    {
        ConstMinimap.DicFieldObjDataClear();
        // Writes out the transparency, which OnValueChange_Alpha only sets, so that dragging the
        // slider doesn't save at each step.
        Preferences.Save();
    }

    // ---- Zone and channel

    public void InitMapRefresh()
    {
        SetChannelList();
        SetChannelInfo();
        // Must come before ShowZoneMap, which draws nothing while the view is inactive.
        ShowMiniMap(ConstDungeon.IsDungeon(Here) || mIsShowTownMap);
        ShowZoneMap();
    }

    public void SetChannelList()
    {
        var channels = ConstMinimap.GetChannelMax(Here);
        mPopupDropDown_Class.Items = [.. Enumerable.Range(1, channels).Select(number => StringFormatKey("UI_Map_CurrentChannel", number))];
        // Channel ids count from 0 and labels from 1, so id 0 selects the entry numbered 1. An id
        // outside the list leaves the selection alone.
        if (GetCurrentChannelId() is >= 0 and var channel && channel < channels)
            mPopupDropDown_Class.Index = (int)channel;
    }

    public void SetChannelInfo()
    {
        mTxtZoneName.Text = GetZoneName(Here);
        // The list is of use only where there is a choice: outside dungeons, with no phase change
        // and with more than one channel.
        GUtilCore.SetActive(
            mPopupDropDown_Class,
            !ConstDungeon.IsDungeon(Here) && !GUtilCore.IsPhaseChange() && ConstMinimap.GetChannelMax(Here) > 1
        );
    }

    [Callable]
    public void OnClick_ChangeChannel()
    {
        var channel = mPopupDropDown_Class.Index;
        if (channel >= 0 && channel != GetCurrentChannelId() && GetCurrentPlayer().Is(out var me))
            me.TrySend_ChannelChangeCast(CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL, channel, 0, 0, 0);
    }

    // ---- Showing, folding and transparency

    public void ShowMiniMap(bool bShow)
    {
        if (Owner.Active == bShow)
            return;
        Owner.SetActive(bShow);
        if (bShow)
            SoundMgr.instance.PlaySoundEffect("UI_MapOpen");
    }

    /// <summary>Shows or hides the minimap. The choice also holds for later zones, but a dungeon always starts with the minimap
    /// shown.</summary>
    public void ToggleMinimap()
    {
        // ShowMiniMap comes first, because the state stored below is the new one.
        ShowMiniMap(!Owner.Active);
        if (!ConstDungeon.IsDungeon(Here))
            mIsShowTownMap = Owner.Active;
    }

    /// <summary>Hides the controls that fold the map away, during a new hero's first quest.</summary>
    public void SetMinimapDefaultMode(bool bDefault) => mBtnFold.Transform.Parent.Owner.SetActive(!bDefault);

    [Callable]
    public void OnClick_Fold()
    {
        bFold = !bFold;
        SoundMgr.instance.PlaySoundEffect("UI_MapOpen");
        view.SetActive(!bFold);
        mBtnFold.Transform.LocalEuler = new(0, 0, bFold ? 180 : 0);
    }

    [Callable]
    public void OnClick_Zoom() => mZoomValue++;

    [Callable]
    public void OnValueChange_Alpha()
    {
        // Maps the slider to 0.2 up to 1, so the map can't vanish entirely: 0.5 gives 0.6.
        mPnZoneMap.Alpha = mSlider.Value * (1 - LeastAlpha) + LeastAlpha;
        Preferences.Set(s_KeySliderMapAlpha, mSlider.Value);
    }

    [Callable]
    public void OnClick_Map() => MainUIWnd.instance.OnClick_RootMenu(eMenuType.MiniMap);

    // ---- The map

    /// <summary>Draws the zone's map, but only while it is visible.</summary>
    void ShowZoneMap()
    {
        if (view.ActiveInHierarchy)
            mZoneMapController.Show(true, Here);
    }

    /// <summary>Scales the map and keeps my hero in the middle.</summary>
    void SetScaleRatio()
    {
        // Catches a zone whose map was not drawn because the view was hidden. It tries again at
        // each tick until the zones agree.
        if (mZoneMapController._zoneId != Here)
            ShowZoneMap();
        var me = mZoneMapController._myFieldMark._markMe.LocalPosition;
        // Moving the map by the opposite of my mark's place brings the mark to the centre. The
        // image is scaled about that same point: with scale 0.85 and my mark at 100 it is shifted
        // by 15, and 15 + 0.85 * 100 is 100 again.
        mZoneMapController.Transform.LocalPosition = -me;
        (mMapImage.Transform.LocalPosition, mMapImage.Transform.LocalScale) = (me * (1 - Scale), new(Scale));
    }
}
