namespace Vandor.Client;

/// <summary>Something that wants the middle of the player's screen for a while.</summary>
public abstract class ScreenEntry
{
    /// <summary>The moment must allow this, and one of a kind shows at a time.</summary>
    public abstract eAllowed Kind { get; }

    /// <summary>By the real clock: whoever hasn't had his turn by then never gets it.</summary>
    public double WaitsUntil { get; init; } = double.PositiveInfinity;

    /// <summary>False as soon as what it is about has ended: it goes, and silence means nothing.</summary>
    public virtual bool Lasts => true;

    public abstract void Show();

    /// <summary>Whether it still takes the screen.</summary>
    public abstract bool IsShown { get; }

    /// <summary>The moment no longer allows it. True when it has gone, to be shown again later.</summary>
    public virtual bool Withdraw() => false;

    /// <summary>It has waited in vain: this is what silence means.</summary>
    public virtual void RunOut() { }
}

/// <summary>
/// Notices, invitations and finds take their turns here, one of each kind at a time. Each waits for the moment that suits it.
/// </summary>
public static class ScreenQueue
{
    static readonly eAllowed[] Kinds = [eAllowed.Notices, eAllowed.Invitations, eAllowed.Finds];

    static readonly List<ScreenEntry> Waiting = [],
        Shown = [];
    static bool _running;

    static void ResetStatics() => ForgetHero();

    static void ForgetHero()
    {
        Waiting.Clear();
        Shown.Clear();
        _running = false;
    }

    /// <summary>Shows it at once if nothing speaks against it.</summary>
    public static void Add(ScreenEntry entry)
    {
        Waiting.Add(entry);
        Run();
    }

    public static int CountWaiting(eAllowed kind)
    {
        var count = 0;
        foreach (var entry in Waiting)
            if (entry.Kind == kind)
                count++;
        return count;
    }

    public static bool IsWaiting(Predicate<ScreenEntry> which) => Waiting.Exists(which);

    /// <summary>Nobody wants them any more. What shows closes by itself.</summary>
    public static void Drop(Predicate<ScreenEntry> which) => Waiting.RemoveAll(which);

    /// <summary>Once a frame, and whenever somebody comes or goes.</summary>
    public static void Run()
    {
        // Whoever is shown may bring the next.
        if (_running || Waiting.Count + Shown.Count == 0)
            return;
        _running = true;
        try
        {
            TakeAway();
            foreach (var kind in Kinds)
                if (Moment.Allows(kind))
                    ShowNext(kind);
        }
        finally
        {
            _running = false;
        }
    }

    static void TakeAway()
    {
        for (var i = Shown.Count - 1; i >= 0; i--)
            if (!Shown[i].IsShown)
                Shown.RemoveAt(i);
            else if (!Moment.Allows(Shown[i].Kind) && Shown[i].Withdraw())
            {
                Waiting.Insert(0, Shown[i]);
                Shown.RemoveAt(i);
            }
        Waiting.RemoveAll(static entry => !entry.Lasts);
        for (var i = 0; i < Waiting.Count; i++)
            if (Waiting[i] is var late && late.WaitsUntil <= Clock.Real)
            {
                Waiting.RemoveAt(i--);
                late.RunOut();
            }
    }

    static void ShowNext(eAllowed kind)
    {
        var next = FirstOf(kind);
        if (next == null)
            return;
        foreach (var entry in Shown)
            if (entry.Kind == kind)
                return;
        Waiting.Remove(next);
        Shown.Add(next);
        next.Show();
    }

    static ScreenEntry FirstOf(eAllowed kind)
    {
        foreach (var entry in Waiting)
            if (entry.Kind == kind)
                return entry;
        return null;
    }
}
