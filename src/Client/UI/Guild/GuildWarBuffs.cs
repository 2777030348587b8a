/*
 * Lists the guild war buffs, lets members pay to level them up, and lets the guild choose which
 * ones to take into a war. A row of GuildWarBuffInfo opens PopupBuyGuildWarBuff, which limits the
 * amount to what fits and can be paid, and sends it to the server. GuildWarPopupBuffSelect works
 * separately: it holds the chosen ids, redraws itself after each click and sends the whole choice
 * at the end. They share the static helpers of GuildWarBuffScrollItem, so that a buff's table row
 * and effect text are found in one way.
 */
namespace Vandor.Client;

/// <summary>Component that lists the guild war buffs of a kind. Members pay to level them up.</summary>
public sealed class GuildWarBuffInfo : Component
{
    public UIScrollViewRecycle list;
    public Label txt_guildwar_buff_desc;

    public void SetInfo(int buffType)
    {
        list.Show(
            ConstGuild.GetGuildWarBuffList_byType(buffType) ?? [],
            static (row, buff) => row.Get<GuildWarBuffScrollItem>().SetInfo(buff)
        );
        txt_guildwar_buff_desc.Text = GetLanguageText(
            buffType == 1 ? "UI_GuildWar_BuffUpgrade_Popup_Desc_WinBuffUpgrade" : "UI_GuildWar_BuffUpgrade_Popup_Desc_GuardTowerBuffUpgrade"
        );
    }
}

public sealed class GuildWarBuffScrollItem : Component
{
    /// <summary>
    /// From this level on, the gauge is full and shows MAX instead of numbers.
    /// </summary>
    public const int MaxLevel = 10;

    public Sprite spr_buff_icon,
        spr_price;
    public Slider gauge;
    public Label txt_buff_name,
        txt_buff_desc,
        txt_gauge_value,
        txt_price;

    GUILD_SUPPORT_INFO mBuffInfo;

    /// <summary>
    /// Null if the table has no row for this buff and level, so callers have to check the result.
    /// </summary>
    public static TData_GuildBuffGroupLevel RowOf(GUILD_SUPPORT_INFO buff) =>
        GExcelTableMgr.GuildBuffGroupLevelTable.TryGetData(buff.buff_id, buff.level);

    /// <summary>The buff's effect at its level, with numbers.</summary>
    public static string EffectOf(TData_GuildBuffGroupLevel row) =>
        GExcelTableMgr.StatusEffectTable.TryGetData(row.StatusEffectID) is { } effect
            ? $"{GetLanguageText(row.DetailDescription)} {GameUtil.GetBuffInfoDescription(effect, 1)}"
            : GetLanguageText(row.DetailDescription);

    /// <summary>Whether my hero has the buff, or the guild has reserved it for the next war.</summary>
    public static bool IsChosen(GUILD_SUPPORT_INFO buff, TData_GuildBuffGroupLevel row) =>
        GExcelTableMgr.GuildBuffGroupTable.TryGetData(buff.buff_id)?.BuffType == 1
            ? ConstGuild.IsGuildWarPersonalBuff(row.StatusEffectID)
            : ConstGuild.IsGuildWarTowerBuff(buff.buff_id);

    public void SetInfo(GUILD_SUPPORT_INFO buff)
    {
        // Set before the table checks, so that a click never opens the buff that this reused row
        // showed before.
        mBuffInfo = buff;
        if (GExcelTableMgr.GuildBuffGroupTable.TryGetData(buff.buff_id) is not { } group || RowOf(buff) is not { } row)
            return;
        // Buffs of type 1 are matched by the status effect of the current level's row, the others
        // by buff id, whatever their level.
        Get<Sprite>().SpriteName = IsChosen(buff, row) ? "row_on" : "row";
        GUtil.SetUISpriteAtlasSpr(spr_buff_icon, group.IconAtlas, group.IconSprite);
        txt_buff_name.Text = $"{GetLanguageText(row.Name)} Lv.{buff.level}";
        txt_buff_desc.Text = EffectOf(row);
        // The points for a level are stored in the row of the level to be reached: a buff at level
        // 4 reads row 5. Min keeps the lookup within the table's last level, where the value is no
        // longer used.
        var next = GExcelTableMgr.GuildBuffGroupLevelTable.TryGetData(buff.buff_id, Math.Min(buff.level + 1, MaxLevel))?.LevelUpExp ?? 0;
        // 30 points of 120 give 0.25; without the cast, a division of whole numbers would give 0.
        // The case before it avoids a division by zero if there is no next row.
        gauge.Value =
            buff.level >= MaxLevel ? 1
            : next == 0 ? 0
            : (float)buff.exp / next;
        txt_gauge_value.Text = buff.level >= MaxLevel ? "MAX" : $"{buff.exp} / {next}";
        txt_price.Text = GUtilCore.NumberToCommaText(row.UseNumberPerExp);
        GUtil.SetUICurrencyIcon(spr_price, row.UseItemIdPerExp);
    }

