namespace Vandor.Client;

/// <summary>The map of this zone around me, north up; under it where I am, and which of its copies.</summary>
public sealed class MainMinimapUI : Component
{
    const string s_KeySliderMapAlpha = "KeySliderMapAlpha";
    const float LeastAlpha = 0.2f,
        Every = 0.1f;
    const int FirstQuest = 1;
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
        SetMinimapDefaultMode(ConstQuest.GetMainQuestProgressInfo() is { quest_id: <= FirstQuest });
        if (!IsPending(SetScaleRatio))
            Repeat(SetScaleRatio, 0, Every);
    }

    protected override void OnDisabled() => Cancel(SetScaleRatio);

    protected override void OnDestroyed()
    {
        ConstMinimap.DicFieldObjDataClear();
        Preferences.Save();
    }

    // ---- Another zone

    public void InitMapRefresh()
    {
        SetChannelList();
        SetChannelInfo();
        ShowMiniMap(ConstDungeon.IsDungeon(Here) || mIsShowTownMap);
        ShowZoneMap();
    }

    public void SetChannelList()
    {
        var channels = ConstMinimap.GetChannelMax(Here);
        mPopupDropDown_Class.Items = [.. Enumerable.Range(1, channels).Select(number => StringFormatKey("UI_Map_CurrentChannel", number))];
        if (GetCurrentChannelId() is >= 0 and var channel && channel < channels)
            mPopupDropDown_Class.Index = (int)channel;
    }

    public void SetChannelInfo()
    {
        mTxtZoneName.Text = GetZoneName(Here);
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

    // ---- Whether it is there, and how much of it is seen

    public void ShowMiniMap(bool bShow)
    {
        if (Owner.Active == bShow)
            return;
        Owner.SetActive(bShow);
        if (bShow)
            SoundMgr.instance.PlaySoundEffect("UI_MapOpen");
    }

    /// <summary>The next zones keep to the choice, but whoever comes into a dungeon always sees where he is.</summary>
    public void ToggleMinimap()
    {
        ShowMiniMap(!Owner.Active);
        if (!ConstDungeon.IsDungeon(Here))
            mIsShowTownMap = Owner.Active;
    }

    /// <summary>Who has only just come needs the map, and nothing to fold it away with.</summary>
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
        mPnZoneMap.Alpha = mSlider.Value * (1 - LeastAlpha) + LeastAlpha;
        Preferences.Set(s_KeySliderMapAlpha, mSlider.Value);
    }

    [Callable]
    public void OnClick_Map() => GameUIWndMgr.instance.OpenWindow(eMenuType.MiniMap, false);

    // ---- The land

    /// <summary>A map that isn't seen is drawn when it is.</summary>
    void ShowZoneMap()
    {
        if (view.ActiveInHierarchy)
            mZoneMapController.Show(true, Here);
    }

    /// <summary>Keeps me in the middle, however large the land is drawn.</summary>
    void SetScaleRatio()
    {
        if (mZoneMapController._zoneId != Here)
            ShowZoneMap();
        var me = mZoneMapController._myFieldMark._markMe.LocalPosition;
        mZoneMapController.Transform.LocalPosition = -me;
        (mMapImage.Transform.LocalPosition, mMapImage.Transform.LocalScale) = (me * (1 - Scale), new(Scale));
    }
}
