namespace Vandor.Client;

/// <summary>Card with an item from a box. It lies face down; the first click turns it over, the next ones open the popup about the
/// item.</summary>
public sealed class PopupGachaResultItem : Component
{
    const float openTime = 0.5f;

    static readonly Curve animOpenCurve = new(new Curve.KeyPoint(0, 0), new Curve.KeyPoint(1, 1));

    public ItemSlotEquip cell;
    public SceneObject front;
    public Sprite spr_card_back,
        spr_card_front;
    public Label txt_lock_level,
        txt_name;

    readonly OwnEffects _effects = new();
    Routine _turning;

    /// <summary>Called when the card has been turned over.</summary>
    public Action _CallBackOpened { private get; set; }
    public bool _isOpened { get; private set; }
    public bool _isOpening { get; private set; }

    /// <summary>Whether this is the last of eleven cards, which holds the best item and has a sound of its own.</summary>
    public bool IsLast { get; set; }

    TData_Item Row => cell._itemData;
    bool IsGreat => Row is { ItemQualityType: >= (int)eItemQualityType.Legendary };

    public void ShowItem(ITEM_INFO item)
    {
        CloseItem();
        cell.Clear();
        cell.SetItemInfo(item, true, true);
        if (Row == null)
            return;
        txt_name.Text = ConstItem.GetItemColorName(Row);
        txt_lock_level.Text = ConstItem.IsShowLockText(Row) ? $"Lv.{Row.RequireLevel}" : "";
        var kind = IsGreat ? "00" : "01";
        spr_card_back.SpriteName = $"15_gacha_mount_{kind}_card_back";
        spr_card_front.SpriteName = $"15_gacha_mount_{kind}_card_front";
    }

    public void CloseItem()
    {
        StopRoutine(_turning);
        (_isOpened, _isOpening) = (false, false);
        Turn(180);
    }

    /// <summary>Plays a glow around a rare item's card before it is turned over.</summary>
    public void ShowActiveEffect()
    {
        if (Grade is { } grade)
            _effects.Play($"UI_Item_Gacha_{grade}_Back", Owner);
    }

    string Grade =>
        Row == null ? null
        : Row.ItemQualityType == (int)eItemQualityType.Mythic ? "Ultimate"
        : Row.ItemQualityType == (int)eItemQualityType.Legendary ? "Legend"
        : cell._itemInfo is { forge_level: > 0 } ? "Masterpiece"
        : null;

    public void OpenItem()
    {
        if (_isOpening || _isOpened || !ActiveAndEnabled)
            return;
        _isOpening = true;
        _effects.Play($"UI_Item_Gacha_{Grade ?? "Normal"}_Touch", Owner);
        if (IsLast)
            SoundMgr.instance.PlaySoundEffect("UI_NewInfo");
        else
            SoundMgr.instance.PlaySoundEffect("UI_ItemMake", noSkip: true);
        _turning = StartRoutine(Open());
    }

    IEnumerator Open()
    {
        for (var time = 0f; time < openTime; time += Clock.Delta)
        {
            Turn(180 - animOpenCurve.Evaluate(time / openTime) * 180);
            yield return null;
        }
        Turn(0);
        (_isOpened, _isOpening) = (true, false);
        _CallBackOpened?.Invoke();
    }

    /// <summary>Turns the card around its vertical axis by changing its width. Front and back are swapped at 90 degrees, where it is
    /// narrowest.</summary>
    void Turn(float degrees)
    {
        var isFront = degrees < 90;
        Transform.LocalScale = Transform.LocalScale with
        {
            X = Transform.LocalScale.Y * MathF.Max(0.02f, MathF.Abs(MathF.Cos(degrees * MathF.PI / 180))),
        };
        front.SetActive(isFront);
        spr_card_back.Owner.SetActive(!isFront);
    }

    protected override void OnDisabled()
    {
        _effects.Clear();
        _isOpening = false;
    }

    [Callable]
    public void OnClick()
    {
        if (_isOpened)
            cell.OnClick();
        else
            OpenItem();
    }
}
