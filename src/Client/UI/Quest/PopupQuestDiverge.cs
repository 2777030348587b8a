/*
 * Offers up to two main quests and accepts the one that the player clicks. ShowQuestDiverge keeps
 * the ids and fills LEFT from the first and RIGHT from the second; OnClick_Accept uses the same
 * index to find the id again. The main screen is switched to its dialogue state on showing and set
 * back in OnDisabled, however the popup closes.
 */
namespace Vandor.Client;

/// <summary>Popup for choosing a branch of the story.</summary>
public sealed class PopupQuestDiverge : ZonePopup<PopupQuestDiverge>
{
    public SceneObject LEFT,
        RIGHT;

    readonly List<int> mQuestIDList = [];

    static void HideWindows(bool hide)
    {
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.SetMainUICloseType(hide ? eMainUICloseType.Dialog : eMainUICloseType.Init, false);
    }

    public void ShowQuestDiverge(List<int> lstQuestId)
    {
        HideWindows(true);
        mQuestIDList.Refill(lstQuestId);
        Show();
        var chapter = ConstQuest.GetProgressChapterId();
        for (var i = 0; i < Math.Min(2, mQuestIDList.Count); i++)
        {
            if (GExcelTableMgr.QuestTable.GetData(mQuestIDList[i]) is not { } row)
                return;
            var side = i == 0 ? LEFT : RIGHT;
            GUtil.SetUISpriteAtlasSpr(side, "spr_icon_type", row.IconAtlas, row.IconSprite);
            // Only a quest with a positive order in the chapter gets its texts: order 5 in chapter
            // 3 is titled "3-5." before the name.
            if (ConstQuest.GetChapterMainQuestOrder(chapter, row.QuestID) is not (> 0 and var order))
                continue;
            GUtil.SetUILabelText(side, "txt_quest_name", $"{chapter}-{order}. {GetLanguageText(row.Name)}");
            GUtil.SetUILabelText(side, "txt_quest_desc", GetLanguageText(row.Descriptions));
        }
    }

    public override eMoment AsMoment => eMoment.Talk;

    protected override void OnDisabled() => HideWindows(false);

    [Callable]
    public void OnClick_Accept(int side)
    {
        // With a single quest even side 0 is refused, because there is no choice to make.
        if (mQuestIDList.Count < 2 || side >= mQuestIDList.Count)
            return;
        QuestFollow.SendQuestAccept(mQuestIDList[side], QUEST_CATEGORY.MAIN);
        Close();
    }
}
