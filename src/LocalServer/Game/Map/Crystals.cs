namespace Vandor.LocalServer;

/// <summary>Server feature: the crystal mine. Every half hour one of its crystals, which all look alike, gives a big reward.</summary>
sealed class Crystals : Feature
{
    readonly Belongings _belongings = null!;
    readonly Counts _counts = null!;

    const int ElitesCrystals = 13,
        BigCrystal = 50;
    const double CrystalsEvery = 1800,
        CrystalsReady = 60,
        CrystalsLast = 300,
        OthersFindIt = 240;

    CRYSTAL_MINE_EVENT _crystals = CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_END;
    double _crystalsNext;
    GatherPoint? _bigCrystal;

    DailyCount _gathered = null!;

    public override void Answers()
    {
        _gathered = _counts.Daily("Crystals", "CrystalMine_GatherDailyCount", static (told, count) => told.daily_crystal_mine = count);
        _crystalsNext = NextAnnouncement;
        Loop.Every(1, TurnCrystals);
    }

    /// <summary>When the next event is announced. It begins at a quarter past and a quarter to each hour, also after a restart, since races
    /// and guild wars begin at the other quarters.</summary>
    double NextAnnouncement => Now + CrystalsEvery - CrystalsReady - (Stamp + CrystalsEvery / 2) % CrystalsEvery;

    int CrystalZone => Tables.ZoneEliteDungeonTable.arrayData.FirstOrDefault(row => row.InstanceType == ElitesCrystals)?.ZoneID ?? 0;

    void TurnCrystals()
    {
        if (CrystalZone == 0)
            return;
        // If no player finds the big crystal in time, a bot does.
        if (
            _crystals == CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_BEGIN
            && Now >= _crystalsNext - CrystalsLast + OthersFindIt
            && ZoneOf(CrystalZone).Players.OfType<Person>().FirstOrDefault() is { } finder
        )
            EndCrystals(finder);
        if (Now < _crystalsNext)
            return;
        switch (_crystals)
        {
            case CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_READY:
                var there = ZoneOf(CrystalZone).Gathers;
                _bigCrystal = there.Count > 0 ? there[Random.Next(there.Count)] : null;
                SetCrystals(CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_BEGIN, CrystalsLast);
                break;
            case CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_BEGIN:
                EndCrystals(null);
                break;
            default:
                SetCrystals(CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_READY, CrystalsReady);
                break;
        }
    }

    void SetCrystals(CRYSTAL_MINE_EVENT state, double lasts)
    {
        (_crystals, _crystalsNext) = (state, Now + lasts);
        foreach (var player in Playing)
            TellCrystals(player);
    }

    void EndCrystals(Player? finder)
    {
        _bigCrystal = null;
        (_crystals, _crystalsNext) = (CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_END, NextAnnouncement);
        foreach (var player in Playing)
            TellCrystals(player, finder);
    }

    public void TellCrystals(Player player, Player? finder = null)
    {
        var told = new PACKET_NTF_CRYSTAL_MINE_STATUS { status = _crystals, remain_second = (int)Math.Max(0, _crystalsNext - Now) };
        if (finder is not null)
            told.gather_player_info = Characters.BasicsOf(finder.Character!);
        player.Tell(told);
    }

    public bool MayGatherHere(Player player) => player.Zone!.Id != CrystalZone || _gathered.LeftFor(player.Character!) > 0;

    /// <summary>Adds to the answer whether this was the big crystal, and its reward. Does nothing outside of the mine.</summary>
    public void GatherCrystal(Player player, GatherPoint point, PACKET_ACK_END_GATHER answer)
    {
        if (player.Zone!.Id != CrystalZone)
            return;
        var character = player.Character!;
        _gathered.Add(player);
        if (_crystals != CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_BEGIN)
            return;
        answer.gather_result = point == _bigCrystal;
        if (!answer.gather_result)
            return;
        var found = new List<HeldItem>();
        _belongings.Give(character, [(BlueTolen, BigCrystal)], found);
        answer.item_list.AddRange(found.Select(_belongings.InfoOf));
        EndCrystals(player);
    }
}
