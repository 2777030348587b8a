namespace Vandor.Client;

/// <summary>Entry of the <see cref="ScreenQueue"/>: something that needs the middle of the screen for a while.</summary>
public abstract class ScreenEntry
{
    /// <summary>Kind of the entry. Only one entry of each kind is shown at a time.</summary>
    public abstract eAllowed Kind { get; }

    /// <summary>Permission that the entry needs: it isn't shown while a dialogue, cutscene or the like refuses this.</summary>
    public virtual eAllowed Needs => Kind;

    /// <summary>Real time after which an entry that hasn't been shown is dropped.</summary>
    public double WaitsUntil { get; init; } = double.PositiveInfinity;

    /// <summary>False once the entry's subject no longer exists: it is then removed from the queue without <see cref="RunOut"/>.</summary>
    public virtual bool Lasts => true;

    /// <summary>Whether the entry must not be shown now although the moment allows it, because it would cover something.</summary>
    public virtual bool IsHeldBack => false;

    public abstract void Show();

    /// <summary>Whether the entry is still on the screen.</summary>
    public abstract bool IsShown { get; }

    /// <summary>Called when a dialogue, cutscene or the like now forbids this entry. Return true if the entry was hidden and has to
    /// be shown again later.</summary>
    public virtual bool Withdraw() => false;

    /// <summary>Called when the entry was dropped because <see cref="WaitsUntil"/> has passed.</summary>
    public virtual void RunOut() { }
}

/// <summary>Queue for notices, invitations and offers to equip something better. One entry of each kind is shown at a time; the others
/// wait, also while a dialogue or cutscene is running.</summary>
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

    /// <summary>Adds an entry and shows it at once if possible.</summary>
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

    /// <summary>Removes waiting entries. Entries already shown have to close themselves.</summary>
    public static void Drop(Predicate<ScreenEntry> which) => Waiting.RemoveAll(which);

    /// <summary>Updates the queue. Called each frame, and whenever an entry is added or closed.</summary>
    public static void Run()
    {
        // An entry may add the next one while it is being shown.
        if (_running || Waiting.Count + Shown.Count == 0)
            return;
        _running = true;
        try
        {
            TakeAway();
            foreach (var kind in Kinds)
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
            else if ((!Moment.Allows(Shown[i].Needs) || Shown[i].IsHeldBack) && Shown[i].Withdraw())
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
            if (entry.Kind == kind && Moment.Allows(entry.Needs) && !entry.IsHeldBack)
                return entry;
        return null;
    }
}
