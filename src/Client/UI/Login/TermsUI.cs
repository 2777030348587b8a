/*
 * Shows legal pages in WebviewUI children. TermsUI loads both texts when it starts and collects
 * the consent to each, which can be read from Agreed, while PopupTerms loads the single page
 * chosen by the type given to Open.
 */
namespace Vandor.Client;

/// <summary>Window with the terms of service and the privacy policy side by side. The player must accept both.</summary>
public sealed class TermsUI : Component
{
    /// <summary>
    /// Bits of the accepted sides: 1 for the left text, 2 for the right one.
    /// </summary>
    int _agreed;

    public bool Agreed => _agreed == 3;

    protected override void OnStarted()
    {
        OpenMotion.Play(Owner);
        GUtilCore.GetChild<WebviewUI>(Owner, "spr_bg_left").Load(ZekoSessionMgr._TermsPath);
        GUtilCore.GetChild<WebviewUI>(Owner, "spr_bg_right").Load(ZekoSessionMgr._PolicyPath);
    }

    [Callable]
    public void OnClick_Agree(int side)
    {
        // Combining bits makes a repeated click harmless: 1, 1 and 2 give 3, the value Agreed asks
        // for.
        _agreed |= side;
        var button = GUtilCore.GetChild<Button>(Owner, side == 1 ? "btn_left" : "btn_right");
        // Consent can't be withdrawn here, since no code clears a bit.
        button.Interactable = false;
        GUtilCore.SetActive(button.Owner, "spr_check", true);
    }
}

/// <summary>Popup for reading one of the legal texts again in the world.</summary>
public sealed class PopupTerms : ZonePopup<PopupTerms>
{
    public enum eTermsType
    {
        Withdraw,
        TermsOfService,
        Privacy_Policy,
    }

    public static void Open(eTermsType termsType)
    {
        if (Self.Is(out var popup))
            popup.ShowPopup(termsType);
    }

    public void ShowPopup(eTermsType termsType)
    {
        Show();
        // Withdraw has no case of its own; it takes the last one, as would an undefined value.
        var (title, page) = termsType switch
        {
            eTermsType.Privacy_Policy => ("Setting_Privacy_Policy", ZekoSessionMgr._PolicyPath),
            eTermsType.TermsOfService => ("Setting_TermofService", ZekoSessionMgr._TermsPath),
            _ => ("UI_Shop_WithdrawSubscribeTile", ZekoSessionMgr._Withdrawl),
        };
        GUtil.SetUILabelText(Owner, "font_title", GetLanguageText(title));
        GUtilCore.GetChild<WebviewUI>(Owner, "spr_bg").Load(page);
    }

    [Callable]
    public void OnClick_Close() => CloseSelf();
}
