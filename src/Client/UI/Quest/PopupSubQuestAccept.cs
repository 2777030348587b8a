/*
 * Shows a side quest's task and reward and lets the player accept or decline it. PopupDialog calls
 * ShowSubQuestAccept at the end of the quest's dialogue. Accepting, cancelling and the back key
 * all end in Leave.
 */
namespace Vandor.Client;

/// <summary>Popup for accepting a side quest, with its task and reward.</summary>
public sealed class PopupSubQuestAccept : ZonePopup<PopupSubQuestAccept>
{
    public Sprite spr_icon_type;
    public Label txt_quest_name,
        txt_quest_desc,
        txt_exp,
        txt_gold;
    public SceneObject reward;
    public Button btn_accept;

    int mQuestID;

    public void ShowSubQuestAccept(int questId)
    {
        mQuestID = questId;
        Show();
        if (GExcelTableMgr.QuestTable.GetData(questId) is not { } row)
            return;
        GUtil.SetUISpriteAtlasSpr(spr_icon_type, row.IconAtlas, row.IconSprite);
        // The first objective stands for the whole task, with its ObjectiveValue in brackets after
        // the description.
        if (GExcelTableMgr.QuestObjectiveTable.TryGetDataListById(questId) is [var first, ..])
            (txt_quest_name.Text, txt_quest_desc.Text) = (
                GetLanguageText(row.Name),
                $"{GetLanguageText(first.Descriptions)} ({first.ObjectiveValue})"
            );
        (txt_exp.Text, txt_gold.Text) = (GUtilCore.NumberToCommaText(row.RewardExp), GUtilCore.NumberToCommaText(row.RewardGold));
        QuestReward.Fill(reward, [new() { item_id = row.RewardItemID, amount = row.RewardItemAmount }]);
        // A quest without a row in QuestSubTable counts as having room.
        var hasRoom = GExcelTableMgr.QuestSubTable.TryGetData(questId) is not { } quest || ConstQuest.HasRoomFor(quest);
        GUtil.SetGoldButton(btn_accept, hasRoom);
        WhyNot.Tell(btn_accept, hasRoom ? null : GetLanguageText("UI_Quest_HandsFull"));
    }

    [Callable]
    public void OnClick_SubQuestAccept()
    {
        QuestFollow.SendQuestAccept(mQuestID, QUEST_CATEGORY.SUB);
        Leave();
    }

    [Callable]
    public void OnClick_Cancel()
    {
        Leave();
        BattleUIWnd.instance.DialogNPC(0);
    }

    /// <summary>
    /// Closes the dialogue too, because NpcFunctionCheck leaves it open when it hands over to this
    /// popup.
    /// </summary>
    static void Leave()
    {
        Close();
        if (PopupDialog.IsOpen)
            PopupDialog.instance.DialogClose();
    }

    public override eMoment AsMoment => eMoment.Talk;

    public override bool CloseUI()
    {
        // The back key must also end the dialogue, so Leave does the closing here.
        Leave();
        return false;
    }
}
