/*
 * Draws one zone's map and keeps its marks, object list, labels and auto play goal in step with
 * the game. Show leads to SetZone, which loads the table row, picture and placed objects into
 * mFieldObjDataList, builds the marks from that list and then refreshes the labels. After that
 * OnUpdate does the work: in dungeons the object list follows the living entities, and every tenth
 * frame the quest targets are compared with those last seen. Marks and objects are matched by
 * index, so a change to the object list must be followed by RebuildMarks.
 */
namespace Vandor.Client;

/// <summary>Map of a zone with marks for everything important, and a list of the same objects beside it. A click on either sends my hero
/// there.</summary>
public sealed partial class ZoneMapController : Component
{
    const int ZONE_ID_GUILD_FORT = 10000,
        QuestFrames = 10;

    public SceneObject mMarkList,
        mGoList,
        mGoTabHelp,
        mGoTabChannel,
        mGoTabIndun,
        mGoGuildFortBuildingName,
        mFieldOtherZoneGoal;
    public Button mBtnMonster,
        mBtnNPC,
        mBtnUser,
        mBtnBuilding;
    public KX_UIToggleBtn mTglChannel,
        mTglHelp;
    public Label mTxtChannel,
        mTxtServerName,
        mTxtNoObj,
        mLblPkZone;
    public TouchArea mMapBGCollider;
    public Picture mMapTextureImage;
    public MinimapMyFieldMark mMyFieldMark;

    readonly List<FieldObjData> mFieldObjDataList = [],
        _listed = [];
    readonly List<MinimapFieldMark> mFieldMarkList = [];
    readonly List<MinimapScrollItem> mScrollItemList = [];
    readonly List<Vector4> _names = [];
    /// <summary>
    /// Object id to index in mFieldObjDataList. UpdateIndunSyncObj refills it on each run, and it
    /// holds only until that list changes its order or loses an entry.
    /// </summary>
    readonly Dictionary<long, int> _placeOf = [];
    /// <summary>
    /// Quest targets last applied to the marks. SetZone empties it, so that the next check sees a
    /// difference if there are targets.
    /// </summary>
    List<int> mQuestEntityIdList = [];
    InfoMode mInfoMode;
    /// <summary>
    /// Name of the sprite last put on the map, so that the same picture isn't set again.
    /// </summary>
    string _picture = "";
    bool mIsIndunMap,
        mIsGuildWarMap,
        mIsPhaseChange,
        mIsCreated,
        mNeedUpdateIndunSync;
    (int Zone, long Instance, long Char, string Name, Vector3 Pos) _wanted;

    public int _zoneId { get; private set; }
    public Vector3 _mapCenterPos { get; private set; }
    public float _mapSizeRate { get; private set; } = 1;
    public bool IsSmallMinimap { get; set; }
    public MinimapMyFieldMark _myFieldMark => mMyFieldMark;

    /// <summary>Areas of the names on the map.</summary>
    public IReadOnlyList<Vector4> Names => _names;

    static int Here => GetCurrentZoneID();
    static AutoPlayMgr Auto => AutoPlayMgr.instance;
    bool IsHere => _zoneId == Here;

    public static bool IsIndunMap(int zoneId) => zoneId == 99 || ConstDungeon.IsDungeon(zoneId);

    public static bool IsGuildWarMap(int zoneId) => ConstUtil.IsGuildWarZone(zoneId);

    // ---- Showing a zone

    protected override void OnCreated() => CreateUI();

    /// <summary>
    /// Runs its body once, however often it's called. Until then Show and Refresh return at once.
    /// </summary>
    public void CreateUI()
    {
        if (mIsCreated)
            return;
        mIsCreated = true;
        if (mTxtServerName != null)
            mTxtServerName.Text = LoginUI.ServerName(LoginPacket.LastConnectedWorld);
        GUtilCore.TrySetActive(mGoGuildFortBuildingName, false);
    }

