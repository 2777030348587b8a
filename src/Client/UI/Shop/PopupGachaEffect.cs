/*
 * Turns the items gained from boxes into face-down cards and deals them one by one. TryShow builds
 * the cards with CardsOf and refuses if their number doesn't fit; otherwise ShowEffect resets the
 * popup and orders the cards, and Deal opens the popup after the shop effect. Refresh then sets
 * the buttons from _isDealt and the state of the cards, once after the deal and again after each
 * turned card. SetRetryButton and Retry are static and serve PopupGachaEnchantEffect too.
 */
namespace Vandor.Client;

/// <summary>Popup that shows the items from boxes as cards to turn over: one card, or eleven with the best one last. The same goods can be
/// bought again from here.</summary>
public sealed class PopupGachaEffect : BasePopup
{
    const int Many = 11,
        ITEM_ID_MILEAGE = 5;
    const float DealTime = 0.1f;

    public SceneObject mGoGacha_1,
        mGoGacha_11,
        mGoGachaBonus,
        mGoGachaBonus_On;
    public PopupGachaResultItem mGachaResult_1;
    public Label mLblGachaBonusNotice,
        mLblGachaBonus_OnNotice;
    public GachaBonusProgressBar mGachaBonusGauge;
    public Button btn_ok,
        btn_retry,
        btn_open;

    readonly OwnEffects _effects = new();
    List<PopupGachaResultItem> _cards = [];
    /// <summary>
    /// May be null; then the retry button and the bonus gauge stay hidden.
    /// </summary>
    TData_Goods mGoodsData;
    (long, bool) _retryTerms;
    int mGachaBonusCountChange;
    bool _isDealt;

    /// <summary>The items as one card each. Currencies and bonus points get no card.</summary>
    public static List<ITEM_INFO> CardsOf(List<ITEM_INFO> gained) =>
        [
            .. gained
                .Where(item =>
                    item.item_id != ITEM_ID_MILEAGE
                    && GExcelTableMgr.ItemTable.TryGetData(item.item_id) is { ItemType: not (int)eItemType.Currency }
                )
                .SelectMany(item =>
                    item.amount <= 1
                        ? [item]
                        : Enumerable
                            .Range(0, (int)Math.Min(item.amount, Many + 1))
                            .Select(_ => new ITEM_INFO
                            {
                                item_id = item.item_id,
                                item_container_category = item.item_container_category,
                                serial_number = item.serial_number,
                                amount = 1,
                            })
                ),
        ];

    /// <summary>Shows the items; false if there aren't exactly one or eleven cards. The caller must show them in another way
    /// then.</summary>
    public static bool TryShow(List<ITEM_INFO> gained, TData_Goods goods, int gachaBonusCountChange)
    {
        // A stack of 11 gives eleven cards, while a stack of 5000 stops at 12, enough to fail the
        // check below without creating thousands of objects. The list is new, so ShowEffect can
        // reorder it without changing the caller's.
        var cards = CardsOf(gained);
        if (cards.Count is not (1 or Many) || !PopupUIWnd.TryGetPopupUI<PopupGachaEffect>(nameof(PopupGachaEffect)).Is(out var popup))
            return false;
        popup.ShowEffect(cards, goods, gachaBonusCountChange);
        return true;
    }

    void ShowEffect(List<ITEM_INFO> items, TData_Goods goods, int gachaBonusCountChange)
    {
        isCreatedOrSet();
        _effects.Clear();
        (mGoodsData, mGachaBonusCountChange, _isDealt) = (goods, gachaBonusCountChange, false);
        mGoGacha_1.SetActive(false);
        mGoGacha_11.SetActive(false);
        mGoGachaBonus.SetActive(false);
        mGoGachaBonus_On.SetActive(false);
        foreach (var button in (Button[])[btn_ok, btn_retry, btn_open])
            button.Owner.SetActive(false);
        // CardsOf drops items without a table row, so TryGetData finds one here. On equal quality
        // MaxBy takes the first item.
        var best = items.MaxBy(item => GExcelTableMgr.ItemTable.TryGetData(item.item_id).ItemQualityType);
        // Looks for the object itself, because cards from one stack have equal contents. A single
        // card leaves the list empty until it is added again below.
        items.RemoveAt(items.FindIndex(item => ReferenceEquals(item, best)));
        GUtilCore.ShuffleList(items);
        items.Add(best);
        PopupShopEffect.Play(() =>
        {
            // The callback may run after the popup or the popup window is gone; nothing is dealt
            // then.
            if (this != null && PopupUIWnd.instance != null)
                Deal(items);
        });
    }

