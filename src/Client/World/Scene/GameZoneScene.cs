namespace Vandor.Client;

/// <summary>
/// The zone's own controller: brings the player into a loaded level and hands each message of the zone to whoever it is about, in the
/// order they came and only while the zone is ready for them.
/// </summary>
public sealed partial class GameZoneScene : EventBehaviour
{
    const double FrameBudget = 0.006;

    readonly Dictionary<MessageType, Action<Record>> _handlers = [];
    readonly HashSet<MessageType> _failed = [];

    public static GameZoneScene instance { get; private set; }
    static void ResetStatics() => instance = null;

    static FullCharInfo My => ConstUtil.GetMyCharInfo();
    static BasePlayer Me => ConstUtil.GetCurrentPlayer();

    void On<T>(MessageType type, Action<T> handler) where T : Record => _handlers[type] = packet => handler((T)packet);

    protected override void OnCreated()
    {
        base.OnCreated();
        instance = this;
        Globals.mGameZoneScene = Owner;
        _ = GameZoneScenePacketMgr.instance;
        // The zone's managers outlive its levels: they hang here.
        var managers = new SceneObject("Manager - Volatile", Transform);
        Owner.GetOrAdd<SpawnerMgr>();
        MyJoystickMgr.instance.SetParent(managers);
        MyNavMgr.instance.SetParent(managers);
        AutoPlayMgr.instance.SetParent(managers);
        AutoPlayUtil.instance.SetParent(managers);
        _ = QuestMgr.instance;
        ListenToObjects();
        ListenToFights();
        ListenToGrowth();
        ListenToRecord();
        ListenToCompanions();
    }

    protected override void OnUpdate()
    {
        if (!Globals.isLockPacket || !GameZoneScenePacketMgr.IsCreated()) return;
        // Newcomers come one a frame, beside what there is to tell.
        Zone.mSyncObjectGenerageMgr.GenerateOneSyncObj();
        var until = Clock.Real + FrameBudget;
        var waiting = GameZoneScenePacketMgr.instance.mGameZonePacketList;
        while (Globals.isLockPacket && Clock.Real < until && waiting.TryDequeue(out var message)) Handle(message.msgType, message.body);
    }

    /// <summary>One message that can't be handled must not stop the game; it is told once of each kind.</summary>
    public void Handle(MessageType type, Record body)
    {
        if (!_handlers.TryGetValue(type, out var handler)) { GLog.Log($"{type} has no place here yet"); return; }
        try { handler(body); }
        catch (Exception error) when (error is not OutOfMemoryException)
        {
            if (_failed.Add(type)) GLog.LogError($"{type}: {error}");
        }
    }

    public override bool OnReceiveEvent(string eventName, object[] parameter)
    {
        switch (eventName)
        {
            case "EnteredZoneByEnterChar": Enter(); break;
            case "Resync" when parameter is [PACKET_ACK_RECONNECT state]: Resync(state); break;
            default: return false;
        }
        return true;
    }

    // ---- Coming in

    void Enter()
    {
        (Globals.isEnteredZone, Globals.isReconnect) = (false, false);
        LeaveOldZone();
        My.SetZoneData(My._zoneId);
        if (Pad != null) Pad.SetCurrentZoneInfo(My._zoneId);
        if (GameUtilCore.CreateMyPlayer(My) == null) { ReConnectUIMgr.instance.LoginSceneChange(); return; }
        if (Resources.Load<byte[]>("disposedata", ConstDungeon.GetZoneDisposeFileName(My._zoneId)) is { } file)
        {
            try { Place(Placement.Read(file, My.mZoneData.Prefab)); }
            catch (InvalidDataException error) { GLog.LogError($"The placement of zone {My._zoneId}: {error.Message}"); }
        }
        ShowLight();
        ZoneCameraCore.instance.SetOwnerEntity(Me);
        ZoneCameraCore.instance.ResetToBackView(0);
        ZoneCameraCore.instance.HideMap(false);
        ZoneCameraCore.instance.NewZoneCameraSet();
        SoundMgr.instance.PlayBGM(My.mZoneData.BundleNameBgm, My.mZoneData.Bgm, true, 1.5f);
        Globals.isLockPacket = true;
        if (Pad != null) Pad.Refresh();
        GamePacket.instance.SendReq_SyncObjectList(My._zoneId);
    }

    static void LeaveOldZone()
    {
        Zone.mSyncObjectGenerageMgr.Clear();
        Zone.CleanUp();
        LocalObjectMgr.instance.ClearAll();
        SpawnerMgr.instance.SpawnZoneInit();
        BattleInfoMgr.instance.SetLevelRoot();
        BattleInfoMgr.instance._isSafetyZone = false;
    }

    static void ShowLight()
    {
        if (GExcelTableMgr.ZoneSettingTable.TryGetData(My._zoneId) is not { } row) return;
        Environment3D.Sun = Shade(row.DirectionalLight_RGB) * row.DirectionalLight;
        Environment3D.Ambient = Shade(row.AmbientLightChar_RGB) * row.AmbientLightChar;
        Environment3D.SkyHorizon = Shade(row.CameraBackground_RGB);
        Environment3D.FogColor = Shade(row.Fog_RGB);
        (Environment3D.FogStart, Environment3D.FogEnd) = (row.Fog_Start, row.Fog_End);
        if (Camera.Main is var camera && camera != null && row.ClippingPlanes_Far > row.ClippingPlanes_Near) (camera.Near, camera.Far) = (row.ClippingPlanes_Near, row.ClippingPlanes_Far);
    }

    static Color Shade(string text) => text.Split(',') is [var r, var g, var b] && int.TryParse(r, out var red) && int.TryParse(g, out var green) && int.TryParse(b, out var blue)
        ? Color.FromBytes(red, green, blue) : Color.White;

    /// <summary>After a cut: the server says how things stand, and everything else is forgotten.</summary>
    void Resync(PACKET_ACK_RECONNECT state)
    {
        if (state.session_state != PACKET_ACK_RECONNECT.SESSION_STATE.SESSION_CHAR_ENTER || Me == null)
        {
            Globals.isReconnect = true;
            GamePacket.instance.SendReq_EnterChar(UserDataMgr.myUserInfo.selectedCharId);
            return;
        }
        Zone.DeSpawnNetObjectsCaching();
        // An answer that was lost must not hold the skills.
        if (Pad != null) Pad.IsSwitchSkillGroup = false;
        Me.RegistStatInfoList(state.player_stat_list, false);
        Me.SetEntityPosImmediately(ConstUtil.Convert_CoordinateInfo(state.player_coordinate));
        GameUtil.CreateSyncObjectList(state.sync_object_list_info, eNetSyncType.Visible);
        if (state.player_state == CREATURE_STATE.DEAD && !Me.IsDead()) Fall();
        if (state.player_state != CREATURE_STATE.DEAD && Me.IsDead()) Rise(Me.Pos, state.player_stat_list);
    }

    /// <summary>A refusal that the player should know of; true when there was one.</summary>
    static bool Refused(int result)
    {
        if (result != 0) GameMsgCore.instance.Show_ErrorMsgBox(result);
        return result != 0;
    }
}
