namespace Vandor.Client;

// The way to its windows.
public static partial class ConstQuest
{
    public static void GoDispatchWindow() => QuestUIWnd.OpenAt(QuestUIWnd.Dispatch);
}
