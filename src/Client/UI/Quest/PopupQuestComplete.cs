namespace Vandor.Client;

/// <summary>Popup for a finished quest, with its reward and the button to claim it.</summary>
public sealed class PopupQuestComplete : ZonePopup<PopupQuestComplete>
{
    const int GuidedLevel = 100;

    public Label txt_quest_name,
        txt_quest_desc,
        txt_exp,
        txt_gold;
    public SceneObject Reward;
    public Sprite spr_focus;

    readonly List<int> _others = [];
    int mQuestID;
    bool _isInHand;

    /// <summary>Closes if the reward was claimed elsewhere.</summary>
    public override bool Lasts => !_isInHand || ConstQuest.IsProgressQuestInfo(mQuestID);

    public override bool OwesSomething => _isInHand && Lasts;

    /// <summary>Clearing a dungeon often finishes a quest, too. The popup must not cover the dungeon's result.</summary>
    public override bool MayReturn => MyDungeon.mDungeonState != eDungeonState.END;

    public void SetPopupQuestComplete(int questId, List<ITEM_AMOUNT> lstRewardItemId)
    {
        // Another finished quest waits until this popup closes, so that the player claims the reward that he sees.
        if ((IsOpen || PopupUIMgr.instance.IsAwaited(Owner)) && questId != mQuestID)
        {
            if (!_others.Contains(questId))
                _others.Add(questId);
            return;
        }
        (mQuestID, _isInHand) = (questId, ConstQuest.IsProgressQuestInfo(questId));
        if (MayReturn)
        {
            SoundMgr.instance.PlaySoundEffect("UI_NewInfo");
            Show();
        }
        else
            PopupUIMgr.instance.Await(Owner);
        QuestReward.Fill(Reward, lstRewardItemId);
        if (GExcelTableMgr.QuestTable.GetData(questId) is { } row)
        {
            (txt_quest_name.Text, txt_quest_desc.Text) = (GetLanguageText(row.Name), GetLanguageText(row.Descriptions));
            (txt_exp.Text, txt_gold.Text) = (GUtilCore.NumberToCommaText(row.RewardExp), GUtilCore.NumberToCommaText(row.RewardGold));
        }
        GUtilCore.SetActive(spr_focus, GetCurrentLevel() <= GuidedLevel);
    }

    [Callable]
    public void OnClick_CompleteBtn()
    {
        if (GExcelTableMgr.QuestTable.GetData(mQuestID) is not { } row)
            return;
        QuestFollow.SendQuestComplete(mQuestID, (QUEST_CATEGORY)row.QuestType, false);
        int[] others = [.. _others];
        Close();
        if (ConstQuest.mAutoQuestID == mQuestID)
            (ConstQuest.mAutoQuestID, ConstQuest.mAutoQuestTargetID) = (0, 0);
        foreach (var quest in others)
            if (ConstQuest.IsProgressQuestInfo(quest))
                SetPopupQuestComplete(quest, ConstQuest.GetRewardList(quest));
    }

    // The waiting quests can still be claimed from the list on the main screen.
    protected override void OnDisabled() => _others.Clear();
}
