/*
 * Decides which extra commands an NPC offers and carries out the chosen one. IsKnown filters the
 * table rows, Run acts on one of them, and a sub quest goes on to Ask, which sends the accept
 * request only after a yes.
 */
namespace Vandor.Client;

/// <summary>What people offer besides their words: wares, ways, and work. Only what I can take now is offered.</summary>
public static class NpcCommands
{
    /// <summary>
    /// A sub quest needs both its table row and a passed IsSubQuestCheck; types not named here are
    /// left out.
    /// </summary>
    public static bool IsKnown(TData_EntityNpcCommand offer) => (eNpcCommandType)offer.NpcCommandType switch
    {
        eNpcCommandType.ExtraDialog or eNpcCommandType.Shop or eNpcCommandType.WarpByNPC => true,
        eNpcCommandType.SubQuestDialog => GExcelTableMgr.QuestSubTable.TryGetData(offer.Parameter) is { } quest && ConstQuest.IsSubQuestCheck(quest, true),
        _ => false,
    };

    public static void Run(TData_EntityNpcCommand offer)
    {
        // The type decides what Parameter means: a dialog, a shop, a key in QuestSubTable or the
        // destination of a warp.
        switch ((eNpcCommandType)offer.NpcCommandType)
        {
            case eNpcCommandType.ExtraDialog: PopupDialog.Open(offer.Parameter, static () => { }); break;
            case eNpcCommandType.Shop:
                GameUIWndMgr.instance.OpenWindow(eMenuType.Shop, false);
                // The window is opened first, because its instance may not exist before that.
                if (ShopUIWnd.instance != null) ShopUIWnd.instance.ShowShopWindow(offer.Parameter, 0);
                break;
            // Ask is handed over as a callback, so the question belongs to the dialog's course and
            // is not put right here.
            case eNpcCommandType.SubQuestDialog when GExcelTableMgr.QuestSubTable.TryGetData(offer.Parameter) is { } quest: PopupDialog.Open(quest.StartDialogID, () => Ask(quest.QuestID)); break;
            case eNpcCommandType.WarpByNPC: GamePacket.instance.SendReq_MoveInstanceZone(offer.Parameter, -1); break;
        }
    }

    static void Ask(int questId)
    {
        // The message reads objectives[0], so an empty list has to end here, and then no question
        // appears.
        if (GExcelTableMgr.QuestTable.GetData(questId) is not { } quest || GExcelTableMgr.QuestObjectiveTable.TryGetDataListById(questId) is not { Count: > 0 } objectives) return;
        var reward = ConstUtil.StringFormatKey("UI_SubQuest_Reward", GUtilCore.NumberToCommaText(quest.RewardExp), GUtilCore.NumberToCommaText(quest.RewardGold));
        GameMsgCore.instance.Show_GameMsgBox(ConstUtil.GetLanguageText(quest.Name), $"{ConstUtil.GetLanguageText(objectives[0].Descriptions)} ({objectives[0].ObjectiveValue})\n{reward}", eMsgBoxType.YesNo,
            (_, isYes) => { if (isYes) GamePacket.instance.SendReq_AcceptQuest(new QUEST_INFO { quest_category = QUEST_CATEGORY.SUB, quest_id = questId }); });
    }
}