    [Callable]
    public void OnClickEnchant()
    {
        if (PopupUIWnd.TryGetPopupUI<PopupBuyGuildWarBuff>(nameof(PopupBuyGuildWarBuff)).Is(out var popup))
            popup.SetPopupEnchantGuildWarBuff(mBuffInfo);
    }
}

/// <summary>Popup for paying to level up a guild war buff.</summary>
public sealed class PopupBuyGuildWarBuff : ZonePopup<PopupBuyGuildWarBuff>
{
    public Label txt_name,
        txt_desc,
        txt_count,
        txt_gold_value;
    public Sprite spr_icon,
        spr_gold_icon;
    public Slider slider;
    public Button btn_ok;

    GUILD_SUPPORT_INFO _buff;
    /// <summary>
    /// Belongs to the level of _buff, and supplies price and currency. Fill replaces both together,
    /// because a new level can have another price.
    /// </summary>
    TData_GuildBuffGroupLevel _row;
    /// <summary>
    /// The amount stays between 1 and the maximum; both count points, not levels.
    /// </summary>
    int mPurchaseCount = 1,
        mPurchaseCountMax = 1;

    public void SetPopupEnchantGuildWarBuff(GUILD_SUPPORT_INFO buff)
    {
        Show();
        if (!Fill(buff))
            return;
        // Slider position 0 stands for an amount of 1, see OnChange_Count.
        slider.Value = 0;
        SetCount(1);
    }

    /// <summary>Other members may have leveled up the buff: keeps the chosen amount, but no more than the new maximum.</summary>
    public override void PopupRefresh()
    {
        if (ConstGuild.GetMyGuildInfo().guild_support_info_list.Find(buff => buff.buff_id == _buff.buff_id) is { } now && Fill(now))
            SetCount(mPurchaseCount);
        else
            CloseSelf();
    }

    /// <summary>Shows the buff and sets the maximum amount: as many points as the buff can still take and the hero can pay, but at least 1.
    /// False if there is no such buff.</summary>
    bool Fill(GUILD_SUPPORT_INFO buff)
    {
        (_buff, _row) = (buff, GuildWarBuffScrollItem.RowOf(buff));
        if (_row == null || GExcelTableMgr.GuildBuffGroupTable.TryGetData(buff.buff_id) is not { } group)
            return false;
        // Points up to the last level, less those already gained. At level 8 with 50 points, if
        // levels 9 and 10 take 300 and 400, there is room for 650. At the last level the sum is 0,
        // so the result isn't above 0.
        var room =
            (GExcelTableMgr.GuildBuffGroupLevelTable.TryGetDataListById(buff.buff_id) ?? [])
                .Where(row => row.BuffLevel > buff.level)
                .Sum(row => (long)row.LevelUpExp) - buff.exp;
        // Rounds down to whole points: 1000 coins at 300 each pay for 3. The condition avoids a
        // division by zero.
        var paid = _row.UseNumberPerExp > 0 ? Owned / _row.UseNumberPerExp : 0;
        // The smaller limit wins: room for 650 and money for 3 give 3. The lower bound of 1 keeps
        // the range in SetCount valid, as Clamp throws if the maximum is below the minimum. The
        // upper bound lets the long fit into an int.
        mPurchaseCountMax = (int)Math.Clamp(Math.Min(room, paid), 1, int.MaxValue);
        // Only a full buff blocks the button. Too little money is shown by the color of the price
        // and answered when OK is clicked.
        WhyNot.Set(btn_ok, room > 0, "UI_CommonText_MaxLevel");
        txt_name.Text = GetLanguageText(group.Name);
        txt_desc.Text = GuildWarBuffScrollItem.EffectOf(_row);
        GUtil.SetUISpriteAtlasSpr(spr_icon, group.IconAtlas, group.IconSprite);
        GUtil.SetUICurrencyIcon(spr_gold_icon, _row.UseItemIdPerExp);
        return true;
    }

