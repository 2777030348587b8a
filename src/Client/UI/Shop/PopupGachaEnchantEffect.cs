/*
 * Counts up the levels of a single item on its card, then lists what those levels changed. TryShow
 * accepts just one card; ShowEffect hides the parts and, after the shop effect, opens the popup
 * with a copy of the item at level zero. Turning the card calls Co_EnchantEffect_Start through
 * _CallBackOpened, which counts to the levels in _item, raises the card, shows the buttons and
 * ends with the rows from Co_ResultStatus. Buying again runs through the static methods of
 * PopupGachaEffect.
 */
namespace Vandor.Client;

/// <summary>Popup for an item from a box that has levels already: they count up on its card, then the gained stats are listed.</summary>
public sealed class PopupGachaEnchantEffect : BasePopup
{
    const float Rise = 50;
    /// <summary>
    /// Each step takes longer than the one before; 50 of them last about 57 seconds. The limit
    /// concerns the animation alone: LinesOf reads the full levels from _item.
    /// </summary>
    const int MostSteps = 50;

    public PopupGachaResultItem mGachaResult_1;
    public SceneObject mGoGacha_1,
        mGridStat;
    public Label mTxtEquipLevel,
        mTxtEnchantLevel;
    public Button mBtnGacha1_Ok,
        mBtnGacha1_Retry,
        mBtnGacha1_OpenAll;

    readonly OwnEffects _effects = new();
    ITEM_INFO _item;
    TData_Goods mGoodsData;
    (long, bool) _retryTerms;
    Vector3 mVGacha_1_OldPos;

    /// <summary>Shows the item; false unless it is a single one. The caller must show the items in another way then.</summary>
    public static bool TryShow(List<ITEM_INFO> gained, TData_Goods goods)
    {
        var cards = PopupGachaEffect.CardsOf(gained);
        if (cards.Count != 1 || !PopupUIWnd.TryGetPopupUI<PopupGachaEnchantEffect>(nameof(PopupGachaEnchantEffect)).Is(out var popup))
            return false;
        popup.ShowEffect(cards[0], goods);
        return true;
    }

    void ShowEffect(ITEM_INFO item, TData_Goods goods)
    {
        if (!isCreatedOrSet())
        {
            // Read before a tween has moved the card. Read again later, it could be the raised
            // position, and the card would climb by Rise with each showing.
            mVGacha_1_OldPos = mGoGacha_1.Transform.LocalPosition;
            mGachaResult_1._CallBackOpened = () => StartRoutine(Co_EnchantEffect_Start());
        }
        (_item, mGoodsData) = (item, goods);
        mGoGacha_1.Transform.LocalPosition = mVGacha_1_OldPos;
        mGoGacha_1.SetActive(false);
        mGridStat.SetActive(false);
        mBtnGacha1_Ok.Owner.SetActive(false);
        mBtnGacha1_Retry.Owner.SetActive(false);
        mBtnGacha1_OpenAll.Owner.SetActive(false);
        PopupShopEffect.Play(() =>
        {
            if (this == null || PopupUIWnd.instance == null)
                return;
            PopupUIMgr.instance.OpenPopup(Owner);
            // After a retry the popup can still be open, and then OnDisabled has not cleared the
            // effects of the last item.
            _effects.Clear();
            _effects.Play("UI_GachaReasult", Owner);
            _effects.Play("UI_GachaReasultItem", mGoGacha_1, mGachaResult_1.Transform.LocalPosition);
            mGoGacha_1.SetActive(true);
            mGachaResult_1.Owner.SetActive(true);
            // The card starts at level 0, while _item keeps the real levels as the goal of the
            // count.
            mGachaResult_1.ShowItem(Plain(item));
            mGachaResult_1.ShowActiveEffect();
            mBtnGacha1_OpenAll.Owner.SetActive(true);
        });
    }

