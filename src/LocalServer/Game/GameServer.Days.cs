namespace Vandor.LocalServer;

// What begins anew each day also does so for those who play at midnight. A feature says in its Route method what that is for one of them.
public sealed partial class GameServer
{
    readonly List<Action<Player>> _dayTurned = [];
    long _today = DayOf(Stamp);

    void RouteDays() => _game.Loop.Every(5, () => TurnDay(DayOf(Stamp)));

    void TurnDay(long day)
    {
        if (day == _today)
            return;
        _today = day;
        foreach (var player in Playing.ToArray())
        foreach (var turned in _dayTurned)
            turned(player);
    }
}
