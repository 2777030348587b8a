namespace Vandor.Client;

// Entering a zone: its level, its light, my hero, the placed entities, and the state after a reconnect.
public sealed partial class GameZoneScene
{
    const float SweepEvery = 0.5f,
        SweepDistance = 30;

    Timer mCheckTimer;

    public override bool OnReceiveEvent(string eventName, object[] parameter)
    {
        switch (eventName)
        {
            case "EnteredZoneByEnterChar":
                ZoneLoadDisposeData(eEnterZoneType.EnterChar, false);
                break;
            case "EnteredZoneByWarpZone":
                EnteredZoneByWarpZone();
                break;
            case "Resync" when parameter is [PACKET_ACK_RECONNECT state]:
                Resync(state);
                break;
            default:
                GLog.MustLog("GameZoneScene:리시브함수 없슴:" + eventName);
                break;
        }
        return true;
    }

    void EnteredZoneByWarpZone()
    {
        // If auto play followed the main quests, it goes on with them in the new zone, unless that has other things to do.
        var follows =
            _followsStory
            && GetCurrentZoneID() != ConstPetRace.PetRaceZoneNumber
            && !ConstDungeon.IsEliteDungeon()
            && (MyDungeon.LeadsOn || !ConstDungeon.IsDungeon(GetCurrentZoneID()));
        ZoneLoadDisposeData(eEnterZoneType.WarpZone, false);
        AutoPlayMgr.instance._autoBtnMgr.SetAIPlayButtonToggle(follows);
        if (ConstQuest.mMoveZoneAutoQuestID > 0)
            (ConstQuest.mAutoQuestID, ConstQuest.mMoveZoneAutoQuestID) = (follows ? ConstQuest.mMoveZoneAutoQuestID : 0, 0);
    }

    void ZoneLoadDisposeData(eEnterZoneType enterZoneType, bool isSameZone)
    {
        var zoneId = GetCurrentZoneID();
        if (zoneId == 0)
            return;
        var places = ZoneDisposeDataMgr.instance;
        if (enterZoneType == eEnterZoneType.WarpZone)
            LeaveOldLevel();
        else
        {
            places.DeSpawnLocalObjectsCaching();
            Zone.DeSpawnNetObjectsCaching();
        }
        ReConnectUIMgr.instance.SessionReconnectCount = 0;
        if (!isSameZone)
            AutoPlayMgr.instance.CancelAutoMode();
        if (!GExcelTableMgr.ZoneTable.GetData(zoneId, out _))
        {
            // Without this message the client would wait for the zone for ever.
            ShowMsgBox_ErrorPacket(0, $"There is no zone {zoneId}", (_, _) => ReConnectUIMgr.instance.LoginSceneChange());
            return;
        }
        GetMyCharInfo().SetZoneData(zoneId);
        ConstDataMgr._currentZoneInfo.SetCurrentZoneInfo(zoneId);
        places.LoadData("DisposeData/" + ConstDungeon.GetZoneDisposeFileName(zoneId));
        places.PreLoadZoneData(zoneId, isSameZone ? null : On_PreLoadComplete);
        if (!isSameZone)
            FootStepMgr.instance.LoadBmp(GetMyCharInfo().mZoneData.BundleName, GetMyCharInfo().mZoneData.Prefab);
        if (isSameZone)
            GamePacket.instance.SendReq_SyncObjectList(zoneId);
    }

    // The entities were destroyed with the old level: remove them from the managers.
    static void LeaveOldLevel()
    {
        Zone.mSyncObjectGenerageMgr.Clear();
        Zone.CleanUp();
        PetMgr.instance.CleanUp();
        LocalObjectMgr.instance.ClearAll();
        // The next level may have a barrier with the same ID.
        FieldMapBlockMgr.instance.CleanUp();
    }

