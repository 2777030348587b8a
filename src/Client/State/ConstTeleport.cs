#nullable enable
namespace Vandor.Client;

/// <summary>Price of teleporting: a scroll or, without one, Tolens.</summary>
public static class ConstTeleport
{
    const int Tolens = (int)eCurrencyType.Currency_BlueTolen;

    static int Scroll => (int)ConstDataMgr.GetDesignerConfigValue("TeleportItemID", 0);

    static int Cost => (int)ConstDataMgr.GetDesignerConfigValue("TeleportTolenCost", 0);

    static bool HasScroll => ConstItem.GetItemAmount(Scroll, true, true, true, 0) > 0;

    /// <summary>Asks the player to confirm the price, then calls go. If the price has changed meanwhile, the player is asked again. Auto
    /// play and a hunt no longer lead my hero to their goal: he would leave the new place at once.</summary>
    public static void Ask(Action go) =>
        Terms.Ask(
            static () => HasScroll ? (Item: Scroll, Count: 1) : (Item: Tolens, Count: Cost),
            static (price, yes) =>
                GameMsgCore.Ask(
                    GetLanguageText("UI_System_Notice"),
                    GetLanguageText(price.Item == Scroll ? "UI_Warp_FriendPosition" : "UI_Warp_WithoutScroll"),
                    yes,
                    price.Item,
                    price.Count
                ),
            () =>
                Pay(() =>
                {
                    AutoPlayMgr.instance.CancelAutoMode();
                    GameZoneMgr.instance.ClearWantedChase();
                    go();
                })
        );

    /// <summary>Calls go if the price can be paid; otherwise offers to buy Tolens.</summary>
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
