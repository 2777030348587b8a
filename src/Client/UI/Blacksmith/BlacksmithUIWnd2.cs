namespace Vandor.Client;

/// <summary>The smith makes the next better thing out of one that I have.</summary>
public sealed class BlacksmithUIWnd2 : BaseUIWnd
{
    public SceneObject list,
        materials,
        detail;
    public Label txt_none,
        txt_from,
        txt_to,
        txt_gain,
        txt_price,
        txt_level;
    public Sprite spr_from,
        spr_to,
        back_from,
        back_to;
    public Button btn_upgrade;

    long _chosen;

    static FullCharInfo My => ConstUtil.GetMyCharInfo();

    static TData_Item ItemOf(int itemId) => GExcelTableMgr.ItemTable.TryGetData(itemId);

    static bool IsWorn(ITEM_INFO item) =>
        item.symboliclink_info_list.Exists(link => link.symboliclink_category == SYMBOLICLINK_CATEGORY.EQUIPMENT);

    protected override void OnEnabled()
    {
        _chosen = 0;
        WndRefresh();
    }

    public override void WndRefresh()
    {
        if (!Owner.ActiveInHierarchy)
            return;
        var gear = My
            ._itemList.Where(item => item.amount > 0 && GExcelTableMgr.EquipmentUpgradeTable.IsValidData(item.item_id))
            .OrderByDescending(IsWorn)
            .ThenByDescending(item => ItemOf(item.item_id).ItemLevel)
            .ToList();
        txt_none.Owner.SetActive(gear.Count == 0);
        if (!gear.Exists(item => item.serial_number == _chosen))
            _chosen = gear.Count > 0 ? gear[0].serial_number : 0;
        GUtil.FillRows(
            list,
            gear,
            (row, item) =>
            {
                var data = ItemOf(item.item_id);
                Show(GUtilCore.GetChild<Sprite>(row, "icon"), GUtilCore.GetChild<Sprite>(row, "back"), data);
                GUtil.SetUILabelText(row, "txt_name", ConstUtil.GetLanguageText(data.Name));
                GUtilCore.SetActive(row, "worn", IsWorn(item));
                row.Get<Button>().NormalSprite = item.serial_number == _chosen ? "row_on" : "row";
                GUtil.SetUIButtonOnClickEvent(
                    row.Get<Button>(),
                    () =>
                    {
                        _chosen = item.serial_number;
                        WndRefresh();
                    }
                );
            }
        );
        ShowChosen();
    }

    static void Show(Sprite icon, Sprite back, TData_Item data)
    {
        GUtil.SetUISpriteAtlasSpr(icon, data.IconAtlas, data.IconSprite);
        back.SpriteName = $"03_item_bg_0{data.ItemQualityType}";
    }

    public static List<(int Item, int Amount)> MaterialsOf(TData_EquipmentUpgrade row) =>
        [
            .. ((int, int)[])
                [
                    (row.MaterialItem, row.MaterialCost),
                    (row.MaterialItem2, row.MaterialCost2),
                    (row.MaterialItem3, row.MaterialCost3),
                    (row.MaterialItem4, row.MaterialCost4),
                    (row.MaterialItem5, row.MaterialCost5),
                ]
                is var all
                ? all.Where(entry => entry.Item1 > 0)
                : [],
        ];

    static long Held(int itemId) => ConstItem.GetItemAmount(itemId, true, true, true, 0);

    void ShowChosen()
    {
        var item = ConstItem.GetItemInfoBySN(_chosen);
        var upgrade = item == null ? null : GExcelTableMgr.EquipmentUpgradeTable.TryGetData(item.item_id);
        detail.SetActive(upgrade != null);
        if (upgrade == null)
            return;
        var (from, to) = (ItemOf(item.item_id), ItemOf(upgrade.ResultItemID));
        Show(spr_from, back_from, from);
        Show(spr_to, back_to, to);
        txt_from.Text = ConstUtil.GetLanguageText(from.Name);
        txt_to.Text = ConstUtil.GetLanguageText(to.Name);
        var (now, then) = (GExcelTableMgr.ItemEquipmentTable.GetData(from.ItemID), GExcelTableMgr.ItemEquipmentTable.GetData(to.ItemID));
        txt_gain.Text =
            $"{ConstUtil.GetLanguageText($"Stat_{(STAT_TYPE)then.MainStatType}")}  {now.MainStatValue} → [8fe08a]{then.MainStatValue}  (+{then.MainStatValue - now.MainStatValue})[-]";
        var needs = MaterialsOf(upgrade);
        GUtil.FillRows(
            materials,
            needs,
            (row, need) =>
            {
                var data = ItemOf(need.Item);
                Show(GUtilCore.GetChild<Sprite>(row, "icon"), GUtilCore.GetChild<Sprite>(row, "back"), data);
                GUtil.SetUILabelText(row, "txt_name", ConstUtil.GetLanguageText(data.Name));
                GUtil.SetUILabelText(
                    row,
                    "txt_amount",
                    $"[{(Held(need.Item) >= need.Amount ? "8fe08a" : "ff8a7a")}]{Held(need.Item)}[-] / {need.Amount}"
                );
            }
        );
        txt_level.Text =
            My._level < to.RequireLevel ? ConstUtil.StringFormatKey("UI_Item_Level", to.RequireLevel)
            : !needs.TrueForAll(need => Held(need.Item) >= need.Amount) ? ConstUtil.GetLanguageText("UI_Smith_Missing")
            : ConstItem.GetGold() < upgrade.GoldCost ? ConstUtil.GetLanguageText("UI_CommonText_NotEnoughGold")
            : "";
        txt_price.Text = GUtilCore.NumberToCommaText(upgrade.GoldCost);
        GUtil.SetGoldButton(btn_upgrade, txt_level.Text.Length == 0);
    }

    [Callable]
    public void OnClick_Upgrade()
    {
        PopupSendAsk.Show(true);
        GamePacket.instance.SendReq_UpgradeEquipmentItem(_chosen);
    }
}
