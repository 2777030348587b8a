/*
 * Passes results of collection requests to the windows that show them. Collection is null until
 * its window has been created, so a result meant for it is dropped instead of creating the window.
 */
namespace Vandor.Client;

// Results of requests about the collection, shown in its windows.
public sealed partial class GameScreen
{
    static CollectionUIWnd Collection => CollectionUIWnd.IsCreated() ? CollectionUIWnd.instance : null;

    public void ShowShape(bool isTaken, float remainTime)
    {
        if (BattleUIWnd.instance != null)
            BattleUIWnd.instance.SetChangeformButtonToggle(isTaken, remainTime);
    }

    public void ShowGrowth(float times)
    {
        if (Collection.Is(out var window))
            window._levelUpUI.PlayEffect(times);
    }

    public void RefuseGrowth()
    {
        if (Collection.Is(out var window))
            window._levelUpUI.Refuse();
    }

    public void ShowCompound(string title, List<ITEM_INFO> made)
    {
        // The result popup opens even without the collection window; only clearing the compound
        // slots needs it.
        PopupBlacksmithResult.Open(GetLanguageText(title), made);
        if (Collection.Is(out var window))
            window._compoundUI.ResetItemSlots();
    }

    public void RefuseCompound()
    {
        if (Collection.Is(out var window))
            window._compoundUI.Refuse();
    }

    public void ShowNewPlace(SYMBOLICLINK_CATEGORY kind, int places)
    {
        // Without the window the unlock effect is skipped.
        if (Collection.Is(out var window))
            window.PlayUnlockSlotEffect(kind, places);
    }

    public void ShowSetUp(COLLECTION_SET_INFO set) => PopupCollectionSetLevelUpInfo.LevelUp(set);
}
