/*
 * Offers a single collection item for sale, with its stats, price and 3D model.
 * ShowPopupPurchaseCollection looks up the item, stores it with the goods, opens the popup, fills
 * in the texts through PopupRefresh and loads the model through ShowModel. PopupRefresh can run
 * again at any time and redraws all but the model. The model goes through the shared
 * UIModelObjRenderTextureMgr, which OnDisabled turns off again. OnClick_Purchase passes the goods
 * to ShopUIWnd with a fixed amount of 1.
 */
namespace Vandor.Client;

/// <summary>Popup for buying a collection item, like a pet, a transformation or wings, with its 3D model and stats.</summary>
public sealed class ShopPopupPurchaseCollection : BasePopup
{
    public GoodsView view;
    public Label txt_type,
        txt_owned;
    public SceneObject stats,
        txt_terms;
    public Sprite spr_type;
    public Button btn_detail,
        btn_price;

    TData_Goods mGoodsTable;
    /// <summary>
    /// Set together with mGoodsTable and never null once that is set, so a check of mGoodsTable
    /// covers both.
    /// </summary>
    TData_Item _item;

    public void ShowPopupPurchaseCollection(TData_Goods goods)
    {
        // Goods without an item row are given up before any field is changed or the popup is
        // opened.
        if (GExcelTableMgr.ItemTable.TryGetData(goods.ItemID) is not { } item)
        {
            GLog.LogWarning("ItemData is null - " + goods.ItemID);
            return;
        }
        isCreatedOrSet();
        (mGoodsTable, _item) = (goods, item);
        PopupUIMgr.instance.OpenPopup(Owner);
        PopupRefresh();
        // Loaded once per opening and not in PopupRefresh, so a refresh doesn't load the model
        // again or reset its rotation.
        ShowModel();
    }

    protected override void OnDisabled() => UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture_False();

    public override void PopupRefresh()
    {
        // A refresh may come before the popup has been given goods.
        if (mGoodsTable == null)
            return;
        view.Show(mGoodsTable);
        txt_owned.Text = GetLanguageText(ConstItem.IsHaveItem(_item.ItemID) ? "UI_CommonText_Own" : "UI_CommonText_None");
        txt_type.Text = ConstCollection.GetGradeText(new ITEM_INFO { item_id = _item.ItemID });
        var icon = ConstCollection.GetPetTypeIcon(_item.ItemID);
        // Items without a type icon hide the sprite, which may still hold the icon of the item
        // shown before.
        spr_type.Owner.SetActive(icon != null);
        if (icon != null)
            spr_type.SpriteName = icon;
        txt_terms.SetActive(GoodsView.IsForMoney(mGoodsTable));
        btn_detail.Owner.SetActive(HasDetails);
        // The price is always for one piece, and the button also gets the reason, if there is one,
        // why the goods can't be bought.
        GoodsView.ShowPrice(btn_price, mGoodsTable, 1, GoodsView.WhyNotFor(mGoodsTable));
        GUtil.FillRows(
            stats,
            StatsOf(_item.ItemID),
            (row, line) =>
            {
                GUtil.SetUISprite(row, "spr_icon", line.Icon);
                GUtil.SetUILabelText(row, "txt_name", line.Name);
                GUtil.SetUILabelText(row, "txt_value", line.Value);
            }
        );
    }

    /// <summary>The item's stats at level 1; for a transformation also its duration and its skills.</summary>
    static List<ConstCollection.StatLine> StatsOf(int item)
    {
        var lines = ConstCollection.GetLevelStats(item, 1, 1);
        // Only transformations have a row in this table; other items keep their plain stats.
        if (GExcelTableMgr.ItemChangeformLevelTable.TryGetData(item, 1) is not { } shape)
            return lines;
        var time = ChangeTimeSecToOneString(shape.Duration, -1);
        var at = lines.FindIndex(static line => line.Icon == "01_icon_limited");
        List<ConstCollection.StatLine> own = [new("01_icon_duration", GetLanguageText("UI_CommonText_Duration"), time, time)];
        if (ConstChangeform.GetSkillsInstead(item) is { Length: > 0 } skills)
            own.Add(new("icon_skills", GetLanguageText("UI_Changeform_SkillsInstead"), skills, skills));
        // The extra lines go right before the line with the limited icon, or to the end if there
        // is none. If that line is at index 2 of four, duration and skills take 2 and 3, and it
        // moves to 4.
        lines.InsertRange(at < 0 ? lines.Count : at, own);
        return lines;
    }

    // ---- The 3D model

    /// <summary>Camera position for wings, which are higher and wider than the hero.</summary>
    static readonly Vector3 SpreadWings = new(0, 1.25f, -8.5f);

