namespace Vandor.Client;

/// <summary>The party that the character is in.</summary>
public static partial class ConstParty
{
    public enum PartyState { NONE, FIND_DUNGEON, FIND_PARTY }

    public static bool IsPartyLeaderCastMove
    {
        get => ConstUtil.GetMyCharInfo()._IsPartyLeaderCastMove;
        set => ConstUtil.GetMyCharInfo()._IsPartyLeaderCastMove = value;
    }

    public static void ResetPartyInfo() => ConstUtil.GetMyCharInfo().ResetPartyInfo();
}