    /// <summary>
    /// Reads the amount at each use, so it follows a change of the inventory or of _row.
    /// </summary>
    long Owned => ConstItem.GetItemAmount(_row.UseItemIdPerExp, true, true, true, 0);

    void SetCount(int count)
    {
        // Plus and minus pass their result unchecked and rely on this to stop at the ends.
        mPurchaseCount = Math.Clamp(count, 1, mPurchaseCountMax);
        txt_count.Text = GUtilCore.NumberToCommaText(mPurchaseCount);
        // Multiplied as long: 100,000 points at 50,000 each are 5,000,000,000, too much for an
        // int.
        var price = (long)mPurchaseCount * _row.UseNumberPerExp;
        txt_gold_value.Text = GUtilCore.NumberToCommaText(price);
        GUtil.SetUILabelColor(txt_gold_value, Owned >= price);
    }

    /// <summary>
    /// Spreads the slider's range from 0 to 1 over the amounts. With a maximum of 11, position 0
    /// gives 1, 0.5 gives 6 and 1 gives 11.
    /// </summary>
    [Callable]
    public void OnChange_Count() => SetCount(1 + (int)MathF.Round(slider.Value * (mPurchaseCountMax - 1)));

    [Callable]
    public void OnClick_Plus() => SetCount(mPurchaseCount + 1);

    [Callable]
    public void OnClick_Minus() => SetCount(mPurchaseCount - 1);

    [Callable]
    public void OnClick_OkBtn()
    {
        // Compared again, because a maximum of 1 doesn't mean that the player can pay for it, and
        // his money may have changed since the last redraw. The popup closes in both cases.
        if (Owned < (long)mPurchaseCount * _row.UseNumberPerExp)
            GameMsgCore.Show_Msg_CurrenyInsufficient(_row.UseItemIdPerExp);
        else
            GamePacket.instance.SendReq_GrowGuildSupport(_buff.buff_id, mPurchaseCount);
        CloseSelf();
    }
}

/// <summary>Panel for choosing the buffs that the guild takes into the war, paid from its treasury.</summary>
public sealed class GuildWarPopupBuffSelect : Component
{
    /// <summary>
    /// Limits the buffs that are offered. As only offered buffs can be chosen, it limits the choice
    /// too.
    /// </summary>
    const int Most = 3;

    public SceneObject buffs;
    public Label txt_guild_gold_value,
        txt_guild_darkaether_value,
        txt_total;
    public Button btn_ok;

    /// <summary>
    /// Holds ids instead of buff objects, so the choice outlasts an update of the guild's data.
    /// </summary>
    readonly List<int> mSelectedBuffIdList = [];

    static List<GUILD_SUPPORT_INFO> Offered => [.. (ConstGuild.GetGuildWarBuffList_byType(2) ?? []).Take(Most)];

    static long PriceOf(GUILD_SUPPORT_INFO buff) => GuildWarBuffScrollItem.RowOf(buff)?.UseNumberCast ?? 0;

    protected override void OnEnabled()
    {
        // Each opening starts from the buffs that are reserved now; a choice that was closed
        // without sending is dropped.
        mSelectedBuffIdList.Clear();
        mSelectedBuffIdList.AddRange(Offered.Where(buff => ConstGuild.IsGuildWarTowerBuff(buff.buff_id)).Select(buff => buff.buff_id));
        Draw();
    }

    /// <summary>Refreshes the treasury and the offered buffs; keeps the chosen ones.</summary>
    public void Refresh()
    {
        // A closed panel needs no update, since OnEnabled reads everything again.
        if (!Owner.Active)
            return;
        // A buff that is no longer offered has no row to deselect it with, yet its id would still
        // be sent by OnClickSelect.
        mSelectedBuffIdList.RemoveAll(static id => !Offered.Exists(buff => buff.buff_id == id));
        Draw();
    }