    void On_PreLoadComplete()
    {
        Screen.Cover(true);
        BattleInfoMgr.instance._isSafetyZone = false;
        WayPointAStarMgr.instance.BuildWayPointAStar();
        APAObjectDictionary.instance.Init();
        ShowLight(GetMyCharInfo()._zoneId);
        // Some servers send no position: the hero then begins at the zone's own starting point.
        if (
            GetMyCharInfo()._bornPosition == default
            && ZoneDisposeDataMgr.instance.SpawnPoints.Find(static point => point.IsDefaultSpawnPoint) is { } start
        )
            GetMyCharInfo().SetBornPosition(start.Position);
        if (!GameUtilCore.CreateMyPlayer(GetMyCharInfo()).Is(out BasePlayer player))
        {
            ReConnectUIMgr.instance.LoginSceneChange();
            return;
        }
        if (ZoneDisposeDataMgr.instance.GetSpawnPointRotation(player.Pos) is { IsIdentity: false } way)
            player.Rotation = way;
        ZoneCameraCore.instance.SetOwnerEntity(player);
        ZoneCameraCore.instance.ResetToBackView(0);
        ZoneCameraCore.instance.HideMap(false);
        GamePacket.instance.SendReq_SyncObjectList(GetMyCharInfo()._zoneId);
        DoVisibleCheck(true, SweepEvery, SweepDistance, Owner, nameof(OnVisibleCheck_InZone));
        OnVisibleCheck_InZone();
        Screen.ShowZoneName();
        ZoneCameraCore.instance.NewZoneCameraSet();
        Records.Changed(eRecord.Zone);
        Zone.BuildCollisionSafetyVolume(ZoneDisposeDataMgr.instance.SafetyZones);
        TrackingMgr.instance.ShowNoticePopup("notice_game");
        StartRoutine(Co_PreLoadEffect());
        ShowFort();
        PowerSavingMgr.instance.Init();
        Globals.isLockPacket = true;
    }

    /// <summary>Sets the sunlight, fog and sky of a zone.</summary>
    public static void ShowLight(int zone)
    {
        if (GExcelTableMgr.ZoneSettingTable.TryGetData(zone) is not { } row)
            return;
        Environment3D.Sun = Shade(row.DirectionalLight_RGB) * row.DirectionalLight;
        Environment3D.Ambient = Shade(row.AmbientLightChar_RGB) * row.AmbientLightChar;
        Environment3D.SkyHorizon = Shade(row.CameraBackground_RGB);
        Environment3D.FogColor = Shade(row.Fog_RGB);
        (Environment3D.FogStart, Environment3D.FogEnd) = (row.Fog_Start, row.Fog_End);
        if (Camera.Main.Is(out var camera) && row.ClippingPlanes_Far > row.ClippingPlanes_Near)
            (camera.Near, camera.Far) = (row.ClippingPlanes_Near, row.ClippingPlanes_Far);
    }

    /// <summary>Sets the ambient light back to that of the zone.</summary>
    public static void RevertAmbientLightChar()
    {
        if (GExcelTableMgr.ZoneSettingTable.TryGetData(GetMyCharInfo()._zoneId) is { } row)
            Environment3D.Ambient = Shade(row.AmbientLightChar_RGB) * row.AmbientLightChar;
    }

    static Color Shade(string text) =>
        text.Split(',') is [var r, var g, var b]
        && int.TryParse(r, out var red)
        && int.TryParse(g, out var green)
        && int.TryParse(b, out var blue)
            ? Color.FromBytes(red, green, blue)
            : Color.White;

    // ---- Placed entities near my hero

    /// <summary>Starts or stops the regular check for placed NPCs and gates near my hero.</summary>
    public void DoVisibleCheck(bool bToggle, float checkIntervalTime, float distance, SceneObject callbackRecvTrget, string methodName)
    {
        if (!bToggle)
        {
            CheckTimerStop();
            return;
        }
        if (mCheckTimer == null)
            mCheckTimer = Owner.GetOrAdd<Timer>();
        ZoneDisposeDataMgr.instance.CheckDistance = distance;
        if (callbackRecvTrget != null && !string.IsNullOrEmpty(methodName))
            mCheckTimer.SetupTimer(callbackRecvTrget, checkIntervalTime, methodName, null, loop: true, autoDestroy: false);
        else
            mCheckTimer.SetupTimer(Owner, checkIntervalTime, nameof(OnVisibleCheck_InZone), null, loop: true, autoDestroy: false);
        mCheckTimer.StartTimer();
    }

    public void CheckTimerStop()
    {
        if (mCheckTimer != null)
            mCheckTimer.StopTimer();
    }

    // ---- Preloading the effects of my hero's skills

