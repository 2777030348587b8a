/*
 * Passes what my hero receives on to the part of the interface that shows it, and drops the news
 * quietly where that part doesn't exist.
 */
namespace Vandor.Client;

// Items and money that my hero receives.
public sealed partial class GameScreen
{
    public void ShowGains(long gold, long exp)
    {
        if (MainUIWnd.instance == null)
            return;
        MainUIWnd.instance.RefreshExp(exp);
        MainUIWnd.instance.RefreshGold(gold);
    }

    public void ShowFinds(List<ITEM_AMOUNT> items)
    {
        if (items.Count == 0 || ItemNotifyMgr.instance == null)
            return;
        ItemNotifyMgr.instance.SetHuntItemList(items);
        SoundMgr.instance.PlaySoundEffect("UI_ItemGet");
    }

    /// <summary>
    /// Uses the same list as ShowFinds, but without the sound and without the check for an empty
    /// list.
    /// </summary>
    public void ShowHarvest(List<ITEM_AMOUNT> items)
    {
        if (ItemNotifyMgr.instance != null)
            ItemNotifyMgr.instance.SetHuntItemList(items);
    }

    public void ShowReward(List<ITEM_AMOUNT> items, bool isOfDungeon)
    {
        // A dungeon's reward goes to the result popup first; only if that returns false, or the
        // reward isn't from a dungeon, does the general notice show it.
        if (!isOfDungeon || !PopupDungeonResult.AddRewardItem(items))
            ShowReceived(items);
    }

    public void ShowReceived(IEnumerable<ITEM_AMOUNT> things)
    {
        // Copied into a list so that the sequence is walked once and its length is known.
        List<ITEM_AMOUNT> list = [.. things];
        if (list.Count > 0 && ItemNotifyMgr.instance != null)
            ItemNotifyMgr.instance.SetUIItemList(list);
    }

    public void ShowGained(List<ITEM_INFO> gained, TData_Goods goods = null) => PopupGetItem.Show(gained, goods);

    public void OfferToWear(List<ITEM_INFO> items) => PopupQuickEquip.CheckNewEquipment(items);

    public void ShowExtended(List<ITEM_INFO> items)
    {
        if (PopupUIWnd.TryGetPopupUI<PopupItemExtensionResult>(nameof(PopupItemExtensionResult)).Is(out var popup))
            popup.SetPopupUI(items);
    }
}
