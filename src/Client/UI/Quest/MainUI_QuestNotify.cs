/*
 * Shows one quest in the list and answers clicks on it. SetQuestNotify stores the quest and draws
 * text and icon, while ShowQuestIcon alone is enough when only the followed quest or auto mode has
 * changed. A row with quest_id 0 stands for no quest but offers new sub quests. A click opens the
 * sub quest window, stops auto play, or hands the quest to QuestFollow, depending on that state
 * and on ConstQuest.mAutoQuestID.
 */
namespace Vandor.Client;

/// <summary>List row for a tracked quest: its name, its objective and the progress.</summary>
public sealed class MainUI_QuestNotify : Component
{
    const int GuidedLevel = 300,
        TitleLeft = -87,
        TitleUp = 12,
        FrameMargin = 57;

    SceneObject mGo;
    Sprite mSprBGEffect,
        mSprQuestIcon,
        mSprFocus;
    Label mTxtName,
        mTxtDesc;
    /// <summary>
    /// Starts as an empty info, so that the icon and the click can read it before a quest is set.
    /// </summary>
    QUEST_PROGRESS_INFO mQuestProgressInfo = new();

    public QUEST_PROGRESS_INFO _questProgressInfo => mQuestProgressInfo;

    static TData_Quest RowOf(QUEST_PROGRESS_INFO info) => GExcelTableMgr.QuestTable.TryGetData(info.quest_id);

    bool IsOffer => mQuestProgressInfo is { quest_category: QUEST_CATEGORY.SUB, quest_progress_type: QUEST_PROGRESS_TYPE.CLOSED };
    bool HasChoice => mQuestProgressInfo.branch_quest_list.Count >= 2;

    protected override void OnCreated() => CreateUI();

    void CreateUI()
    {
        // Lets OnCreated and SetQuestNotify both call this, whichever comes first, while the
        // children are looked up once.
        if (mGo != null)
            return;
        mGo = Owner;
        (mSprBGEffect, mSprQuestIcon, mSprFocus) = (
            GUtilCore.GetChild<Sprite>(mGo, "spr_quest_bgeffect"),
            GUtilCore.GetChild<Sprite>(mGo, "spr_quest_icon"),
            GUtilCore.GetChild<Sprite>(mGo, "spr_focus")
        );
        (mTxtName, mTxtDesc) = (GUtilCore.GetChild<Label>(mGo, "txt_title"), GUtilCore.GetChild<Label>(mGo, "txt_desc"));
    }

    public void SetQuestNotify(QUEST_PROGRESS_INFO questInfo)
    {
        CreateUI();
        mQuestProgressInfo = questInfo;
        ShowText();
        ShowQuestIcon();
    }

    public void ShowQuestIcon()
    {
        // The test for 0 matters: with no quest followed mAutoQuestID is 0 too, and the offer row
        // would otherwise look followed.
        ShowSpr(mQuestProgressInfo.quest_id != 0 && mQuestProgressInfo.quest_id == ConstQuest.mAutoQuestID);
        ShowFocus();
    }

    void ShowSpr(bool bSelect)
    {
        // The order decides. A finished quest shows as complete whatever else holds, and the offer
        // is settled before the level test, which would ask about quest 0. The sign for an open
        // choice gives way once the quest is followed.
        mSprQuestIcon.SpriteName =
            mQuestProgressInfo.quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED ? "00_quest_icon_complete"
            : IsOffer ? "00_icon_plus"
            : !ConstQuest.IsQuestLevel(mQuestProgressInfo.quest_id) ? "00_quest_icon_impossibility"
            : !bSelect && HasChoice ? "00_quest_icon_wait"
            : "06_icon_quest";
        mSprQuestIcon.MakeNaturalSize();
        GUtilCore.SetActive(mSprBGEffect, bSelect);
    }

