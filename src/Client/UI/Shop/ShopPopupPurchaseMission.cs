/*
 * Fills two purchase popups, one listing the phases of a mission and one the contents of a
 * package, together with the rows of their lists. SetPopupPurchase passes the goods to the base
 * class and scrolls the list back, while ShowPopup reads the inherited mGoodsTable, looks up the
 * table rows and hands each list row its data through a callback. For a mission, the hero's own
 * progress record decides the claim state of each phase, and that state drives the row's button,
 * label and finish mark.
 */
namespace Vandor.Client;

/// <summary>Popup for buying a mission, with the rewards of its phases. Once the hero has it, the rewards can be claimed here.</summary>
public sealed class ShopPopupPurchaseMission : ShopPopupPurchase
{
    public SceneObject shop,
        noshop;
    public Label txt_notice;
    public UIScrollViewRecycle list;

    public override void SetPopupPurchase(TData_Goods goods)
    {
        base.SetPopupPurchase(goods);
        list.ResetPosition();
    }

    public override void ShowPopup()
    {
        base.ShowPopup();
        var id = ConstShop.TryGetMissionID(mGoodsTable.GoodsID);
        var mission = ConstQuest.GetMissionInfoByMissionID(id);
        // A null record means the hero does not have the mission yet, so exactly one of the two
        // objects is shown.
        shop.SetActive(mission == null);
        noshop.SetActive(mission != null);
        if (mission != null)
            txt_priority.Owner.SetActive(false);
        txt_notice.Text = GetLanguageText(mGoodsTable.Descriptions);
        List<TData_MissionPhase> phases = GExcelTableMgr.MissionPhaseTable.TryGetDataListById(id) ?? [];
        // The progress passed on is null without a mission record, which lets a row tell "not
        // bought" from "bought, progress 0". phases[0] is read inside the row callback, where
        // there is a phase to show, so the empty fallback list needs no guard.
        list.Show(
            phases,
            (row, phase) =>
                row.Get<ShopMissionScrollItem>()
                    .SetData(phase, ClaimOf(mission, phase, phase.Index == phases[0].Index), mission?.objective_value)
        );
    }

    /// <summary>
    /// The order of the checks matters: a phase that was already claimed has usually met its
    /// objective too, so Completed is tested first. With phase_index 2 and objective_value 50,
    /// phases 1 and 2 are Completed, a phase 3 that needs 40 is Claim_Enabled and a phase 4 that
    /// needs 80 is Claim_Disabled. Without a mission both tests fail and only the disabled states
    /// remain.
    /// </summary>
    static ShopMissionScrollItem.eClaimType ClaimOf(MISSION_INFO mission, TData_MissionPhase phase, bool isFirst) =>
        mission != null && mission.phase_index >= phase.Index ? ShopMissionScrollItem.eClaimType.Completed
        : mission != null && mission.objective_value >= phase.ObjectiveValue
            ? isFirst ? ShopMissionScrollItem.eClaimType.Claim_Immediate
                : ShopMissionScrollItem.eClaimType.Claim_Enabled
        : isFirst ? ShopMissionScrollItem.eClaimType.Claim_Disabled_Immediate
        : ShopMissionScrollItem.eClaimType.Claim_Disabled;

    protected override void ShowTerms()
    {
        base.ShowTerms();
        GUtil.SetUILabelText(txt_terms, "txt", GetLanguageText("UI_Shop_WithdrawSubscribe_Impossible"));
    }

    /// <summary>
    /// Replaces the inherited click handling with nothing, so a click on the terms has no effect in
    /// this popup.
    /// </summary>
    [Callable]
    public override void OnClick_Terms() { }
}

/// <summary>List row for a phase of the mission.</summary>
public sealed class ShopMissionScrollItem : Component
{
    /// <summary>
    /// Joins two facts: whether the reward can be claimed, and whether the phase is the first in
    /// the list. The Immediate values mark that first phase and only change the button's label.
    /// </summary>
    public enum eClaimType
    {
        Claim_Immediate,
        Claim_Enabled,
        Claim_Disabled_Immediate,
        Claim_Disabled,
        Completed,
    }

    public ItemSlotEquip cell;
    public Label txt_desc;
    public Button btn_claim;
    public SceneObject finish;

    /// <summary>
    /// Kept from SetData because the click handler gets no arguments and takes the mission ID from
    /// here.
    /// </summary>
    TData_MissionPhase mPhaseData;
    eClaimType mClaimType;

