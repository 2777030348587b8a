namespace Vandor.Client;

/// <summary>Being somewhere at once costs a scroll or, without one, some Tolens.</summary>
public static class ConstTeleport
{
    const int Tolens = (int)eCurrencyType.Currency_BlueTolen;

    static int Scroll => (int)ConstDataMgr.GetDesignerConfigValue("TeleportItemID", 0);

    static int Cost => (int)ConstDataMgr.GetDesignerConfigValue("TeleportTolenCost", 0);

    static bool HasScroll => ConstItem.GetItemAmount(Scroll, true, true, true, 0) > 0;

    /// <summary>Goes after a yes, if it can be paid.</summary>
    public static void Ask(Action go) =>
        GameMsgCore.instance.Show_GameMsgBoxKey(
            "UI_System_Notice",
            "UI_Warp_FriendPosition",
            eMsgBoxType.YesNo,
            (_, yes) =>
            {
                if (yes)
                    Pay(go);
            },
            HasScroll ? Scroll : Tolens,
            HasScroll ? 1 : Cost
        );

    /// <summary>Whoever has neither is asked whether he wants to buy some.</summary>
    public static void Pay(Action go)
    {
        if (HasScroll || ConstUtil.GetCurrencyTotalTolen() >= Cost)
            go();
        else
            GameMsgCore.instance.Show_GameMsgBoxKey(
                "UI_System_Notice",
                "UI_Popup_DontHaveTolen",
                eMsgBoxType.YesNo,
                static (_, yes) =>
                {
                    if (yes)
                        PopupTopMenu.OpenShopPage(Tolens);
                },
                Tolens,
                Cost
            );
    }
}
