namespace Vandor.Client;

/// <summary>Bar above full-screen windows with title, currencies, help and back button. While it is shown, the 3D world isn't rendered and
/// its last image stays.</summary>
public sealed class PopupTopMenu : BasePopup
{
    public const string TopMenuAssetName = "PopupTopMenu";
    const string Top = "Top/spr_top_wnd/";

    const float CurrenciesUntil = 575;

    readonly UIGoods[] mGoods = new UIGoods[4];
    float _currenciesFrom = CurrenciesUntil;
    SpreadCurrencyInfo mSpreadCurrency;

    public int UISubCategoryId { get; private set; }

    void CreateUI()
    {
        if (isCreatedOrSet())
            return;
        for (var i = 0; i < mGoods.Length; i++)
            mGoods[i] = GUtilCore.GetChild<UIGoods>(Owner, Top + "Goods_" + i);
        mSpreadCurrency = GUtilCore.GetChild<SpreadCurrencyInfo>(Owner, Top + "spread_currency_object");
    }

    protected override void OnCreated() => CreateUI();

    public static bool IsShown { get; private set; }

    /// <summary>Free space between the title and the leftmost currency, measured from the middle of the screen.</summary>
    public static (float Left, float Right) FreeSpace { get; private set; }

    static void ResetStatics() => (IsShown, FreeSpace) = (false, default);

    protected override void OnEnabled() => Camera.WorldRests = IsShown = true;

    protected override void OnDisabled() => Camera.WorldRests = IsShown = false;

    public void SetTopMenu(string title, bool bActive)
    {
        CreateUI();
        GUtil.SetUILabelText(Owner, Top + "txt_title_name", title);
        MeasureFreeSpace();
        Owner.SetActive(bActive);
        if (mSpreadCurrency.Owner.Active)
            mSpreadCurrency.CloseUI();
    }

    void MeasureFreeSpace()
    {
        const float margin = 8,
            iconWidth = 34;
        var title = GUtilCore.GetChild<Label>(Owner, Top + "txt_title_name");
        FreeSpace = (title.Transform.LocalPosition.X + title.PrintedSize.X + margin, _currenciesFrom - iconWidth - margin);
    }

    [Callable]
    public void OnClickSpreadCurrency() => mSpreadCurrency.SpreadCurrency();

    public void SetBtnCurrencyInfoFold(bool bIsFold)
    {
        GUtilCore.SetActive(Owner, Top + "btn_currency_info/spread", bIsFold);
        GUtilCore.SetActive(Owner, Top + "btn_currency_info/fold", !bIsFold);
    }

    /// <summary>Changes the title, for windows whose pages have their own. Does nothing while the bar is hidden.</summary>
    public static void SetTitle(string title)
    {
        if (PopupUIWnd.Existing(TopMenuAssetName).Is(out var bar) && bar.Active)
            bar.Get<PopupTopMenu>().SetTopMenu(title, true);
    }

    /// <summary>Shows the currencies of a menu row, up to four from right to left. Those sold in the shop get more space, for their plus
    /// button.</summary>
    public void SetGoods(int uiSubCategoryId)
    {
        CreateUI();
        if (uiSubCategoryId == UISubCategoryId)
            return;
        UISubCategoryId = uiSubCategoryId;
        foreach (var goods in mGoods)
            GUtilCore.SetActive(goods, false);
        var known = GExcelTableMgr.UISubCategoryTable.TryGetData(uiSubCategoryId, out var row);
        GUtilCore.SetActive(Owner, Top + "Help", known && !string.IsNullOrEmpty(row.HelpPageURL));
        GUtilCore.SetActive(Owner, Top + "btn_currency_info", known);
        _currenciesFrom = CurrenciesUntil;
        MeasureFreeSpace();
        if (!known)
            return;
        GUtil.SetUILabelText(Owner, Top + "Help/txt", row.UICategoryID == PopupGMNoteWeb.ShopCategory ? "i" : "?");
        var x = CurrenciesUntil;
        var next = 0;
        foreach (var type in (ReadOnlySpan<int>)[row.CurrencyType, row.CurrencyType2, row.CurrencyType3, row.CurrencyType4])
        {
            if (type < 1 || mGoods[next] == null)
                continue;
            x -= IsShopOpenWindow(type) ? 215 : 175;
            var goods = mGoods[next++];
            goods.Transform.LocalPosition = new(x, goods.Transform.LocalPosition.Y, 0);
            goods.SetGoodsType(type, IsShopOpenWindow(type));
            goods.Owner.SetActive(true);
        }
        _currenciesFrom = x;
        MeasureFreeSpace();
    }

