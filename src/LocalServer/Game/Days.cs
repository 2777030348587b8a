namespace Vandor.LocalServer;

/// <summary>What begins anew each day also does so for those who play at midnight.</summary>
sealed class Days : Feature
{
    long _today = DayOf(Stamp);

    public override void Answers() => Loop.Every(5, () => TurnDay(DayOf(Stamp)));

    void TurnDay(long day)
    {
        if (day == _today)
            return;
        _today = day;
        foreach (var player in Playing.ToArray())
        foreach (var feature in Server.All)
            feature.DayTurned(player);
    }
}