    void Deal(List<ITEM_INFO> items)
    {
        PopupUIMgr.instance.OpenPopup(Owner);
        _effects.Play("UI_GachaReasult", Owner);
        var isMany = items.Count == Many;
        mGoGacha_1.SetActive(!isMany);
        mGoGacha_11.SetActive(isMany);
        // The order of the children under mGoGacha_11 is the order of the deal, so child 10 gets
        // the best item. Each of the first eleven needs a PopupGachaResultItem.
        _cards = isMany
            ? [.. Enumerable.Range(0, Many).Select(i => mGoGacha_11.Transform.GetChild(i).Owner.Get<PopupGachaResultItem>())]
            : [mGachaResult_1];
        for (var i = 0; i < items.Count; i++)
        {
            _cards[i].Owner.SetActive(false);
            _cards[i]._CallBackOpened = Refresh;
            _cards[i].IsLast = isMany && i == Many - 1;
        }
        StartRoutine(Show(items));
        // The gauge starts from the count before this purchase: 30 after a change of 11 starts at
        // 19. Math.Max keeps the start at 0 if the change is larger than the count.
        var after = mGoodsData == null ? 0 : ConstShop.GetGachaBonusGauge(mGoodsData.GoodsID);
        ShowGachaBonus(Math.Max(0, after - mGachaBonusCountChange), after);
    }

    IEnumerator Show(List<ITEM_INFO> items)
    {
        for (var i = 0; i < items.Count; i++)
        {
            yield return Wait.Seconds(DealTime);
            _cards[i].Owner.SetActive(true);
            // ShowItem must come before ShowActiveEffect, which picks its glow from the item in
            // the cell. It also lays the card face down again.
            _cards[i].ShowItem(items[i]);
            _cards[i].ShowActiveEffect();
            _effects.Play("UI_GachaReasultItem", Owner, Owner.Transform.WorldToLocal(_cards[i].Transform.Position));
            SoundMgr.instance.PlaySoundEffect("UI_Casting", noSkip: true);
        }
        // Set only after the last card: until then, cards not yet dealt can still have _isOpened
        // from an earlier round, and IsAllOpened would count them. Refresh follows because its
        // calls from cards turned during the deal kept the buttons hidden.
        _isDealt = true;
        Refresh();
    }

    protected override void OnDisabled() => _effects.Clear();

    // ---- Buttons

    bool IsAllOpened => _isDealt && _cards.TrueForAll(card => card._isOpened);

    /// <summary>Whether the player doesn't know yet what a box contained: it is still being opened, or cards lie face down.</summary>
    public static bool HidesItems =>
        PopupShopEffect.IsOpen
        || PopupGachaEnchantEffect.HidesItem
        || PopupUIWnd.Existing(nameof(PopupGachaEffect)).Is(out var popup) && popup.Active && !popup.Get<PopupGachaEffect>().IsAllOpened;

    public void Refresh()
    {
        var isAllOpened = IsAllOpened;
        btn_ok.Owner.SetActive(isAllOpened);
        btn_open.Owner.SetActive(_isDealt && !isAllOpened);
        // The retry button is shown once the cards are dealt, with a reason text until all of them
        // are open. OnClick_Retry later passes on the terms kept here as those the player saw.
        _retryTerms = SetRetryButton(btn_retry, mGoodsData, _isDealt, isAllOpened ? null : GetLanguageText("UI_Gacha_TurnFirst"));
        if (isAllOpened && mGoodsData != null && ConstShop.IsGachaBonusFull(mGoodsData) && !mGoGachaBonus_On.Active)
            ShowGachaBonusFeverOn();
    }

