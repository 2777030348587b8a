namespace Vandor.Client;

/// <summary>State of the player's screen: what occupies it, for example a film, a dialogue or a window. Several states can apply at once;
/// the first in this list counts as the current one.</summary>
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

    /// <summary>A popup beside the hero, with which the player goes on playing.</summary>
    SidePopup,
    Fight,
    Play,
}

/// <summary>Actions and displays that a moment can allow or block.</summary>
[Flags]
public enum eAllowed
{
    None = 0,

    /// <summary>Moving the hero, and turning the camera with a gamepad.</summary>
    WalkKeys = 1 << 0,

    /// <summary>Opening windows with keys.</summary>
    MenuKeys = 1 << 1,

    /// <summary>All other keys for the hero: skills, rolling, potions, auto play.</summary>
    AutoKeys = 1 << 2,

    /// <summary>Starting to type in the chat.</summary>
    ChatKeys = 1 << 3,

    /// <summary>Closing windows or leaving the world with the back key. An open popup handles the key first.</summary>
    BackKey = 1 << 4,

    /// <summary>Clicks on objects in the world.</summary>
    Clicks = 1 << 5,

    /// <summary>Name plates and target rings.</summary>
    Names = 1 << 6,

    /// <summary>Quest marks above NPCs.</summary>
    Marks = 1 << 7,

    /// <summary>Notices that disappear by themselves.</summary>
    Notices = 1 << 8,

    /// <summary>Questions from other players.</summary>
    Invitations = 1 << 9,

    /// <summary>Votes on entering a dungeon. They end soon, and without the player's answer he misses what he was waiting for.</summary>
    Votes = 1 << 10,

    /// <summary>Offers to equip a better item.</summary>
    Finds = 1 << 11,

    /// <summary>Reopening popups that were closed before the player had received what they offer.</summary>
    Debts = 1 << 12,

    /// <summary>Starting the power saving mode when there is no input.</summary>
    PowerSaving = 1 << 13,
}

/// <summary>Says what occupies the screen now and what is allowed. If several moments apply, only what all of them allow is allowed: a
/// popup above a window allows no more than the window.</summary>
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
            eMoment.Talk => eAllowed.BackKey | eAllowed.Votes,
            eMoment.Popup => Everything & ~(eAllowed.MenuKeys | eAllowed.ChatKeys | eAllowed.Finds),
            eMoment.Window => Everything & ~(eAllowed.WalkKeys | eAllowed.AutoKeys | eAllowed.ChatKeys | eAllowed.Names | eAllowed.Finds),
            eMoment.SidePopup => Everything & ~eAllowed.Finds,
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

    /// <summary>Whether a moment applies, even if another one takes precedence.</summary>
    public static bool Holds(eMoment moment)
    {
        Work();
        return (_holding & 1 << (int)moment) != 0;
    }

    /// <summary>Whether a window or popup covers the middle of the screen.</summary>
    public static bool IsCovered => Holds(eMoment.Window) || Holds(eMoment.Popup);

    /// <summary>Whether an open question uses the keys for its answer.</summary>
    public static bool IsAsked => Screen.TakesKeys;

    /// <summary>Whether a dialogue or cutscene has just ended. The player may still be clicking to continue or skip it.</summary>
    public static bool HasJustTalked => Screen.HasJustTalked;

    public static bool IsLesson => Screen.IsLesson;

    public static bool Allows(eAllowed what)
    {
        Work();
        return (_allowed & what) == what && ((what & Keys) == 0 || !IsTyping);
    }

    /// <summary>Must be called when a moment begins or ends, so that the state is updated within the same frame.</summary>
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
        // The player sees neither what his keys would do nor an offer, which would close again before he is back.
        if (PowerSavingMgr.IsSaving)
            _allowed &= ~(Keys | eAllowed.Finds);
    }

    static void Hold(eMoment moment, bool holds) => _holding |= holds ? 1 << (int)moment : 0;

    static bool IsTyping => TextInput.AnyFocused || IsAsked;
}

public partial interface IScreen
{
    /// <summary>Moments caused by windows, popups and the menu: one bit for each <see cref="eMoment"/>.</summary>
    int Moments { get; }
    bool TakesKeys { get; }
    bool HasJustTalked { get; }
    bool IsLesson { get; }
}