    void ShowText()
    {
        var info = mQuestProgressInfo;
        // An offer has no second line, so its title sits at height 0 instead of 12.
        mTxtName.Transform.LocalPosition = new(TitleLeft, info.quest_id == 0 ? 0 : TitleUp, 0);
        if (info.quest_id == 0)
            (mTxtName.Text, mTxtDesc.Text) = (GetLanguageText("UI_SubQuest_Get"), "");
        // Without a table row there is no name or level to show, so the rest is left out, the
        // width of the frame included.
        if (RowOf(info) is not { } quest)
            return;
        mTxtName.Text = info.quest_category switch
        {
            QUEST_CATEGORY.MAIN when HasChoice =>
                $"[70f38d]{GetLanguageText("UI_CommonText_Main")} {GetLanguageText("UI_Quest_SelectionQuest")}[-]",
            QUEST_CATEGORY.MAIN => $"[ffc100]{GetLanguageText("UI_CommonText_Main")} {GetLanguageText(quest.Name)}[-]",
            QUEST_CATEGORY.SUB => $"[01c8ff]{GetLanguageText(quest.Name)}[-]",
            _ => "",
        };
        // A level too low hides both the choice and the objective, since neither can be acted on
        // yet.
        if (!ConstQuest.IsQuestLevel(info.quest_id))
            mTxtDesc.Text = $"[d80504]Lv.{quest.QuestLevel}";
        else if (HasChoice)
            mTxtDesc.Text = GetLanguageText("UI_Quest_Select");
        else if (GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index) is { } objective)
            mTxtDesc.Text = $"{GetLanguageText(objective.Descriptions)} ({info.quest_objective_value}/{objective.ObjectiveValue})";
        // Measured after both texts are set. The wider one counts: 180 and 120 give 180 + 57 =
        // 237.
        mSprFocus.Width = (int)Math.Max(mTxtName.PrintedSize.X, mTxtDesc.PrintedSize.X) + FrameMargin;
    }

    /// <summary>Highlights the main quest for heroes of low level while auto play is off.</summary>
    void ShowFocus() =>
        GUtilCore.SetActive(
            mSprFocus,
            mQuestProgressInfo is { quest_id: not 0, quest_category: QUEST_CATEGORY.MAIN }
                && GetCurrentLevel() <= GuidedLevel
                && !AutoPlayMgr.instance.IsAutoMode()
                && !MainUIWnd.instance._mMainUI_QuestTab._mIsFold
                && ConstQuest.IsQuestLevel(mQuestProgressInfo.quest_id)
        );

    /// <summary>
    /// Works as a switch. With quest 12 followed and auto mode on, a click on its row stops auto
    /// play; in any other case the quest goes to QuestFollow, unless the row is an offer or a
    /// finished sub quest that belongs in the sub quest window.
    /// </summary>
    [Callable]
    public void OnClick()
    {
        AutoPlayMgr.instance.SetMoveTargetMark(false);
        if (
            IsOffer
            || mQuestProgressInfo is { quest_category: QUEST_CATEGORY.SUB, quest_progress_type: QUEST_PROGRESS_TYPE.FINISHED }
                && !ConstQuest.IsSubQuestAcceptLimit()
        )
        {
            Screen.OpenSubQuests();
            return;
        }
        // A quest counts as followed by its id alone, so auto mode has to be asked separately: the
        // mark can outlast it.
        var isFollowed = ConstQuest.mAutoQuestID != 0 && ConstQuest.mAutoQuestID == mQuestProgressInfo.quest_id;
        if (isFollowed && AutoPlayMgr.instance.IsAutoMode())
            MainUIWnd.instance.SetAutoPlay(false, false);
        else
        {
            // The quest is marked as followed but auto play is off: clear the mark, so that following starts again.
            if (isFollowed)
                ConstQuest.mAutoQuestID = 0;
            QuestFollow.SetAutoQuestID(mQuestProgressInfo);
        }
        // Ignore the second click of a double click, which would undo the first.
        Get<TouchArea>().ShowAnew();
    }
}