    public static bool IsShopOpenWindow(int currencyType) => (eGoodsType)currencyType is eGoodsType.Gold or eGoodsType.GoldTolen;

    /// <summary>Closes the newest popup and the top window. The main screen returns when the last window has closed.</summary>
    [Callable]
    public void OnClick_Back()
    {
        Owner.SetActive(false);
        GameUIWndMgr.instance.CloseWindow();
        PopupUIMgr.instance.ClosePopup();
        BadgeUIMgr2.instance.UpdateMainMenuBadge();
    }

    [Callable]
    public void OnClick_Close() => OnClick_Back();

    [Callable]
    public void OnClick_Currency() => OpenShopPage(2);

    /// <summary>Opens the shop at the page that sells a given currency or kind of item.</summary>
    public static void OpenShopPage(int identifyKey)
    {
        GameUIWndMgr.instance.OpenWindow(eMenuType.Shop, true);
        if (ShopUIWnd.instance != null)
            ShopUIWnd.instance.ShowShopWindowByIdentifyKey(identifyKey);
    }

    [Callable]
    public void OnClick_Help() => PopupGMNoteWeb.ShowHelp(UISubCategoryId);
}

/// <summary>Widget that shows a currency's icon and how much of it the player has. It updates the amount by itself.</summary>
public sealed class UIGoods : Component
{
    // Item ids of the bar's currency types.
    static readonly Dictionary<eGoodsType, int> Items = new()
    {
        [eGoodsType.Gold] = 1,
        [eGoodsType.BlueTolen] = 2,
        [eGoodsType.GoldTolen] = 3,
        [eGoodsType.Aether] = 4,
        [eGoodsType.Mileage] = 5,
        [eGoodsType.FriendPoint] = 6,
        [eGoodsType.BountyCoin] = 7,
        [eGoodsType.GuildCoin] = 8,
        [eGoodsType.DarkAether] = 9,
        [eGoodsType.BountyHunter] = 10,
        [eGoodsType.Renegade] = 11,
        [eGoodsType.GuildGold] = 12,
        [eGoodsType.MysticShard] = 13,
        [eGoodsType.MysticDust] = 14,
        [eGoodsType.ContentsCoin] = 15,
        [eGoodsType.MagicCoin] = 16,
    };

    [Field]
    public int GoodsType;
    long _shown = -1;

    protected override void OnEnabled()
    {
        _shown = -1;
        Repeat(Refresh, 0, 0.5f);
    }

    protected override void OnDisabled() => Cancel(Refresh);

    public void SetGoodsType(int type, bool withButton)
    {
        GoodsType = type;
        _shown = -1;
        var row = GExcelTableMgr.ItemTable.TryGetData(Items.GetValueOrDefault((eGoodsType)type));
        GUtil.SetUISpriteAtlasSpr(Owner, "spr_icon", row?.IconAtlas, row?.IconSprite);
        HoverTip.Set(
            GUtilCore.GetChild(Owner, "spr_icon"),
            () => row == null ? "" : $"{GetLanguageText(row.Name)}\n{GetLanguageText(row.Descriptions)}"
        );
        GUtilCore.TrySetActive(GUtilCore.TryGetChild(Owner, "btn_plus"), withButton);
        if (withButton)
            GUtil.SetUIButtonOnClickEvent(Owner, "btn_plus", GotoShop);
        Refresh();
    }

    void GotoShop() => PopupTopMenu.OpenShopPage((eGoodsType)GoodsType == eGoodsType.Gold ? 1 : 2);

    void Refresh()
    {
        // Dark aether and guild gold belong to the guild.
        var amount = (eGoodsType)GoodsType switch
        {
            eGoodsType.DarkAether => ConstGuild.GetGuildDarkAether(),
            eGoodsType.GuildGold => ConstGuild.GetGuildGold(),
            _ => ConstItem.GetCurrency(Items.GetValueOrDefault((eGoodsType)GoodsType)),
        };
        if (amount == _shown)
            return;
        _shown = amount;
        GUtil.SetUILabelText(Owner, "txt_value", GUtilCore.NumberToCommaText(amount));
    }
}

public enum eGoodsType
{
    None,
    Gold,
    BlueTolen,
    GoldTolen,
    Aether,
    Mileage,
    FriendPoint,
    BountyCoin,
    GuildCoin,
    DarkAether,
    BountyHunter,
    Renegade,
    GuildGold,
    MysticShard,
    MysticDust,
    ContentsCoin,
    MagicCoin,
    MAX,
}
