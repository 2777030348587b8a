/*
 * Collects the emblem, name and join type for a new guild, shows the price in gold and tolen, and
 * sends the creation request. SetPopupCreateGuild opens the form and resets it; SetGuildMark and
 * SetTolen can then change the emblem and the tolen price on their own. The tolen price is kept in
 * mNeedTolen while the gold price is read from the configuration, and CanPay compares both with
 * what the player owns. That one check drives both the look of the create button and the decision
 * to send.
 */
namespace Vandor.Client;

/// <summary>Popup for founding a guild: its name, its emblem, and whether applicants need approval.</summary>
public sealed class PopupCreateGuild : ZonePopup<PopupCreateGuild>
{
    public SceneObject GuildMark,
        font_mark,
        font_cost,
        gold_cost,
        tolen_cost;
    public TextInput InputField;
    public Toggle btn_join_type;
    public Label txt_gold,
        txt_tolen;
    public Button btn_create;

    GUILD_MARK_INFO mMarkInfo;
    int mNeedTolen;

    static int Cost => (int)ConstDataMgr.GetDesignerConfigValue("Guild_Creation_GoldCost", 0f);

    public void SetPopupCreateGuild()
    {
        Show();
        btn_join_type.Value = true;
        (InputField.Prompt, InputField.Text) = (GetLanguageText("UI_Guild_SetName"), "");
        txt_gold.Text = GUtilCore.NumberToCommaText(Cost);
        SetGuildMark(null);
        SetTolen(0);
    }

    public void SetGuildMark(GUILD_MARK_INFO info)
    {
        mMarkInfo = info;
        font_mark.SetActive(info == null);
        ConstGuild.SetGuildMark(GuildMark, info);
    }

    /// <summary>
    /// Recomputes everything that depends on the price. PopupRefresh calls it again with the stored
    /// amount, so the button follows a change in the player's currency. With both prices at zero,
    /// all three cost objects are hidden.
    /// </summary>
    public void SetTolen(int tolen)
    {
        mNeedTolen = tolen;
        txt_tolen.Text = GUtilCore.NumberToCommaText(tolen);
        gold_cost.SetActive(Cost > 0);
        tolen_cost.SetActive(tolen > 0);
        font_cost.SetActive(Cost > 0 || tolen > 0);
        GUtil.SetGoldButton(btn_create, CanPay);
        // Gold is asked about first, so a player who lacks both currencies is given the gold
        // reason; the tolen reason is looked up only when the first is null.
        WhyNot.Set(
            btn_create,
            Reasons.Unpaid((int)eCurrencyType.Currency_Gold, Cost) ?? Reasons.Unpaid((int)eCurrencyType.Currency_BlueTolen, mNeedTolen)
        );
    }

    bool CanPay => ConstItem.GetCurrency(eCurrencyType.Currency_Gold) >= Cost && GetCurrencyTotalTolen() >= mNeedTolen;

    [Callable]
    public void OnClick_EditGuildMark()
    {
        if (PopupUIWnd.TryGetPopupUI<PopupCreateEmblem>(nameof(PopupCreateEmblem)).Is(out var popup))
            popup.SetPopupCreateEmblem(mMarkInfo, true);
    }

    /// <summary>Sends the request. The popup stays open until the guild exists, because its name may be taken.</summary>
    [Callable]
    public void OnClick_Create()
    {
        // The checks run in the order emblem, name, price, and the first that fails ends the
        // attempt. A price that can't be paid sends nothing and opens no box, because SetTolen has
        // already attached the reason to the button.
        if (mMarkInfo == null)
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_Guild_StringError", "UI_Guild_NotGuildSentence", eMsgBoxType.Ok, null);
        else if (IsNotPossibleName(InputField.Text))
            GameMsgCore.instance.Show_GameMsgBoxKey(
                "UI_CharacterSelection_Create_Error_Title",
                "UI_Guild_WrongName_Desc",
                eMsgBoxType.Ok,
                null
            );
        else if (CanPay)
            GamePacket.instance.SendReq_CreateGuild(
                InputField.Text,
                mMarkInfo,
                btn_join_type.Value
                    ? GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_AUTO
                    : GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_MANUAL
            );
    }

    public override bool Lasts => !ConstGuild.IsGuild();

    public override void PopupRefresh() => SetTolen(mNeedTolen);
}