    /// <summary>Loads the effects of the basic attack and of the skills in the slots, a few in each frame.</summary>
    static IEnumerator Co_PreLoadEffect()
    {
        if (!GetCurrentPlayer().Is(out var player))
            yield break;
        var states = new List<int> { EntityAnimHash.Attack00, EntityAnimHash.Attack01, EntityAnimHash.Attack02, EntityAnimHash.Attack03 };
        foreach (var skill in ConstSkill.GetAllSkillInfoList().Keys.ToArray())
        {
            if (
                ConstSkill.GetSkillSlot(skill, ConstSkill.GetCurrentSkillGroupNo()) < 1
                || GExcelTableMgr.SkillTable.TryGetData(skill) is not { SkillUserType: 1, SkillType: 1 }
            )
                continue;
            foreach (var motion in GExcelTableMgr.SkillActiveMotionTable.TryGetDataListById(skill) ?? [])
            {
                if (motion.MotionName.Length > 0)
                    states.Add(EntityAnimHash.GetSkillAnimHashByMotionName(motion.MotionName));
                yield return null;
            }
        }
        if (
            player == null
            || GameAnimEventMgr.GetAnimEvnetDataByExcelData(eAnimEntityType.Player, player._entityData.Prefab) is not { } events
        )
            yield break;
        foreach (var state in states.Distinct())
        foreach (var moment in events.GetValueOrDefault(state) ?? [])
        {
            if (moment.functionName != "OnAnimEvent_Effect" || moment.stringParam?.Split('|') is not [var bundle, var asset, ..])
                continue;
            Resources.Load<SceneObject>(bundle, GUtilCore.AssetPathNameOnly(asset));
            yield return null;
        }
    }

    // ---- After a reconnect

    /// <summary>Replaces what the client knew of the zone by the state that the server sends after a reconnect.</summary>
    void Resync(PACKET_ACK_RECONNECT state)
    {
        // The answer to a switch of skill groups may have been lost, and its flag would keep the skills locked.
        SkillPad.IsSwitchSkillGroup = false;
        if (state.session_state != PACKET_ACK_RECONNECT.SESSION_STATE.SESSION_CHAR_ENTER)
        {
            Globals.isReconnect = true;
            GamePacket.instance.SendReq_EnterChar(GetMyCharInfo()._charId);
            return;
        }
        // The zone is still loading, and requests its entities itself when it is ready.
        if (!GetCurrentPlayer().Is(out var me))
            return;
        Zone.DeSpawnNetObjectsCaching();
        me.UnregistBuffInfoList([.. GetMyCharInfo()._MyNetObjectInfo._buffList.Select(buff => buff._buffInfo.buff_serial_id)], null);
        me.RegistBuffInfoList(state.player_buff_list, state.player_stat_list);
        if (state.player_state != CREATURE_STATE.DEAD)
        {
            // Windows stay open after a short disconnect. Only a cutscene is closed, since the server may have missed its end.
            Screen.CloseScene();
            Records.Changed(eRecord.All);
            if (state.player_coordinate != null)
                me.SetEntityPosImmediately(Convert_CoordinateInfo(state.player_coordinate, me));
            if (!me.IsDead() && me.GetFSMState() != eAIEntityState.Idle)
                me.MyPlayerController.FSM_ChangeState(eAIEntityState.Idle, 0);
        }
        GameUtil.CreateSyncObjectList(state.sync_object_list_info, eNetSyncType.Visible);
        MyDungeon.Resume(state);
        Records.Changed(eRecord.Run);
        foreach (var trigger in state.dungeon_trigger_state_list)
            TriggerMgr.instance.Reconnect_TriggerActive(trigger);
        if (state.player_state == CREATURE_STATE.DEAD && !me.IsDead())
            Fall(0);
        if (state.player_state != CREATURE_STATE.DEAD && me.IsDead())
            Rise(me.Pos, state.player_stat_list);
        AutoPlayMgr.instance.RestoreCurrentMode();
    }
}

public partial interface IScreen
{
    /// <summary>Covers the screen until the server says that my hero is in the zone.</summary>
    void Cover(bool isCovered);
    void ShowZoneName();

    /// <summary>Closes a cutscene whose end the server may have missed.</summary>
    void CloseScene();

    /// <summary>My hero has entered a zone: closes all windows and resets the main screen.</summary>
    void Enter();
}

public enum eEnterZoneType
{
    EnterChar,
    WarpZone,
    MoveZone,
}