    /// <summary>
    /// A wanted player must be given with SetWantedCharInfo before this call, since the mark is
    /// added while the zone loads. Hiding forgets that player but leaves the loaded zone as it is.
    /// </summary>
    public void Show(bool bShow, int zoneId)
    {
        if (!mIsCreated)
            return;
        Owner.SetActive(bShow);
        if (bShow)
            SetZone(zoneId, true);
        else
            ClearWantedCharInfo();
        GUtilCore.TrySetActive(mGoGuildFortBuildingName, zoneId == ZONE_ID_GUILD_FORT);
    }

    public void ForceSetCurrentZone() => SetZone(Here, false);

    /// <summary>Reloads the map when my hero has entered or left a quest's private phase of the zone.</summary>
    public void FollowPhase()
    {
        // mIsPhaseChange holds the state when the zone was last set, so a difference means that
        // the loaded objects belong to the other state.
        if (mIsPhaseChange != GUtilCore.IsPhaseChange())
            ForceSetCurrentZone();
    }

    public void ForceUIMarkAsChanged()
    {
        if (mMapTextureImage == null)
            return;
        // A widget is only redrawn when its texture changes, so take the texture away and set it again.
        var picture = mMapTextureImage.Texture;
        mMapTextureImage.Texture = null;
        mMapTextureImage.Texture = picture;
    }

    public bool IsShowZoneMap() => Owner.ActiveInHierarchy;

    /// <summary>
    /// The order matters: LoadMapFile needs the new zone id, the dungeon sync works on the list it
    /// has filled, and Refresh looks for the goal in that list. With syncs false, a dungeon's
    /// entities are first added by the next OnUpdate.
    /// </summary>
    void SetZone(int zoneId, bool syncs)
    {
        (_zoneId, mIsIndunMap, mIsGuildWarMap, mIsPhaseChange) = (
            zoneId,
            IsIndunMap(zoneId),
            IsGuildWarMap(zoneId),
            GUtilCore.IsPhaseChange()
        );
        mQuestEntityIdList = [];
        LoadMapFile(zoneId);
        if (syncs && mIsIndunMap)
            UpdateIndunSyncObj();
        Refresh();
    }

    void LoadMapFile(int zoneId)
    {
        // Centre and rate are reset first, so a zone without a row or sprite gets centre 0 and
        // rate 1 instead of the previous zone's values. They must be set before ShowPicture and
        // RebuildMarks, which both scale by them.
        mFieldObjDataList.Clear();
        (_mapCenterPos, _mapSizeRate) = (default, 1);
        var zone = GExcelTableMgr.ZoneTable.TryGetData(zoneId);
        if (zone != null && zone.MiniMapSprite.Length > 0)
            (_mapCenterPos, _mapSizeRate) = (new(zone.MiniMapCenterX, 0, zone.MiniMapCenterZ), zone.MiniMapSizeRate);
        ShowPicture(zone);
        ReadPlacement();
        RebuildMarks();
        SetFieldScrollItemList(InfoMode.Current);
    }

    void ReadPlacement()
    {
        // Without a table row or minimap info the list stays as it is, and the wanted player gets
        // no mark either.
        if (GExcelTableMgr.ZoneTable.TryGetData(_zoneId) == null || ConstMinimap.GetZoneInfo(_zoneId) is not { } info)
            return;
        info.GetCurrentFieldObjList(mFieldObjDataList);
        RegistTempFieldMark();
    }

    /// <summary>Updates the marks when quests have changed: some objects are on the map only while a quest needs them.</summary>
    void FollowQuests()
    {
        // Entity ids and positions are compared before and after reading, in order, so marks and
        // rows are rebuilt only if an object came, went or stands elsewhere. Unlike a zone load,
        // this passes mInfoMode on instead of going back to InfoMode.Current.
        var before = mFieldObjDataList.ConvertAll(PlaceOf);
        ReadPlacement();
        if (mFieldObjDataList.ConvertAll(PlaceOf).SequenceEqual(before))
            return;
        RebuildMarks();
        SetFieldScrollItemList(mInfoMode);

        static (int, Vector3) PlaceOf(FieldObjData thing) => (thing.entityId, thing.posWorld);
    }

