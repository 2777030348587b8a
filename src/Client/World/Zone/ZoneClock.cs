namespace Vandor.Client;

/// <summary>Component for everything in a zone that depends on time alone and must go on whatever window is open.</summary>
[UpdateOrder(-80)]
public sealed class ZoneClock : Component
{
    DateTime _day;

    protected override void OnEnabled() => Repeat(EverySecond, 1, 1);

    protected override void OnDisabled() => CancelAll();

    protected override void OnUpdate()
    {
        if (!Globals.isEnteredZone || Globals.isReconnect)
            return;
        MyDungeon.Step();
        Gathering.Step();
        Riding.Step();
    }

    void EverySecond()
    {
        if (!Globals.isEnteredZone || Globals.isReconnect)
            return;
        MemberJourney.CheckPartyPos();
        MyDungeon.TellRespawn();
        ConstDungeon.SetCrystalMineRemainTime();
        ConstGuild.SetGuildWarApplicationNotice();
        ConstGuild.SetGuildWarStartNotice();
        var today = GTimeMgr.GetNow_Server().Date;
        if (_day != today)
            Screen.ShowQuestMarks(); // daily quests are offered again
        _day = today;
    }
}
