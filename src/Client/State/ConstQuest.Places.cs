namespace Vandor.Client;

// Objectives that are a place.
public static partial class ConstQuest
{
    /// <summary>I have come where a quest may want me.</summary>
    public static void QuestTriggerEnter(int entityId)
    {
        if (ConstDungeon.IsDungeon(GetCurrentZoneID()))
            MyDungeon.QuestTriggerEnter(entityId);
        else if (MainUI_QuestController.instance != null)
            MainUI_QuestController.instance.QuestTriggerEnter(entityId);
    }
}
