#nullable enable
namespace Vandor.Client;

/// <summary>Being somewhere at once costs a scroll or, without one, some Tolens.</summary>
public static class ConstTeleport
{
    const int Tolens = (int)eCurrencyType.Currency_BlueTolen;

    static int Scroll => (int)ConstDataMgr.GetDesignerConfigValue("TeleportItemID", 0);

    static int Cost => (int)ConstDataMgr.GetDesignerConfigValue("TeleportTolenCost", 0);

    static bool HasScroll => ConstItem.GetItemAmount(Scroll, true, true, true, 0) > 0;

    /// <summary>Goes after a yes, if it can be paid. Whoever agreed to a scroll doesn't pay Tolens.</summary>
    public static void Ask(Action go) =>
        Terms.Ask(
            static () => HasScroll ? (Item: Scroll, Count: 1) : (Item: Tolens, Count: Cost),
            static (price, yes) =>
                GameMsgCore.Ask(
                    GetLanguageText("UI_System_Notice"),
                    GetLanguageText("UI_Warp_FriendPosition"),
                    yes,
                    price.Item,
                    price.Count
                ),
            () => Pay(go)
        );

    /// <summary>Whoever has neither is asked whether he wants to buy some.</summary>
    public static void Pay(Action go)
    {
        if (HasScroll || GetCurrencyTotalTolen() >= Cost)
            go();
        else
            GameMsgCore.Ask(
                GetLanguageText("UI_System_Notice"),
                GetLanguageText("UI_Popup_DontHaveTolen"),
                () => Screen.OpenShop(Tolens),
                Tolens,
                Cost
            );
    }
}