    /// <summary>
    /// The card sets _isOpened before it calls _CallBackOpened, so the item counts as known while
    /// its levels are still counting up.
    /// </summary>
    public static bool HidesItem =>
        PopupUIWnd.Existing(nameof(PopupGachaEnchantEffect)).Is(out var popup)
        && popup.Active
        && !popup.Get<PopupGachaEnchantEffect>().mGachaResult_1._isOpened;

    /// <summary>The back key has no effect; the popup is closed with its own buttons, which appear when the animation ends.</summary>
    public override void Back() { }

    protected override void OnDisabled() => _effects.Clear();

    /// <summary>A copy of the item without its levels.</summary>
    static ITEM_INFO Plain(ITEM_INFO item)
    {
        var plain = new ITEM_INFO();
        ConstItem.CopyItem(plain, item);
        (plain.enchant_level, plain.equipment_level) = (0, 0);
        return plain;
    }

    IEnumerator Co_EnchantEffect_Start()
    {
        mBtnGacha1_OpenAll.Owner.SetActive(false);
        // Limit the steps: the popup can't be closed before the animation ends, whatever levels the server sends.
        var (level, enchant) = (Math.Min(_item.equipment_level, MostSteps), Math.Min(_item.enchant_level, MostSteps));
        yield return Wait.Seconds(0.8f);
        // One loop serves both counts and runs as long as the larger one. With level 2 and enchant
        // 5, only the enchant label flies from step 3 on, and Math.Min keeps the level at 2. With
        // both at 0 the loop is skipped.
        for (var step = 1; step <= Math.Max(level, enchant); step++)
        {
            SoundMgr.instance.PlaySoundEffect("UI_ItemGet", noSkip: true);
            if (step <= level)
                Fly(mTxtEquipLevel, $"Lv.{step}", -480);
            if (step <= enchant)
                Fly(mTxtEnchantLevel, $"+{step}", 300);
            // As long as the flight in Fly, so the label vanishes and the number on the card
            // changes when it lands.
            yield return Wait.Seconds(0.3f);
            mTxtEquipLevel.Owner.SetActive(false);
            mTxtEnchantLevel.Owner.SetActive(false);
            mGachaResult_1.cell.ShowEquipmentLevel(Math.Min(step, level));
            mGachaResult_1.cell.ShowEnchantLevel(Math.Min(step, enchant));
            if (step <= level)
                _effects.Play("UI_Item_Gacha_RandomBoxLeft", mGoGacha_1);
            if (step <= enchant)
                _effects.Play("UI_Item_Gacha_RandomBoxRight", mGoGacha_1);
            // The pause grows from 0.1 seconds after step 1 to 0.37 seconds after step 10.
            yield return Wait.Seconds(0.07f + 0.03f * step);
        }
        yield return Wait.Seconds(0.5f);
        _effects.Play("GachaEnchant_Effect", mGoGacha_1, new(0, -11, 0));
        yield return null;
        _effects.Play("UI_Item_Gacha_RandomBoxReasult", mGoGacha_1);
        // Matches the beginning of the name, so this hides both UI_GachaReasult and
        // UI_GachaReasultItem, but not the effects that start with UI_Item_Gacha.
        _effects.Hide("UI_GachaReasult");
        _effects.Play("UI_BlacksmithResult01", Owner);
        yield return Wait.Seconds(0.3f);
        TweenPosition.Begin(mGoGacha_1, 0.7f, mVGacha_1_OldPos + new Vector3(0, Rise, 0));
        // Waits out the tween, so the buttons appear when the card has stopped. They come before
        // the stat rows, so the player needn't wait for those.
        yield return Wait.Seconds(0.7f);
        mBtnGacha1_Ok.Owner.SetActive(true);
        ShowRetry();
        yield return Co_ResultStatus();
    }

