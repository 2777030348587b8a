/*
 * Opens the popups that report the results of smithing and crafting. BeginCraft closes the last
 * craft message; ShowCraft then resets the craft page and shows what was made. A recipe with a
 * chance below 1 also gets a message of success or failure, whose callback reveals the result in
 * the popup or, without one, plays a sound.
 */
namespace Vandor.Client;

// Popups that the smith's rules ask the UI to open.
public sealed partial class GameScreen
{
    public void AskForWhatRunsOut(eItemChangeType change, ITEM_INFO piece, Action yes) => PopupConfirmPeriod.Ask(change, piece, yes);

    public void ShowSmithed(eBlacksmithTabType2 kind, List<ITEM_INFO> items) => PopupBlacksmithResult.Open(kind, items);

    public void BeginCraft() => PopupCraftMessage.Close();

    public void ShowCraft(TData_CraftRecipe recipe, List<ITEM_AMOUNT> made)
    {
        if (BlacksmithUIWnd2.instance.Is(out var smithy))
            smithy._craftCtr.AfterCraft();
        // Nothing made means no item popup, so a failed craft is reported by message and sound
        // alone.
        var popup = made.Count == 0 ? null : PopupUIWnd.TryGetPopupUI<PopupGetItem>(nameof(PopupGetItem));
        // A null recipe also takes this branch, since the pattern cannot match null.
        if (recipe is not { CraftRate: < 1 })
        {
            if (popup != null)
                popup.SetPopupUI(made);
            return;
        }
        var (amount, isSuccess) = (made.Sum(item => item.amount), made.Count > 0);
        if (popup != null)
        {
            PopupGetItem.sRecordCraftID = recipe.CraftRecipeID;
            popup.SetPopupUI(made, isSuccess);
        }
        PopupCraftMessage.Tell(
            isSuccess ? StringFormatKey("CraftRecipe_FailureMessage_Success", amount) : GetLanguageText("CraftRecipe_FailureMessage_Part"),
            isSuccess ? COLOR_GREEN : COLOR_RED,
            () =>
            {
                if (popup != null && popup.Owner.Active)
                    popup.ShowPopupResult(isSuccess);
                else
                    SoundMgr.instance.PlaySoundEffect(isSuccess ? "UI_ItemGet" : "UI_Craft_Fail");
            }
        );
    }
}
