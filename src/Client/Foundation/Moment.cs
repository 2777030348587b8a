namespace Vandor.Client;

/// <summary>What takes up the player's screen. Several may hold at once; the first of them names the moment.</summary>
public enum eMoment
{
    Loading,
    Film,
    Flight,
    Picture,
    Talk,
    Popup,
    Window,
    Menu,
    Fight,
    Play,
}

/// <summary>What a moment may leave to the player, or to whoever wants something of him.</summary>
[Flags]
public enum eAllowed
{
    None = 0,

    /// <summary>Walking, and turning the view by a pad.</summary>
    WalkKeys = 1 << 0,

    /// <summary>Opening windows by their keys.</summary>
    MenuKeys = 1 << 1,

    /// <summary>Everything else that keys make the hero do: skills, rolling, potions, auto play.</summary>
    AutoKeys = 1 << 2,

    /// <summary>Beginning to write in the chat.</summary>
    ChatKeys = 1 << 3,

    /// <summary>Leaving windows, or the world. An open popup takes that key for itself.</summary>
    BackKey = 1 << 4,

    /// <summary>Clicks into the world.</summary>
    Clicks = 1 << 5,

    /// <summary>Names and rings in the air.</summary>
    Names = 1 << 6,

    /// <summary>Exclamation marks over people.</summary>
    Marks = 1 << 7,

    /// <summary>Banners that tell something and go by themselves.</summary>
    Notices = 1 << 8,

    /// <summary>Questions of other players.</summary>
    Invitations = 1 << 9,

    /// <summary>The offer to put on something better.</summary>
    Finds = 1 << 10,

    /// <summary>Popups that were closed before the player had what they owe him.</summary>
    Debts = 1 << 11,

    /// <summary>Going dark by itself when nobody touches anything.</summary>
    PowerSaving = 1 << 12,
}

/// <summary>
/// The one place that knows what the moment is, and what it allows. Whatever holds at the same time counts together: over an open window a
/// popup allows no more than the window does.
/// </summary>
public static class Moment
{
    const eAllowed Keys = eAllowed.WalkKeys | eAllowed.MenuKeys | eAllowed.AutoKeys | eAllowed.ChatKeys,
        Everything = (eAllowed)(((int)eAllowed.PowerSaving << 1) - 1);

    static eAllowed TableOf(eMoment moment) =>
        moment switch
        {
            eMoment.Loading => eAllowed.BackKey | eAllowed.Names | eAllowed.Marks,
            eMoment.Film or eMoment.Flight => eAllowed.None,
            eMoment.Picture => eAllowed.BackKey | eAllowed.Names,
            eMoment.Talk => eAllowed.BackKey | eAllowed.Marks,
            eMoment.Popup => Everything & ~(eAllowed.MenuKeys | eAllowed.ChatKeys | eAllowed.Finds),
            eMoment.Window => Everything & ~(eAllowed.WalkKeys | eAllowed.AutoKeys | eAllowed.ChatKeys | eAllowed.Names | eAllowed.Finds),
            _ => Everything,
        };

    static int _frame = -1,
        _holding;
    static eAllowed _allowed;
    static eMoment _now;

    static void ResetStatics() => (_frame, _holding, _allowed, _now) = (-1, 0, default, default);

    public static eMoment Now
    {
        get
        {
            Work();
            return _now;
        }
    }

    /// <summary>Whether it holds, perhaps behind something that counts for more.</summary>
    public static bool Holds(eMoment moment)
    {
        Work();
        return (_holding & 1 << (int)moment) != 0;
    }

    /// <summary>A window or a popup takes the middle of the screen.</summary>
    public static bool IsCovered => Holds(eMoment.Window) || Holds(eMoment.Popup);

    /// <summary>Something asks him, and takes his keys for the answer.</summary>
    public static bool IsAsked => Screen.TakesKeys;

    /// <summary>Whoever taps through a talk often taps once more.</summary>
    public static bool HasJustTalked => Screen.HasJustTalked;

    public static bool IsLesson => Screen.IsLesson;

    public static bool Allows(eAllowed what)
    {
        Work();
        return (_allowed & what) == what && ((what & Keys) == 0 || !IsTyping);
    }

    /// <summary>Something that makes a moment has begun or ended: the next question finds out anew, in this very frame.</summary>
    public static void Changed() => _frame = -1;

    static void Work()
    {
        if (_frame == Clock.Frame)
            return;
        _frame = Clock.Frame;
        _holding = Screen.Moments | 1 << (int)eMoment.Play;
        Hold(eMoment.Loading, !Globals.isEnteredZone || LoadingUIMgr.IsCreated() && LoadingUIMgr.instance._isLoading);
        Hold(eMoment.Film, CutSceneUIMgr.mIsCutScene);
        Hold(eMoment.Flight, CutSceneUIMgr.IsInFlight);
        Hold(eMoment.Fight, GetCurrentPlayer().Is(out var me) && me.MyPlayerController.IsFighting);
        (_now, _allowed) = (eMoment.Play, Everything);
        for (var moment = eMoment.Play; moment >= eMoment.Loading; moment--)
            if ((_holding & 1 << (int)moment) != 0)
                (_now, _allowed) = (moment, _allowed & TableOf(moment));
    }

    static void Hold(eMoment moment, bool holds) => _holding |= holds ? 1 << (int)moment : 0;

    static bool IsTyping => TextInput.AnyFocused || IsAsked;
}

public partial interface IScreen
{
    /// <summary>What windows, popups and the menu make of the moment: a bit for each <see cref="eMoment"/>.</summary>
    int Moments { get; }
    bool TakesKeys { get; }
    bool HasJustTalked { get; }
    bool IsLesson { get; }
}