    /// <summary>
    /// Moves the label from the given x to 0 while it shrinks from four times its size to normal; a
    /// negative start comes from the left, a positive one from the right.
    /// </summary>
    void Fly(Label label, string text, float from)
    {
        label.Text = text;
        label.Owner.SetActive(true);
        label.Transform.LocalPosition = new(from, 60, 0);
        label.Transform.LocalScale = new(4);
        TweenPosition.Begin(label.Owner, 0.3f, new(0, 60, 0));
        TweenScale.Begin(label.Owner, 0.3f, Vector3.One);
    }

    // ---- The gained stats

    IEnumerator Co_ResultStatus()
    {
        var lines = LinesOf(_item);
        mGridStat.SetActive(true);
        for (var shown = 1; shown <= lines.Count; shown++)
        {
            GUtil.FillRows(
                mGridStat,
                lines[..shown],
                (row, line) => row.Get<PopupGachaEnchantSlot>().SetData(line.Name, line.Before, line.After)
            );
            yield return Wait.Seconds(0.3f);
        }
    }

    static List<(string Name, string Before, string After)> LinesOf(ITEM_INFO item)
    {
        var row = GExcelTableMgr.ItemTable.TryGetData(item.item_id);
        var isGear = (eItemType)row.ItemType is eItemType.Equipment or eItemType.AntiqueEquipment;
        var lines = new List<(string, string, string)>();
        if (item.equipment_level > 0)
            lines.Add((GetLanguageText(isGear ? "ItemData_Equipment_Level" : "PcData_Level"), "+0", $"Lv.{item.equipment_level}"));
        if (item.enchant_level > 0)
            lines.Add((GetLanguageText("ItemData_Equipment_EnchantLevel"), "+0", $"+{item.enchant_level}"));
        if (isGear)
        {
            // The main stat is computed twice, for a copy without levels and for the item itself.
            // Gear of kind None has only the level lines.
            var (before, after) = (Plain(item), item);
            var kind = (eEquipmentType)ConstItem.GetEquipmentType(row);
            if (kind != eEquipmentType.None)
                lines.Add((ConstItem.GetMainStatName(row), ValueOf(before, row, kind), ValueOf(after, row, kind)));
            return lines;
        }
        // Other items get their stats from level 1 up to their own; a level of 0 is raised to 1,
        // so the range doesn't run backwards.
        lines.AddRange(
            ConstCollection
                .GetLevelStats(item.item_id, 1, Math.Max(1, item.equipment_level))
                .Select(static line => (line.Name, line.Value, line.Next))
        );
        return lines;
    }

    static string ValueOf(ITEM_INFO item, TData_Item row, eEquipmentType kind)
    {
        ConstItem.GetEquipmentValue(item, row, out var min, out var max);
        var most = GUtilCore.StatToValue(max);
        // A weapon shows a range such as 10 - 15, other gear only the upper value.
        return kind == eEquipmentType.Weapon ? $"{GUtilCore.StatToValue(min)} - {most}" : most;
    }

    // ---- Buttons

    [Callable]
    public void OnClick_OpenAllItems() => mGachaResult_1.OpenItem();

    [Callable]
    public void OnClick_Ok() => CloseSelf();

    /// <summary>
    /// No reason text is passed, because the card is already turned when this runs. Retry gets this
    /// method too, so a redrawn button also renews _retryTerms.
    /// </summary>
    void ShowRetry() => _retryTerms = PopupGachaEffect.SetRetryButton(mBtnGacha1_Retry, mGoodsData, true);

    [Callable]
    public void OnClick_Retry() => PopupGachaEffect.Retry(this, mGoodsData, _retryTerms, ShowRetry);
}

/// <summary>List row for a stat before and after.</summary>
public sealed class PopupGachaEnchantSlot : Component
{
    public Label txt_name,
        txt_before,
        txt_after;
    public SceneObject arrow;

    public void SetData(string statName, string before, string after)
    {
        (txt_name.Text, txt_before.Text, txt_after.Text) = (statName, before, after);
        // An empty text on either side hides the arrow; null is not allowed, since Length is read.
        arrow.SetActive(before.Length > 0 && after.Length > 0);
    }
}