    /// <summary>Sets up the button for buying the same goods again; returns the terms that it shows.</summary>
    public static (long, bool) SetRetryButton(Button button, TData_Goods goods, bool isShown, string why = null)
    {
        // A price of 0 hides the button, unless CurrencyType is 0, where the price isn't checked.
        // At the purchase limit the sold-out text replaces the caller's reason.
        var isSold = goods != null && (goods.CurrencyType == 0 || ConstShop.PriceOf(goods) > 0);
        button.Owner.SetActive(isShown && isSold);
        if (isShown && isSold)
            GoodsView.ShowPrice(
                button,
                goods,
                1,
                ConstShop.CheckGoodsRequirement(goods) == ConstShop.RequirementResult.LimitCount ? GetLanguageText("UI_Shop_SoldOut") : why
            );
        return isSold ? GoodsView.TermsOf(goods, 1) : default;
    }

    [Callable]
    public void OnClick_OpenAllItems() => StartRoutine(OpenAll());

    IEnumerator OpenAll()
    {
        btn_open.Owner.SetActive(false);
        foreach (var card in _cards)
        {
            // OpenItem would ignore such a card anyway; skipping it here saves the pause. Closed
            // cards start 0.1 seconds apart, so their turns of 0.5 seconds overlap.
            if (card._isOpened || card._isOpening)
                continue;
            card.OpenItem();
            yield return Wait.Seconds(DealTime);
        }
    }

    [Callable]
    public void OnClick_Ok() => CloseSelf();

    [Callable]
    public void OnClick_Retry() => Retry(this, mGoodsData, _retryTerms, Refresh);

    public static void Retry(BasePopup popup, TData_Goods goods, (long, bool) shown, Action showAnew)
    {
        // Nothing is bought unless Terms.Hold accepts the terms from the button against the
        // current ones; it gets showAnew to draw the button again.
        if (!Terms.Hold(shown, GoodsView.TermsOf(goods, 1), showAnew))
            return;
        if (!GoodsView.CanPay(goods, 1))
        {
            GameMsgCore.Show_Msg_CurrenyInsufficient(goods.CurrencyType);
            popup.CloseSelf();
        }
        else if (ShopUIWnd.instance != null)
            ShopUIWnd.instance.BuyPurchaseAndGoodsCheck(goods, 1);
    }

    // ---- The bonus gauge

    void ShowGachaBonus(int prevCount, int afterCount)
    {
        var isOn = mGoodsData is { GachaBonus: > 0 } && ConstShop.IsGachaBonusEvent();
        mGoGachaBonus.SetActive(isOn);
        if (!isOn)
            return;
        mGachaBonusGauge.SetData(prevCount, afterCount);
        mLblGachaBonusNotice.Text =
            afterCount >= ConstShop.GACHA_BONUS_MAX
                ? ""
                : StringFormatKey(
                    mGoodsData.IsRandomBoxType == 2 ? "UI_GachaBonus_Collection_Desc" : "UI_GachaBonus_Equipment_Desc",
                    ConstShop.GetGachaBonusRate(mGoodsData.GoodsID)
                );
    }

    void ShowGachaBonusFeverOn()
    {
        // Refresh checks whether this object is active, so switching it on keeps the effect from
        // playing twice; ShowEffect switches it off for the next round.
        mGoGachaBonus_On.SetActive(true);
        mLblGachaBonus_OnNotice.Text =
            StringFormatKey("UI_GachaBonus_Rate_1", ConstShop.GetGachaBonusRate(mGoodsData.GoodsID))
            + " "
            + ConstShop.GetGachaBonusGradeType(mGoodsData.GoodsID);
        _effects.Play("UI_GachaReasultx3", Owner);
        mGoGachaBonus_On.Transform.LocalScale = new(0.2f);
        TweenScale.Begin(mGoGachaBonus_On, 0.4f, Vector3.One).Easing = TweenEase.BackOut;
    }

    [Callable]
    public void OnClick_PaybackNotice() => ConstShop.ShowGachaBonusPaybackNoticePopup(mGoodsData.GoodsID);
}