    // The texture isn't unloaded, since the minimap on the main screen uses it, too.
    void ShowPicture(TData_Zone zone)
    {
        // Without a table row the map takes no touches and the picture is hidden.
        if (mMapBGCollider != null)
            mMapBGCollider.Enabled = zone != null;
        if (mMapTextureImage == null)
            return;
        mMapTextureImage.Owner.SetActive(zone != null);
        if (zone == null)
            return;
        (mMapTextureImage.Width, mMapTextureImage.Height) = ((int)(zone.SizeX * _mapSizeRate), (int)(zone.SizeZ * _mapSizeRate));
        // The size is set on each load, but the texture only when the sprite name differs. A size
        // of 1025 at rate 0.5 gives 512, as the cast drops the fraction.
        if (_picture != zone.MiniMapSprite)
            GUtil.SetUITexture(mMapTextureImage, _picture = zone.MiniMapSprite);
    }

    /// <summary>
    /// Makes the marks anew from mFieldObjDataList. Callers follow it with SetFieldScrollItemList,
    /// so that the list beside the map shows the same objects.
    /// </summary>
    void RebuildMarks()
    {
        mBtnMonster.Interactable = mBtnNPC.Interactable = true;
        ConstMinimap.BuildFieldMarkList(Owner, mFieldObjDataList, mFieldMarkList, mMarkList, _mapCenterPos, _mapSizeRate, IsSmallMinimap);
    }

    Vector3 MapPos(Vector3 world) => ConstMinimap.Convert_WorldPosToMapPos(world, _mapCenterPos, _mapSizeRate);

    // ---- Wanted player

    public void SetWantedCharInfo(int zoneId, long zoneInstanceId, string charName, long charId, Vector3 pos) =>
        _wanted = (zoneId, zoneInstanceId, charId, charName, pos);

    public void ClearWantedCharInfo() => _wanted = (0, 0, 0, "", default);

    void RegistTempFieldMark()
    {
        // Cleared info has zone 0 and character 0 and adds nothing. A player wanted in zone 12 is
        // marked only while the map shows zone 12.
        if (_wanted is { Zone: > 0, Char: > 0 } && _wanted.Zone == _zoneId)
            mFieldObjDataList.Add(new(eMinimapIconType.PK, 0, "") { realName = _wanted.Name, posWorld = _wanted.Pos });
    }

    // ---- Labels and the goal of auto play

    public void Refresh()
    {
        if (!mIsCreated)
            return;
        // The text is empty for a zone without a row or with IsInstanceZone 1. Otherwise a
        // PkRuleType other than 0 gives the red text and 0 the green one.
        if (mLblPkZone != null)
            mLblPkZone.Text =
                GExcelTableMgr.ZoneTable.TryGetData(_zoneId) is not { IsInstanceZone: not 1 } zone ? ""
                : zone.PkRuleType != 0 ? $"[ff0000]{GetLanguageText("UI_Map_PK_Allowed")}[-]"
                : $"[04d312]{GetLanguageText("UI_Map_PK_NotAllowed")}[-]";
        if (mMyFieldMark != null)
            mMyFieldMark.Show(IsHere);
        if (mTglChannel != null)
        {
            // The channel toggle is offered only for the zone my hero is in, and not in dungeons
            // or a quest's private phase.
            mTglChannel.Owner.SetActive(IsHere && !mIsIndunMap && !mIsPhaseChange);
            mTglChannel.SetUIToggleValue(false);
        }
        RefreshChannelId();
        ShowGoal(IsHere ? default : GoalElsewhere());
        OnClick_TabHelpOff();
        SetFieldScrollItemList(InfoMode.Current);
    }

    public void RefreshChannelId()
    {
        // Channel ids count from 0 but are shown from 1: id 0 reads as channel 1.
        if (mTxtChannel != null)
            mTxtChannel.Text = StringFormatKey("UI_Map_CurrentChannel", GetCurrentChannelId() + 1);
    }

