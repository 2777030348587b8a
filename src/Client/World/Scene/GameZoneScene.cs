using System.Reflection;

namespace Vandor.Client;

/// <summary>Controller of the zone: brings my hero into a loaded level, and calls the handler of each packet in the order of arrival, as
/// long as the zone is ready for them.</summary>
public sealed partial class GameZoneScene : EventBehaviour
{
    readonly Dictionary<MessageType, Action<Record>> mNetRecvPackets = [];
    readonly HashSet<(MessageType, string)> _told = [];

    public static GameZoneScene instance { get; private set; }

    static void ResetStatics() => instance = null;

    static NetObjectMgr Zone => NetObjectMgr.instance;

    protected override void OnCreated()
    {
        base.OnCreated();
        instance = this;
        Globals.isEnteredZone = false;
        Globals.mGameZoneScene = Owner;
        _ = GameZoneScenePacketMgr.instance;
        // These managers must outlive the level, so they are children of this object.
        var managers = new SceneObject("Manager - Volatile", Transform);
        Owner.GetOrAdd<SpawnerMgr>();
        MyJoystickMgr.instance.SetParent(managers);
        MyNavMgr.instance.SetParent(managers);
        AutoPlayMgr.instance.SetParent(managers);
        AutoPlayUtil.instance.SetParent(managers);
        ZoneDisposeDataMgr.instance.SetParent(managers);
        Owner.GetOrAdd<AutoCare>();
        Owner.GetOrAdd<AutoUseItemMgr>();
        Owner.GetOrAdd<ZoneClock>();
        RegisterNetRecvPackets();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        StartRoutine(CustomUpdate());
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        CheckTimerStop();
        StopAllRoutines();
    }

    // ---- Packets

    /// <summary>Registers each method whose name starts with Recv as the handler of the packet type that it takes.</summary>
    void RegisterNetRecvPackets()
    {
        var bind = typeof(GameZoneScene).GetMethod(nameof(Bind), BindingFlags.NonPublic | BindingFlags.Instance);
        foreach (
            var method in typeof(GameZoneScene).GetMethods(
                BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly
            )
        )
            if (
                method.Name.StartsWith("Recv")
                && method.GetParameters() is [{ ParameterType: var record }]
                && MessageTable.TypeOf(record) is { } type
            )
                mNetRecvPackets.Add(type, (Action<Record>)bind.MakeGenericMethod(record).Invoke(this, [method]));
    }

    Action<Record> Bind<T>(MethodInfo method)
        where T : Record
    {
        var handler = method.CreateDelegate<Action<T>>(method.IsStatic ? null : this);
        return packet => handler((T)packet);
    }

    /// <summary>Creates announced entities first, one in each frame, and then handles packets. If only a few are waiting, all are handled
    /// in one frame, otherwise only a part, so that a flood doesn't slow the frame down.</summary>
    IEnumerator CustomUpdate()
    {
        var waiting = GameZoneScenePacketMgr.instance.mGameZonePacketList;
        while (true)
        {
            yield return null;
            if (Globals._eSceneType != Globals.eSCENE_TYPE.GAMEZONE_SCENE || !Globals.isLockPacket)
                continue;
            TellNextRace();
            for (var left = Budget(waiting.Count); left >= 0 && Globals.isLockPacket; left--)
            {
                if (Zone.mSyncObjectGenerageMgr.Count > 0)
                {
                    Zone.mSyncObjectGenerageMgr.GenerateOneSyncObj();
                    break;
                }
                if (left > 0 && waiting.TryDequeue(out var message))
                    Handle(message.msgType, message.body);
            }
        }
    }

    public static int Budget(int waiting) =>
        waiting switch
        {
            < 10 => waiting,
            <= 100 => 10,
            _ => (int)(waiting * 0.16f),
        };

    public bool Hears(MessageType type) => mNetRecvPackets.ContainsKey(type);

    /// <summary>Handles a packet. An error in it must not stop the client, and each kind of error is logged only once.</summary>
    public bool Handle(MessageType type, Record body)
    {
        Unanswered.Answer(type);
        if (!mNetRecvPackets.TryGetValue(type, out var handler))
        {
            if (_told.Add((type, "")))
                GLog.MustLog("GameZoneScene:리시브함수 없슴:" + type);
            return false;
        }
        try
        {
            handler(body);
        }
        catch (Exception error) when (error is not OutOfMemoryException)
        {
            // The same error may come with every packet, so log it once. A different one is logged again.
            if (_told.Add((type, error.GetType() + error.StackTrace)))
                GLog.LogError($"{type}: {error}");
        }
        if (MayShow(body))
            Records.Changed();
        return true;
    }

