/*
 * Chooses the colour and contents of the plate above a hero's head. NameColor tests the relations
 * to my hero in order of rank and returns the colour tag that RefreshHUDColor puts before the
 * name. Guild and bounty go straight to _nameHUD and are skipped while there is no plate. After a
 * change of team, party, friends or chaotic type the colour must be refreshed by a call, since
 * nothing here watches that data.
 */
namespace Vandor.Client;

// The hero's name plate: its colour shows friends and enemies; it also shows the guild and the bounty.
public partial class BasePlayer
{
    const string Plain = "[ffffff]",
        Ally = "[01c8ff]",
        Foe = "[d80504]",
        Friend = "[70f38d]",
        Party = "[73d1f7]",
        Attacker = "[cc2af5]",
        Protected = "[ffc100]";

    public override void RefreshHUDColor() => SetNameHUDText(NameColor() + _objectName);

    public override void SetTeamId(int teamId, bool bTeam)
    {
        // The base call comes first because NameColor reads the team.
        base.SetTeamId(teamId, bTeam);
        RefreshHUDColor();
    }

    string NameColor()
    {
        var my = GetMyCharInfo();
        // A team outranks all else: with team 2, a hero is Ally if mine is 2, and Foe if mine is 1
        // or 0, even if he is a friend.
        if (_teamId != 0)
            return _teamId == my._MyNetObjectInfo._teamId ? Ally : Foe;
        if (_netObjectInfo.IsCCOn(eCrowdControlType.PKDefense) && ConstDataMgr._currentZoneInfo._pkRuleType != ePKRuleType.FreePK)
            return Protected;
        if (my._charPreemptiveAttackerList.Contains(_charId))
            return Attacker;
        if (ConstParty.IsParty() && ConstParty.IsMyPartyMember(_charId))
            return Party;
        if (my.IsMyFriendCharId(_charId))
            return Friend;
        return mNetPlayerInfo._chaoticType switch
        {
            CHAOTIC_TYPE.CHAOTIC_RENEGADE => Foe,
            CHAOTIC_TYPE.CHAOTIC_BOUNTYHUNTER => Ally,
            _ => Plain,
        };
    }

    public void RefreshHUDbyGuild(bool isMyCharacter)
    {
        if (_nameHUD == null)
            return;
        if (!isMyCharacter)
        {
            _nameHUD.SetGuildInfo(_charId, mNetPlayerInfo._guildId, mNetPlayerInfo._guildName, mNetPlayerInfo._guildMarkInfo);
            return;
        }
        var guild = GetMyCharInfo()._guildInfo;
        if (GetCurrentGuildID() < 1)
            _nameHUD.SetGuildInfoVisible(false);
        else
            _nameHUD.SetGuildInfo(_charId, guild.guild_basic_info.guild_id, guild.guild_basic_info.guild_name, guild.guild_mark_info);
    }

    public void RefreshBountyCoin()
    {
        if (_nameHUD != null)
            _nameHUD.SetBountyCoin(mNetPlayerInfo._bountyCoin);
    }

    public void RefreshChaoticSystem()
    {
        RefreshBountyCoin();
        RefreshHUDColor();
    }
}