    /// <summary>
    /// Finds where auto play is heading if that is in the shown zone. An object on the map gives
    /// its own position, otherwise the command's target position is used. The default vector stands
    /// for no goal, and ShowGoal hides the mark for it.
    /// </summary>
    Vector3 GoalElsewhere()
    {
        var command = Auto.refrenceCommand;
        if (!Auto.IsAutoMode() || command.targetZoneId != _zoneId)
            return default;
        return command.targetEntityId > 0 && mFieldObjDataList.Find(thing => thing.entityId == command.targetEntityId) is { } aim
            ? aim.posWorld
            : command.realTargetPos;
    }

    void ShowGoal(Vector3 world)
    {
        if (mFieldOtherZoneGoal == null)
            return;
        mFieldOtherZoneGoal.SetActive(world != default);
        mFieldOtherZoneGoal.Transform.LocalPosition = MapPos(world);
    }

    // ---- Each frame

    protected override void OnUpdate()
    {
        // The goal is placed by Refresh, not here. This only takes it away once auto play has
        // stopped.
        if (mFieldOtherZoneGoal != null && mFieldOtherZoneGoal.Active && !Auto.IsAutoMode())
            mFieldOtherZoneGoal.SetActive(false);
        if (mIsIndunMap)
            UpdateIndunSyncObj();
        if (Clock.Frame % QuestFrames != 0)
            return;
        UpdateQuestObj(false);
        // Marks in dungeons move, so the names are laid out again even if no quest has changed.
        if (mIsIndunMap)
            ShowNames();
    }

    void UpdateQuestObj(bool bForceUpdate)
    {
        var targets = ConstQuest.GetQuestTargetEntityIDList();
        // The comparison minds the order: [3, 5] after [5, 3] counts as a change. A forced update
        // skips both this check and the reading of the placed objects.
        if (!bForceUpdate && targets.SequenceEqual(mQuestEntityIdList))
            return;
        mQuestEntityIdList = targets;
        if (!bForceUpdate && !mIsIndunMap)
            FollowQuests();
        foreach (var mark in mFieldMarkList)
        {
            if (!mark._isUse)
                continue;
            // A quest target is shown even if the chosen tab would hide it. A mark that was a
            // quest mark and is no target now goes back to what the tab decides.
            var wanted = targets.Contains(mark._entityId);
            if (wanted)
                mark.Owner.SetActive(true);
            else if (mark._isQuest)
                mark.CheckAndShowTabObj(mInfoMode);
            mark.ShowQuestIcon(wanted);
        }
        foreach (var row in mScrollItemList)
            if (row._isUse)
                row.ShowQuestIcon(targets.Contains(row._entityId));
        ShowNames();
    }

    void ShowNames()
    {
        _names.Clear();
        // _names is handed from mark to mark, so earlier marks come first when areas are taken: PK
        // marks, then quest marks, then bosses, then the rest. True sorts before false here, and
        // ties keep the order of the list.
        foreach (
            var mark in mFieldMarkList
                .Where(mark => mark._isUse && mark.Owner.Active)
                .OrderByDescending(mark => mark._iconType == eMinimapIconType.PK)
                .ThenByDescending(mark => mark._isQuest)
                .ThenByDescending(mark => mark._isBoss)
        )
            mark.ShowNameUnless(_names);
    }

    // ---- Dungeons, where marks follow the living entities

    /// <summary>Call when somebody has joined or left the party: the marks are then created again.</summary>
    public void SetNeedUpdateIndunSync() => mNeedUpdateIndunSync = true;

    /// <summary>
    /// A mark that exists but is unused or hidden counts as missing.
    /// </summary>
    public bool HasFieldMark(long object_id) =>
        mFieldMarkList.Find(mark => mark._objectId == object_id).Is(out var found) && found._isUse && found.Owner.Active;

