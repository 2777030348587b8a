namespace Vandor.Client;

// Opening the quest window.
public static partial class ConstQuest
{
    public static void GoDispatchWindow() => QuestUIWnd.OpenAt(QuestUIWnd.Dispatch);
}
