namespace Vandor.Client;

/// <summary>The land around me, north up, with everybody who is there; under it where I am, and which of its copies.</summary>
public sealed class MainMinimapUI : Component
{
    const string s_KeySliderMapAlpha = "KeySliderMapAlpha";
    const float UnitsPerMeter = 2.1f,
        Window = 96,
        TapReach = 12,
        LeastAlpha = 0.2f,
        Every = 0.1f;
    const int FirstQuest = 1;
    static readonly float[] Scales = [1.5f, 0.85f, 1];
    static readonly Color Foe = new(1, 0.4f, 0.34f);

    public Panel mPnZoneMap;
    public Picture map;
    public SceneObject view,
        mark,
        mBtnFold;
    public MinimapMyFieldMark mMyFieldMark;
    public Label mTxtZoneName;
    public Slider mSlider;
    public DropDown mPopupDropDown_Class;

    readonly List<Sprite> _marks = [];
    readonly List<BaseEntity> _marked = [];
    int mZoomValue = 1;
    bool mIsShowTownMap = true,
        bFold;

    float Scale => UnitsPerMeter * Scales[mZoomValue % Scales.Length];
    static int Here => GetCurrentZoneID();

    protected override void OnStarted()
    {
        mSlider.Value = 1;
        OnValueChange_Alpha();
        Redraw.With(this, eRecord.Zone, SetChannelList);
    }

    protected override void OnEnabled()
    {
        SetMinimapDefaultMode(ConstQuest.GetMainQuestProgressInfo() is { quest_id: <= FirstQuest });
        if (!IsPending(DrawMarks))
            Repeat(DrawMarks, 0, Every);
    }

    protected override void OnDisabled() => Cancel(DrawMarks);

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
        var zone = GetMyCharInfo().mZoneData;
        if (zone != null)
            GUtil.SetUITexture(map, zone.MiniMapSprite);
        ShowMiniMap(ConstDungeon.IsDungeon(Here) || mIsShowTownMap);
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

    [Callable]
    public void OnClick_FieldMap()
    {
        if (ConstMinimap.GetUIHitLocalPos(out _, out var tapped))
            GoTo(tapped);
    }

    /// <summary>To whatever is drawn nearest to that point of the map, else to the spot itself.</summary>
    public void GoTo(Vector3 tapped)
    {
        var player = GetCurrentPlayer();
        if (player == null)
            return;
        var nearest = _marked
            .Where(entity => entity != null)
            .MinBy(entity => Vector3.DistanceSquared(Place(entity.Pos, player.Pos), tapped));
        if (nearest == null || Vector3.Distance(Place(nearest.Pos, player.Pos), tapped) > TapReach)
        {
            ZoneMapController.GoHere(ConstMinimap.Convert_MapPosToWorldPos(tapped, player.Pos, Scale));
            return;
        }
        var thing = ZoneMapController.GenerateFieldObjDataByEntity(nearest, ZoneMapController.IsGuildWarMap(Here));
        ZoneMapController.GoHere(thing.iconType, thing.entityId, thing.objectId, thing.posWorld);
    }

    // ---- Who is there

    protected override void OnUpdate()
    {
        var player = GetCurrentPlayer();
        var zone = GetMyCharInfo().mZoneData;
        if (player == null || zone == null)
            return;
        (map.Width, map.Height) = ((int)(zone.SizeX * Scale), (int)(zone.SizeZ * Scale));
        map.Transform.LocalPosition = new((zone.MiniMapCenterX - player.Pos.X) * Scale, (zone.MiniMapCenterZ - player.Pos.Z) * Scale, 0);
        mMyFieldMark.Around = (player.Pos, Scale);
    }

    Vector3 Place(Vector3 world, Vector3 center) => new((world.X - center.X) * Scale, (world.Z - center.Z) * Scale, 0);

    void DrawMarks()
    {
        var player = GetCurrentPlayer();
        if (player == null || bFold)
            return;
        _marked.Clear();
        var wanted = ConstQuest.GetQuestTargetEntityIDList();
        Draw(NetObjectMgr.instance.objectCaching);
        Draw(LocalObjectMgr.instance._allEntityGroup);
        for (var i = _marked.Count; i < _marks.Count; i++)
            _marks[i].Owner.SetActive(false);

        void Draw(List<BaseEntity> entities)
        {
            foreach (var entity in entities)
            {
                var isWanted = entity != null && wanted.Contains(entity._entityId);
                // Areas never live, but a quest may lead to one.
                if (
                    entity == null
                    || entity == player
                    || entity.IsDead() && !(isWanted && entity._entityType == eEntityType.QuestTrigger)
                    || !IsInnerDistance(entity.Pos, player.Pos, Window / Scale)
                )
                    continue;
                if (_marked.Count == _marks.Count)
                    _marks.Add(GUtilCore.NewPrefabGameObj(mark, mark.Transform.Parent.Owner, "mark").Get<Sprite>());
                var shown = _marks[_marked.Count];
                _marked.Add(entity);
                shown.Owner.SetActive(true);
                shown.Transform.LocalPosition = Place(entity.Pos, player.Pos);
                (shown.SpriteName, shown.Color, shown.Width, shown.Height) = LookOf(entity, isWanted);
            }
        }
    }

    static (string, Color, int, int) LookOf(BaseEntity entity, bool wanted) =>
        entity._entityType switch
        {
            eEntityType.Monster when entity._teamId == 0 || entity._teamId != GetCurrentPlayer()._teamId => (
                "disc",
                wanted ? new(1, 0.82f, 0.35f) : Foe,
                8,
                8
            ),
            eEntityType.NPC or eEntityType.QuestTrigger when wanted => ("map_quest", Color.White, 24, 24),
            eEntityType.NPC => (
                GExcelTableMgr.EntityNpcTable.TryGetData(entity._entityId) is { IconSprite.Length: > 0 } row ? row.IconSprite : "map_npc",
                Color.White,
                18,
                18
            ),
            eEntityType.Portal => ("map_portal", Color.White, 22, 22),
            eEntityType.Gather => ("map_gather", wanted ? new(1, 0.95f, 0.5f) : Color.White, 16, 16),
            eEntityType.PlayerCharacter when entity.Is(out BasePlayer other) && ConstParty.IsMyPartyMember(other._charId) => (
                "disc",
                new(0.55f, 1, 0.55f),
                9,
                9
            ),
            eEntityType.PlayerCharacter when GameUtilCore.IsMyAttackableEntity(entity, false) => ("disc", Foe, 10, 10),
            _ => ("disc", new(0.5f, 0.8f, 1), 9, 9),
        };
}