    /// <summary>Whether open windows may have to refresh after this packet. Any packet may change them, except these: they arrive all the
    /// time, and only the world and the main screen show what they change.</summary>
    static bool MayShow(Record message) =>
        message switch
        {
            // Entities that appear, disappear and move: in a crowd this never stops.
            PACKET_ACK_SYNC_OBJECT_LIST
            or PACKET_ACK_VISIBLE_OBJECT
            or PACKET_ACK_INVISIBLE_OBJECT
            or PACKET_NTF_OBJECT_SPAWN
            or PACKET_NTF_SYNC_OBJECT_MOVEMENT_UPDATE
            or PACKET_NTF_MOVE_TO_GOAL_COORDINATE
            or PACKET_NTF_MOVE_STOP
            or PACKET_NTF_JUMP
            or PACKET_NTF_COMMON_ACTION
            or PACKET_NTF_WARP_POSITION
            or PACKET_NTF_CAST_MOVE_INSTANCE
            or PACKET_NTF_EXECUTE_MOVE_INSTANCE
            or PACKET_NTF_CANCEL_MOVE_INSTANCE => false,
            // Looks, stats and deaths of others. Windows about another hero keep showing what was sent when they were opened.
            PACKET_NTF_OBJECT_STAT
            or PACKET_NTF_OBJECT_GRADE
            or PACKET_NTF_OBJECT_DEAD
            or PACKET_NTF_OBJECT_PARTY
            or PACKET_NTF_OBJECT_GUILD
            or PACKET_NTF_REVIVE
            or PACKET_NTF_CHAR_LOOK
            or PACKET_NTF_CHAR_PK_SYSTEM
            or PACKET_NFT_RENAME_CHAR_BY_ITEM
            or PACKET_NTF_ATTACH_EQUIPMENT_ITEM
            or PACKET_NTF_DETACH_EQUIPMENT_ITEM
            or PACKET_NTF_SWAP_EQUIPMENT_ITEM
            or PACKET_NTF_ATTACH_COSTUME_ITEM
            or PACKET_NTF_DETACH_COSTUME_ITEM
            or PACKET_NTF_ATTACH_COLLECTION_ITEM
            or PACKET_NTF_DETACH_COLLECTION_ITEM
            or PACKET_NTF_SELECT_COLLECTION
            or PACKET_NTF_CALL_COLLECTION
            or PACKET_NTF_CALL_COLLECTION_ITEM => false,
            // Skills, and their effects on others. Changes to my hero's record arrive in packets of their own.
            PACKET_NTF_SKILL_CAST
            or PACKET_NTF_SKILL_MOTION
            or PACKET_NTF_SKILL_FIRE
            or PACKET_NTF_STEAL_HP
            or PACKET_NTF_ADD_BUFF
            or PACKET_NTF_UPDATE_BUFF
            or PACKET_NTF_REMOVE_BUFF
            or PACKET_NTF_FIRE_BUFF
            or PACKET_NTF_BOSS_TARGET
            or PACKET_ACK_BOSS_TARGET
            or PACKET_ACK_SKILL_CAST
            or PACKET_ACK_SKILL_MOTION
            or PACKET_ACK_SKILL_FIRE
            or PACKET_ACK_SKILL_COOLTIME
            or PACKET_ACK_SKILL_REDOV
            or PACKET_ACK_STEAL_HP => false,
            // My hero's movement shows in no window.
            PACKET_ACK_MOVE_TO_GOAL_COORDINATE or PACKET_ACK_MOVE_STOP => false,
            // The chat adds its lines itself.
            PACKET_NTF_CHAT or PACKET_ACK_CHAT => false,
            // The progress of a dungeon changes with every hit, and the main screen shows it.
            PACKET_ACK_PROGRESS_DUNGEON_QUEST
            or PACKET_ACK_TEAM_PROGRESS_INFO
            or PACKET_ACK_TEAM_MEMBER_PROGRESS_INFO
            or PACKET_ACK_BATTLE_PROGRESS_INFO => false,
            // Health, mana and the positions of party members change all the time.
            PACKET_ACK_CHAR_STAT mine => !mine.stat_list.TrueForAll(static stat =>
                stat.stat_type is STAT_TYPE.HP or STAT_TYPE.MP or STAT_TYPE.Shield or STAT_TYPE.Rage
            ),
            PACKET_ACK_PARTY_MEMBER_INFO { party_member_info: var member } => member.nameSpecified
                || member.levelSpecified
                || member.mastery_levelSpecified
                || member.zone_idSpecified,
            _ => true,
        };

    /// <summary>Shows the error if the request was refused. Returns true in that case.</summary>
    static bool Refused(int result)
    {
        if (result != 0)
            ShowMsgBox_ErrorPacket(result);
        return result != 0;
    }

    public static void ShowMsgBox_ErrorPacket(int errCode, string addText = "", GameMsgCore.CALLBACK callback = null)
    {
        if (addText.Length > 0)
            GLog.LogError(addText);
        GameMsgCore.instance.Show_ErrorMsgBox(errCode, callback);
    }

    // ---- Helpers for the handlers

    /// <summary>Calls the action for another entity in sight. Not for my hero, whose actions the client has already shown.</summary>
    static void Other(long objectId, Action<BaseAIEntity> act)
    {
        if (!IsMyObjectId(objectId) && Zone.GetAIEntityByObjectId(objectId).Is(out var other))
            act(other);
    }

    static BasePlayer Somebody(long objectId) => IsMyObjectId(objectId) ? null : Zone.GetPlayerByObjectId(objectId);

    static void Notice(string key, params object[] values) => GameMsgCore.Notice(key, values);

    static void Play(string sound) => SoundMgr.instance.PlaySoundEffect(sound);

    /// <summary>Updates my hero's stats, also while he has no entity in the zone.</summary>
    static void TakeStats(List<STAT_INFO> stats, bool isBattlePower)
    {
        if (GetCurrentPlayer() != null)
            GetCurrentPlayer().RegistStatInfoList(stats, isBattlePower);
        else
            GetMyCharInfo()._MyNetObjectInfo.AddStatInfoList(stats);
    }
}
