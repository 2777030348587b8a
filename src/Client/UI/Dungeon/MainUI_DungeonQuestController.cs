/*
 * Connects the dungeon panel to the game: it has the panel redrawn when the run or zone records
 * change, and turns clicks into auto play or an exit. Other classes reach the panel through the
 * static instance.
 */
namespace Vandor.Client;

/// <summary>Component of the dungeon panel at the side of the main screen; handles its clicks.</summary>
public sealed class MainUI_DungeonQuestController : Component
{
    public MainUI_DungeonQuestNotify notify;

    public static MainUI_DungeonQuestController instance { get; private set; }

    static void ResetStatics() => instance = null;

    public MainUI_DungeonQuestNotify _dungeonQuestNotify => notify;

    protected override void OnCreated()
    {
        instance = this;
        Redraw.With(this, eRecord.Run | eRecord.Zone, notify.Refresh);
    }

    protected override void OnDestroyed()
    {
        // Cleared only by its owner, so that a newer panel which has already registered stays.
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    [Callable]
    public void OnClick_Select() => MainUIWnd.instance.SetAutoPlay(!BattleInfoMgr.instance.IsAutoPlay(), false);

    [Callable]
    public void OnClick_DungeonCommonExit() => DungeonUIWnd.DungeonExit();
}