    void Draw()
    {
        // The price of the buffs that were reserved before is refunded first.
        var gold = ConstGuild.GetGuildGold() + (ConstGuild.GetMyGuildWarInfo()?.reserved_guild_buff_group_list ?? []).Sum(PriceOf);
        // With 500 in the treasury and 300 already reserved, gold is 800, so a new choice for 700
        // can be paid.
        var total = Offered.Where(buff => mSelectedBuffIdList.Contains(buff.buff_id)).Sum(PriceOf);
        txt_guild_gold_value.Text = GUtilCore.NumberToCommaText(gold);
        txt_guild_darkaether_value.Text = GUtilCore.NumberToCommaText(
            ConstGuild.GetMyGuildInfo()?.guild_currency_info?.guild_dark_aether ?? 0
        );
        txt_total.Text = GUtilCore.NumberToCommaText(total);
        GUtil.SetUILabelColor(txt_total, gold >= total);
        GUtil.SetGoldButton(btn_ok, gold >= total);
        WhyNot.Set(btn_ok, gold >= total ? null : GuildWarPopupBuffItem.Unpaid);
        GUtil.FillRows(
            buffs,
            Offered,
            (row, buff) =>
                row.Get<GuildWarPopupBuffItem>()
                    .SetInfo(
                        buff,
                        mSelectedBuffIdList.Contains(buff.buff_id),
                        ConstGuild.IsCanBuffBuy(),
                        () =>
                        {
                            // Remove returns false if the id wasn't chosen, so one click handler
                            // both adds and removes. Draw then updates the total and the rows.
                            if (!mSelectedBuffIdList.Remove(buff.buff_id))
                                mSelectedBuffIdList.Add(buff.buff_id);
                            Draw();
                        }
                    )
        );
    }

    [Callable]
    public void OnClickSelect()
    {
        // Sends the complete choice, not the changes. The spread makes a new collection, so
        // clearing the list at the next opening doesn't touch the one handed over.
        GamePacket.instance.SendReq_ApplicationGuildWarfare([.. mSelectedBuffIdList], GuildWarUIWnd.instance.mApplicationType);
        OnClickClose();
    }

    [Callable]
    public void OnClickClose() => Owner.SetActive(false);
}

/// <summary>List row for a buff to choose: one of several for the guild's war, or the single one that a winner gets.</summary>
public sealed class GuildWarPopupBuffItem : Component
{
    public Sprite spr_buff_icon;
    public Label txt_buff_name,
        txt_buff_desc,
        txt_gold_value;
    public SceneObject price;
    public Button btn_select;

    /// <summary>
    /// Shared by the panel's OK button and the rows, so both give the same reason.
    /// </summary>
    public static string Unpaid => StringFormatKey("UI_Why_Unpaid", GetLanguageText("Currency_GuildGold"));

    /// <summary>
    /// The row keeps no state: the caller says whether the buff is chosen and what a click does.
    /// </summary>
    public void SetInfo(GUILD_SUPPORT_INFO buff, bool selected, bool enabled, Action choose)
    {
        if (
            GExcelTableMgr.GuildBuffGroupTable.TryGetData(buff.buff_id) is not { } group
            || GuildWarBuffScrollItem.RowOf(buff) is not { } row
        )
            return;
        Get<Sprite>().SpriteName = selected ? "row_on" : "row";
        GUtil.SetUISpriteAtlasSpr(spr_buff_icon, group.IconAtlas, group.IconSprite);
        txt_buff_name.Text = $"{GetLanguageText(row.Name)} Lv.{buff.level}";
        txt_buff_desc.Text = GuildWarBuffScrollItem.EffectOf(row);
        // The price is optional. Where it isn't assigned, txt_gold_value isn't touched either.
        if (price != null)
        {
            price.SetActive(row.UseNumberCast > 0);
            GUtil.SetUICurrencyIcon(GUtilCore.GetChild<Sprite>(price, "spr_icon"), row.UseItemIdCast);
            txt_gold_value.Text = GUtilCore.NumberToCommaText(row.UseNumberCast);
        }
        // Only a buff of type 2 can be taken back, so just its button changes to cancel; a chosen
        // buff of another type keeps the select text.
        var tower = group.BuffType == 2;
        GUtil.SetUIButtonLabel(btn_select, GetLanguageText(selected && tower ? "UI_CommonText_Cancel" : "UI_CommonText_Select"));
        WhyNot.Set(btn_select, enabled ? null : Unpaid);
        // The action belongs to one buff, so it has to be set again whenever the row is filled.
        GUtil.SetUIButtonOnClickEvent(btn_select, choose);
    }
}