    void UpdateIndunSyncObj()
    {
        var living = NetObjectMgr.instance.objectCaching;
        // Returns before the request flag is cleared, so a party change reported while there are
        // no entities is handled on a later run.
        if (!mIsIndunMap || living.Count == 0)
            return;
        var changed = mNeedUpdateIndunSync;
        mNeedUpdateIndunSync = false;
        // NPCs stay on the map without a living entity; other objects go when theirs is gone or
        // dead. The removal also runs when changed is already true.
        changed |=
            mFieldObjDataList.RemoveAll(thing =>
                thing.entityType != eEntityType.NPC
                && (!NetObjectMgr.instance.GetEntityByObjectId(thing.objectId).Is(out var entity) || entity.IsDead())
            ) > 0;
        // Built after the removal, which shifts the indices. Objects with id 0 have no entity to
        // follow and are left out.
        _placeOf.Clear();
        for (var i = 0; i < mFieldObjDataList.Count; i++)
            if (mFieldObjDataList[i].objectId != 0)
                _placeOf[mFieldObjDataList[i].objectId] = i;
        foreach (var entity in living)
        {
            if (entity == null || entity._isMyAvatar || entity.IsDead())
                continue;
            if (!_placeOf.TryGetValue(entity._objectId, out var place))
            {
                // New objects go to the end, so the indices in _placeOf stay right for the rest of
                // the loop.
                mFieldObjDataList.Add(GenerateFieldObjDataByEntity(entity, mIsGuildWarMap));
                changed = true;
                continue;
            }
            // As long as no mark was added or removed, marks and objects have the same indices.
            var (thing, mark) = (mFieldObjDataList[place], changed ? null : mFieldMarkList.ElementAtOrDefault(place));
            // 1 is my team and 2 the other. If the side differs from the stored one, the mark and
            // the list row are both set again.
            var team = ConstMinimap.IsMyTeamObj(entity) ? 1 : 2;
            if (thing.iconType is eMinimapIconType.GuildWar_User or eMinimapIconType.GuildWar_Building && thing.subType != team)
            {
                thing.subType = team;
                if (mark != null)
                    mark.SetFieldMarkInfo(Owner, thing, MapPos(thing.posWorld), IsSmallMinimap);
                if (mScrollItemList.Find(row => row._objectId == entity._objectId).Is(out var shownRow))
                    shownRow.SetScrollItemInfo(Owner, thing);
            }
            if (thing.posWorld == entity.Pos)
                continue;
            // The position is stored even when there is no mark to move, because the rebuild below
            // places the new marks from it.
            thing.posWorld = entity.Pos;
            if (mark != null)
                mark.SetPos(entity.Pos, MapPos(entity.Pos));
        }
        if (!changed)
            return;
        RegistTempFieldMark();
        RebuildMarks();
        SetFieldScrollItemList(InfoMode.Indun);
    }

    /// <summary>
    /// Makes the map object for an entity, or null for none. In guild wars the side is set before
    /// the icon is replaced, because the test reads the first icon. Another player with icon None,
    /// for example, gets side 1 or 2 and then the icon GuildWar_User.
    /// </summary>
    public static FieldObjData GenerateFieldObjDataByEntity(BaseEntity entity, bool isGuildWarMap)
    {
        if (entity == null)
            return null;
        var made = new FieldObjData(entity);
        if (!isGuildWarMap)
            return made;
        if (made.iconType is eMinimapIconType.Monster or eMinimapIconType.None)
            made.subType = ConstMinimap.IsMyTeamObj(entity) ? 1 : 2;
        if (made.iconType == eMinimapIconType.Monster && entity._netObjectInfo._objectMonsterType == eNetObjectMonsterType.BuldingMonster)
            made.iconType = eMinimapIconType.GuildWar_Building;
        else if (made.iconType == eMinimapIconType.None && entity._objectType == eNetObjectType.OtherPlayerCharacter)
            made.iconType = eMinimapIconType.GuildWar_User;
        return made;
    }
}
