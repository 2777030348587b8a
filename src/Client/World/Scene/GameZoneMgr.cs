namespace Vandor.Client;

/// <summary>Keeps the number of other players on the screen to what the player chose: who attacked me stays, then friends and party, then chance.</summary>
public sealed class GameZoneMgr : Component
{
    const float SHOW_PLAYER_REFRESH_TIME = 3, Tick = 0.1f;

    readonly List<BasePlayer> mTempShowPlayerList = [], mTempHidePlayerList = [];
    readonly List<BasePlayer>[] mTempPlayerListArray = [[], [], []];
    float mNextBuildTime;

    protected override void OnEnabled() => Repeat(UpdateOptionShowPlayer, 0, Tick);
    protected override void OnDisabled() => Cancel(UpdateOptionShowPlayer);

    /// <summary>One comes and one goes at a time, so that nothing pops.</summary>
    public void UpdateOptionShowPlayer()
    {
        if (Clock.Time >= mNextBuildTime)
        {
            mNextBuildTime = Clock.Time + SHOW_PLAYER_REFRESH_TIME;
            RefreshShowPlayerList();
        }
        Turn(mTempShowPlayerList, off: false);
        Turn(mTempHidePlayerList, off: true);
    }

    static void Turn(List<BasePlayer> players, bool off)
    {
        while (players.Count > 0)
        {
            var player = players[^1];
            players.RemoveAt(players.Count - 1);
            if (player == null || player.mIsOptionShowOffEntity == off) continue;
            player.SetOptionShowOffPlayer(off);
            return;
        }
    }

    public void RefreshShowPlayerList()
    {
        mTempShowPlayerList.Clear();
        mTempHidePlayerList.Clear();
        if (ConstUtil.GetCurrentPlayer() == null) return;
        var (most, my, count) = (ConstUtil.GetOptionShowPlayerMax(), ConstUtil.GetMyCharInfo(), 0);
        foreach (var group in mTempPlayerListArray) group.Clear();
        foreach (var entity in NetObjectMgr.instance.objectCaching)
        {
            if (!entity.Is(out BasePlayer player) || player._isMyAvatar) continue;
            count++;
            var charId = player._charId;
            mTempPlayerListArray[my.IsPreemptiveAttackerCharId(charId) ? 0 : my.IsMyFriendCharId(charId) || my.IsMyPartyMemberCharId(charId) ? 1 : 2].Add(player);
        }
        foreach (var group in mTempPlayerListArray)
        {
            if (count >= most && mTempShowPlayerList.Count + group.Count > most) GUtilCore.ShuffleList(group);
            foreach (var player in group)
                if (count < most) player.SetOptionShowOffPlayer(false);
                else (mTempShowPlayerList.Count < most ? mTempShowPlayerList : mTempHidePlayerList).Add(player);
        }
    }
}
