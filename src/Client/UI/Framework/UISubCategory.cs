/*
 * Keeps a menu button in step with the lock state of its menu entry, and passes a tap on to the
 * top menu bar. OnEnabled runs LockCheck, which applies the answer of Locked to the touch area,
 * the lock image and the button together. That answer has three values, and while it is unknown
 * LockCheck changes nothing.
 */
namespace Vandor.Client;

/// <summary>Component that links a menu button to its row of the UISubCategory table, and locks the button until the player has reached the
/// level and quest given there.</summary>
public sealed class UISubCategory : Component
{
    const string SPR_NAME_LOCK = "spr_lock";

    public int mUISubCategoryID;
    public bool mUseOnClickEvent = true;
    SceneObject mGoLock;

    protected override void OnCreated()
    {
        mGoLock = Owner.Find(SPR_NAME_LOCK);
        if (mGoLock == null)
            mGoLock = GUtilCore.NewGameObj(Owner, SPR_NAME_LOCK);
        if (Get<Button>().Is(out var button))
            button.Tapped.Add(OnClick);
    }

    protected override void OnEnabled() => LockCheck();

    /// <summary>Whether the button is locked; null if that isn't known yet.</summary>
    bool? Locked()
    {
        // A closed entry is locked before the table or quest data is consulted, so missing data
        // can't leave it undecided.
        if (MenuLocks.IsClosedHere(mUISubCategoryID))
            return true;
        // && binds before ||, so missing quest progress matters only for an entry that has unlock
        // quests, and only until the story is over.
        if (
            !GExcelTableMgr.UISubCategoryTable.IsValidData(mUISubCategoryID)
            || ConstQuest.GetMainQuestProgressInfo() == null
                && !ConstQuest.IsStoryOver
                && MenuLocks.UnlockQuests(mUISubCategoryID).Count > 0
        )
            return null;
        return !GameUtil.IsOpenUI(mUISubCategoryID);
    }

    /// <summary>
    /// Unknown counts as not locked here, because null == true is false.
    /// </summary>
    public bool IsLock() => Locked() == true;

    public void LockCheck()
    {
        var area = Get<TouchArea>();
        if (Locked() is not { } locked || mGoLock == null || area == null)
            return;
        area.Enabled = !locked;
        mGoLock.SetActive(locked);
        SetButtonEnable(!locked);
    }

    public void SetButtonEnable(bool isEnable)
    {
        var button = Get<Button>();
        if (button != null)
            button.Interactable = isEnable;
    }

    [Callable]
    public void OnClick()
    {
        if (mUISubCategoryID == 0)
            return;
        if (!mUseOnClickEvent)
            return;
        var bar = PopupUIWnd.TryGetPopupUI<PopupTopMenu>(PopupTopMenu.TopMenuAssetName);
        // In a pet race zone the bar gets the coin shop's ID, whichever button was tapped.
        if (bar != null)
            bar.SetGoods(ConstUtil.IsPetRaceZone() ? GameUIWndMgr.MainUITypeToSubCategoryId(eMenuType.TCoinShop) : mUISubCategoryID);
    }

    [Callable]
    public void OnClick_Lock()
    {
        if (mGoLock.Active)
            PopupMenuLockTooltip.ShowFor(mUISubCategoryID, mGoLock.Get<Widget>());
    }
}