    /// <summary>
    /// The first table that knows the item decides: mount, pet, transformation, then wings. An item
    /// in none of them leaves the popup without a model. Each branch calls Film first, then loads
    /// the model, then sets its rotation, and moves the camera last if it needs to.
    /// </summary>
    void ShowModel()
    {
        var (id, mine) = (_item.ItemID, GetCurrentPlayerClassId_Int());
        if (GExcelTableMgr.ItemMountTable.TryGetData(id) is { } mount)
            ShowEntity(mount.EntityID, ConstUIModelTexPos.Key_Pos_PurchaseCollectionMount, ConstUIModelTexPos.Key_UIModelRotMount);
        else if (GExcelTableMgr.ItemPetTable.TryGetData(id) is { } pet)
            ShowEntity(pet.EntityID, ConstUIModelTexPos.Key_Pos_PurchaseCollectionPet, ConstUIModelTexPos.Key_UIModelRotPet);
        else if (GExcelTableMgr.ItemChangeformTable.TryGetData(id) is { } shape)
        {
            // Other transformations replace the hero with an entity, which is loaded like a mount
            // or a pet. HeroChange instead builds a character model of ChangeformClassType from
            // the item's mesh parts.
            if (shape.ChangeformType != (int)eChangeformType.HeroChange)
            {
                ShowEntity(
                    shape.EntityID,
                    ConstUIModelTexPos.Key_Pos_PurchaseCollectionChangeform,
                    ConstUIModelTexPos.Key_UIModelRotChangeform
                );
                return;
            }
            var body = new PartFullSet();
            body.SetHeroChangeMeshInfo(new ITEM_INFO { item_id = id, equipment_level = 1 });
            Film(ConstUIModelTexPos.Key_Pos_PurchaseCollectionChangeform, 0);
            UIModelObjRenderTextureMgr.LoadUICharModel(shape.ChangeformClassType, body);
            UIModelObjRenderTextureMgr.SetUIModelRotation(ConstUIModelTexPos.Key_UIModelRotChangeform);
            UIModelObjRenderTextureMgr.SetCamPosVector3(SpreadWings);
        }
        else if (GExcelTableMgr.ItemWingTable.IsValidData(id))
        {
            // The hero wears the wings with his own equipment, but without costumes, which might hide them.
            Film(ConstUIModelTexPos.Key_Pos_PurchaseCollectionWing, mine);
            UIModelObjRenderTextureMgr.LoadMyUICharModel(
                ConstModelObj.NewPartFullSet(
                    mine,
                    ConstItem.GetCurrentEquipItemList(),
                    new List<int> { id },
                    GetMyCustomModelInfo(),
                    null,
                    true
                )
            );
            UIModelObjRenderTextureMgr.SetUIModelRotation(default);
            UIModelObjRenderTextureMgr.SetCamPosVector3(SpreadWings);
        }
    }

    /// <summary>
    /// Turns on the model display at the named place. Class 0 is passed for models that aren't the
    /// player's own hero; only the wings pass his class.
    /// </summary>
    static void Film(string place, int classId) =>
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture(ConstUIModelTexPos.Key_UICameraPosDefault, new(place, classId));

    static void ShowEntity(int entity, string place, Vector3 turned)
    {
        // Checked before Film, so a missing entity row leaves the display off. The popup itself
        // stays open and can still be used.
        if (GExcelTableMgr.EntityTable.TryGetData(entity) is not { } row)
        {
            GLog.LogWarning("EntityData is null - " + entity);
            return;
        }
        Film(place, 0);
        UIModelObjRenderTextureMgr.LoadUIModel(row);
        UIModelObjRenderTextureMgr.SetUIModelRotation(turned);
    }

    // ---- Clicks

    /// <summary>Whether there is a popup with more details: for pets with skills, and for transformations that change how the hero
    /// fights.</summary>
    bool HasDetails =>
        GExcelTableMgr.ItemCollectionTable.TryGetData(_item.ItemID) is { IsGrowMaterial: 0 }
        && (
            PopupPetInfo.SkillsOf(_item.ItemID).Count > 0
            || GExcelTableMgr.ItemChangeformTable.TryGetData(_item.ItemID) is { ChangeformType: not (int)eChangeformType.HeroChange }
        );

    [Callable]
    public void OnClick_DetailInfoBtn()
    {
        // The second branch needs no check of its own for a transformation: HasDetails shows the
        // button only for pets with skills and for transformations other than HeroChange.
        if (GExcelTableMgr.ItemPetTable.TryGetData(_item.ItemID) is { } pet)
        {
            if (PopupUIWnd.TryGetPopupUI<PopupPetInfo>(nameof(PopupPetInfo)).Is(out var popup))
                popup.SetPetInfo(pet);
        }
        else if (PopupUIWnd.TryGetPopupUI<PopupChangeformInfo>(nameof(PopupChangeformInfo)).Is(out var popup))
            popup.SetChangeformInfo(GExcelTableMgr.ItemChangeformTable.TryGetData(_item.ItemID), true);
    }

    [Callable]
    public void OnClick_Purchase()
    {
        // The terms are checked first, with PopupRefresh handed over for drawing the current ones.
        // Only then is the shop window needed, and without it nothing is sent.
        if (Terms.Hold(view.ShownTerms, GoodsView.TermsOf(mGoodsTable, 1), PopupRefresh) && ShopUIWnd.instance != null)
            ShopUIWnd.instance.BuyPurchaseAndGoodsCheck(mGoodsTable, 1);
    }

    [Callable]
    public void OnClick_Terms() => PopupTerms.Open(PopupTerms.eTermsType.Withdraw);
}