    /// <summary>Shows a phase; <paramref name="done"/> is the progress, or null before the mission is bought.</summary>
    public void SetData(TData_MissionPhase missionPhase, eClaimType claimType, long? done)
    {
        (mPhaseData, mClaimType) = (missionPhase, claimType);
        var isEnabled = claimType is eClaimType.Claim_Immediate or eClaimType.Claim_Enabled;
        cell.SetItemID(missionPhase.RewardItemID, missionPhase.RewardAmount);
        txt_desc.Text = StringFormatKey(missionPhase.Descriptions, missionPhase.ObjectiveValue);
        // Progress is added only while it falls short: 30 of 50 appends " (30/50)", but 50 of 50
        // appends nothing. A null progress fails the pattern and is skipped too.
        if (done is { } value && value < missionPhase.ObjectiveValue)
            txt_desc.Text += $" ({GUtilCore.NumberToCommaText(value)}/{GUtilCore.NumberToCommaText(missionPhase.ObjectiveValue)})";
        btn_claim.Owner.SetActive(claimType != eClaimType.Completed);
        finish.SetActive(claimType == eClaimType.Completed);
        // The reason depends on the progress: null means the mission has to be bought first, any
        // number means the objective is not reached.
        WhyNot.Set(btn_claim, isEnabled, done == null ? "UI_Shop_Mission_BuyFirst" : "SVR_ERROR_QUEST_NOT_READY");
        GUtil.SetUIButtonLabel(
            btn_claim,
            GetLanguageText(
                claimType is eClaimType.Claim_Immediate or eClaimType.Claim_Disabled_Immediate ? "UI_Shop_ReceiveNow" : "UI_Shop_Receive"
            )
        );
    }

    [Callable]
    public void OnClick_Claim()
    {
        if (mClaimType is not (eClaimType.Claim_Disabled or eClaimType.Completed))
            GamePacket.instance.SendReq_RewardMission(mPhaseData.MissionID);
    }
}

/// <summary>Popup for buying a package, with a list of its items for the hero's class.</summary>
public sealed class ShopPopupPurchasePackage : ShopPopupPurchase
{
    public UIScrollViewRecycle list;

    public override void SetPopupPurchase(TData_Goods goods)
    {
        base.SetPopupPurchase(goods);
        list.ResetPosition();
    }

    public override void ShowPopup()
    {
        base.ShowPopup();
        // Without reward rows there is nothing to list, so the method logs the item ID and ends
        // before list.Show.
        if (GExcelTableMgr.ItemTreasureBoxRewardTable.TryGetDataListById(mGoodsTable.ItemID) is not { } contents)
        {
            GLog.LogWarning("TreasureBox is null - " + mGoodsTable.ItemID);
            return;
        }
        // Both the reward row and the item itself can be limited to a class, so both must fit.
        // Rewards with no item row are dropped here, which the callback relies on.
        list.Show(
            contents.FindAll(row =>
                IsForMyClass(row.ClassID)
                && GExcelTableMgr.ItemTable.TryGetData(row.RewardItemID) is { } item
                && IsForMyClass(item.RequireClassID)
            ),
            (row, content) =>
            {
                // The filter returns reward rows, not items, so the item is looked up again; the
                // filter has already shown that it exists.
                var item = GExcelTableMgr.ItemTable.TryGetData(content.RewardItemID);
                var time = ConstItem.GetDurationString_GivenDurationHour(ConstItem.GetDurationHour(item, content, mGoodsTable));
                row.Get<ShopPackageScrollItem>().SetItem(item, content.MinAmount, content.MaxAmount, time);
            }
        );
    }
}

/// <summary>List row for an item of a package.</summary>
public sealed class ShopPackageScrollItem : Component
{
    public ItemSlotEquip cell;
    public Label txt_name;

    public void SetItem(TData_Item item, int minCount, int maxCount, string strDuration)
    {
        // The slot always gets an amount of 1, since the real count stands in the text beside it.
        cell.SetItemID(item.ItemID, 1);
        var isTicket = item.ItemType == (int)eItemType.Token;
        // A range wins over the item type: 1 to 3 reads "1~3" even for a Token. With equal bounds,
        // a Token puts its count into the duration text and other items show a plain count.
        var count =
            minCount != maxCount ? StringFormatKey("UI_CommonText_Count", $"{minCount}~{maxCount}")
            : isTicket ? StringFormatKey("UI_DurationItem_Info_Desc_3", minCount)
            : StringFormatKey("UI_CommonText_Count", GUtilCore.NumberToCommaText(minCount));
        // The duration goes on a coloured second line, left out when it is empty and for Tokens.
        txt_name.Text =
            $"{GetLanguageText(item.Name)} {count}" + (isTicket || string.IsNullOrEmpty(strDuration) ? "" : $"\n[ff8a7a]{strDuration}[-]");
    }
}
