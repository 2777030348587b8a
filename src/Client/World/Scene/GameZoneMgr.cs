namespace Vandor.Client;

/// <summary>Manager that hides other heroes beyond the number in the settings. Heroes who attacked mine stay visible first, then friends
/// and party members, then the rest. It also keeps asking the server for the position of a wanted hero that the player hunts.</summary>
public sealed class GameZoneMgr : MonoSingletonDestroyOnLoad<GameZoneMgr>
{
    const float SHOW_PLAYER_REFRESH_TIME = 3,
        Tick = 0.1f,
        AskAgain = 5,
        Caught = 3;

    readonly List<long> mTempShowPlayerIdList = [],
        mTempHidePlayerIdList = [];
    readonly List<BasePlayer>[] mTempPlayerListArray =
    [
        [],
        [],
        [],
    ];
    double mLastShowPlayerIdBuildTime;
    long _hunted;

    protected override void OnEnabled() => Repeat(UpdateOptionShowPlayer, 0, Tick);

    protected override void OnDisabled() => CancelAll();

    // ---- Number of visible heroes

    /// <summary>Shows one hero and hides one in each call, so that a crowd doesn't appear or vanish at once.</summary>
    public void UpdateOptionShowPlayer()
    {
        if (Clock.Time >= mLastShowPlayerIdBuildTime)
        {
            mLastShowPlayerIdBuildTime = Clock.Time + SHOW_PLAYER_REFRESH_TIME;
            RefreshShowPlayerList();
        }
        Turn(mTempShowPlayerIdList, off: false);
        Turn(mTempHidePlayerIdList, off: true);
    }

    static void Turn(List<long> players, bool off)
    {
        while (players.Count > 0)
        {
            var id = players[^1];
            players.RemoveAt(players.Count - 1);
            if (
                !NetObjectMgr.instance.IsValidData(id)
                || !NetObjectMgr.instance.GetPlayerByObjectId(id).Is(out var player)
                || player.mIsOptionShowOffEntity == off
            )
                continue;
            player.SetOptionShowOffPlayer(off);
            return;
        }
    }

    public void RefreshShowPlayerList()
    {
        if (GetCurrentPlayer() == null)
            return;
        mTempShowPlayerIdList.Clear();
        mTempHidePlayerIdList.Clear();
        var (most, count) = (GetOptionShowPlayerMax(), NetObjectMgr.instance.GetOtherPlayerCount());
        foreach (var entity in NetObjectMgr.instance.objectCaching)
        {
            if (entity._objectType != eNetObjectType.OtherPlayerCharacter || !entity.Is(out BasePlayer player))
                continue;
            if (count < most)
                player.SetOptionShowOffPlayer(false);
            else if (player._objectId >= 1)
                mTempPlayerListArray[GroupOf(player._charId)].Add(player);
        }
        foreach (var group in mTempPlayerListArray)
        {
            // Visible heroes stay visible: otherwise some would vanish and others appear before the player's eyes all the time.
            if (mTempShowPlayerIdList.Count < most && mTempShowPlayerIdList.Count + group.Count > most)
                group.Sort(static (a, b) => a.mIsOptionShowOffEntity.CompareTo(b.mIsOptionShowOffEntity));
            foreach (var player in group)
                (mTempShowPlayerIdList.Count < most ? mTempShowPlayerIdList : mTempHidePlayerIdList).Add(player._objectId);
            group.Clear();
        }
    }

    static int GroupOf(long charId) =>
        GetMyCharInfo().IsPreemptiveAttackerCharId(charId) ? 0
        : GetMyCharInfo().IsMyFriendCharId(charId) || GetMyCharInfo().IsMyPartyMemberCharId(charId) ? 1
        : 2;

    // ---- Hunting a wanted hero

    /// <summary>Handles the position of a wanted hero, to which auto play now leads. Asks again later unless he is reached.</summary>
    public void SetInfoWantedChase(PACKET_ACK_CHASE_WANTED_COORDINATE pkt)
    {
        if (pkt.char_id < 1 || !GetMyCharInfo()._wantedCharInfoList.Exists(wanted => wanted.char_basic_info?.char_id == pkt.char_id))
            return;
        if (
            GUtilCore.IsPhaseChange()
            || GExcelTableMgr.ZoneInstanceTable.TryGetData(GetMyCharInfo()._zoneId) != null
            || GExcelTableMgr.ZoneInstanceTable.TryGetData(pkt.zone_id) != null
            || ConstDungeon.IsEliteDungeon()
        )
        {
            GLog.Log("My Character IsPhase or InstanceDungeon and PartyMember InstanceDungeon");
            return;
        }
        if (pkt.zone_instance_id < 0)
            return;
        var goal = AutoPlayMgr.instance.refrenceCommand;
        if (GetMyCharInfo()._zoneId == goal.targetZoneId && GetDistanceNoY(GetCurrentPlayerPos(), goal.targetPos) < Caught)
            ClearWantedChase();
        else
            SetWantedChaseContinue(pkt.char_id);
    }

    /// <summary>Schedules the next request for the wanted hero's position. At most one is scheduled at a time.</summary>
    public void SetWantedChaseContinue(long charId)
    {
        ClearWantedChase();
        _hunted = charId;
        Delay(CheckWantedChase, AskAgain);
    }

    void CheckWantedChase() => GamePacket.instance.SendReq_ChaseWanted_Coordinate(_hunted, true);

    /// <summary>Whether the player still hunts this hero.</summary>
    public bool IsHunting(long charId) => _hunted == charId;

    public void ClearWantedChase()
    {
        _hunted = 0;
        Cancel(CheckWantedChase);
    }
}
