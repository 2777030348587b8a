/*
 * Holds small interface controls that share no state: a limited number input, a placeholder for an
 * empty text field, a rounding slider, a toggle button and two item icons. In the number input,
 * value is what counts, and the text field and the slider only display it. OnTyped and OnSlid turn
 * the player's input into a new value, update the other display and then call onValueChanged. The
 * code's own writes to both displays go through Write, whose flag makes those two handlers ignore
 * them. The item icons keep the id they were given, so that a later click can open its tooltip.
 */
namespace Vandor.Client;

/// <summary>Input for a whole number between two limits, by typing or with a slider.</summary>
public sealed class UIMultipleIntInput : Component
{
    public delegate void OnValueChangedDelegate(int value);

    public TextInput input;
    public Slider slider;
    public int startValue = 1,
        min = 1,
        max = 10;
    public bool useMinus;
    public OnValueChangedDelegate onValueChanged;
    /// <summary>
    /// True while the code itself sets the field or the slider, so that their Changed handlers
    /// don't take this for input by the player.
    /// </summary>
    bool _writing,
        _isNew;

    public int value { get; set; }

    /// <summary>Whether the player is typing into such an input. Unlike other text fields, it leaves Enter and the back key to its
    /// window.</summary>
    public static bool IsTyped =>
        Events.Selected.Is(out var typed) && typed.GetInParents<UIMultipleIntInput>().Is(out var amount) && amount.input.Focused;

    protected override void OnCreated() => value = startValue;

    protected override void OnEnabled()
    {
        if (input != null)
        {
            // With useMinus the field must let a minus sign through, so only OnTyped filters the
            // text then.
            input.DigitsOnly = !useMinus;
            input.Changed.Add(OnTyped);
        }
        if (slider != null)
            slider.Changed.Add(OnSlid);
        SetMinMax(min, max);
        UpdateInput();
        _isNew = true;
    }

    /// <summary>Focuses the field after it was shown, so that the player can type the amount at once.</summary>
    protected override void OnUpdate()
    {
        if (!_isNew)
            return;
        _isNew = false;
        // There is nothing to type if both limits are equal, and a field that already has the
        // focus keeps it.
        if (input != null && max > min && input.ActiveAndEnabled && !TextInput.AnyFocused && PopupUIMgr.instance.IsInLast(this))
            input.Focused = true;
    }

    /// <summary>
    /// Undoes the registrations of OnEnabled; otherwise showing the input again would register the
    /// handlers a second time.
    /// </summary>
    protected override void OnDisabled()
    {
        if (input != null)
            input.Changed.Remove(OnTyped);
        if (slider != null)
            slider.Changed.Remove(OnSlid);
    }

    /// <summary>
    /// Changes the limits and the slider only: value isn't clamped, the text isn't rewritten and
    /// onValueChanged isn't called.
    /// </summary>
    public void SetMinMax(int newMin, int newMax)
    {
        (min, max) = (newMin, newMax);
        // Both ends count as positions: limits 1 and 10 give 10 steps.
        if (slider != null)
            slider.Steps = max - min + 1;
        UpdateSlider();
    }

    /// <summary>
    /// Clamps a number that differs from the current value and reports the result: with limits 1
    /// and 10, 15 becomes 10. The callback runs even if clamping leads back to the old value, and
    /// it runs before the field and the slider are updated.
    /// </summary>
    public void SetValue(int newValue)
    {
        if (newValue != value)
        {
            value = Math.Min(max, Math.Max(min, newValue));
            InvokeOnChangeValue();
        }
        UpdateInput();
        UpdateSlider();
    }

    public void InvokeOnChangeValue() => onValueChanged?.Invoke(value);

    void Write(Action change)
    {
        // Restores the earlier state instead of false, so that a nested Write doesn't end the
        // outer one early. The finally block does it after an exception too; otherwise later input
        // would be ignored.
        var before = _writing;
        _writing = true;
        try
        {
            change();
        }
        finally
        {
            _writing = before;
        }
    }

    public void UpdateInput()
    {
        if (input != null)
            Write(() => input.Text = value.ToString(System.Globalization.CultureInfo.InvariantCulture));
    }

    public void UpdateSlider()
    {
        // Shows value as its share of the range: 4 between 1 and 10 gives 3/9, a third. Equal
        // limits are handled first, because they would divide by zero: the slider is then full, or
        // empty if max is 0.
        if (slider != null)
            Write(() =>
                slider.Value =
                    max == 0 ? 0
                    : max == min ? 1
                    : (float)(value - min) / (max - min)
            );
    }

    void OnTyped()
    {
        if (_writing)
            return;
        var text = input.Text;
        // Measures the leading part that can be a number: with useMinus, "-12a3" is cut to "-12".
        var length = useMinus && text.StartsWith('-') ? 1 : 0;
        while (length < text.Length && char.IsAsciiDigit(text[length]))
            length++;
        text = text[..length];
        if (int.TryParse(text, out var typed))
        {
            if (typed == value)
            {
                // Remove characters typed after the number, even if its value is unchanged.
                if (text != input.Text)
                    UpdateInput();
                return;
            }
            // Clamps while the player types: with max 10, typing 25 puts 10 into the field at
            // once. A lone minus sign or a number too large for an int gets no further than the
            // next branch, which leaves value and text alone. An empty field counts as min but
            // stays empty.
            value = Math.Max(min, Math.Min(max, typed));
            UpdateInput();
        }
        else if (text.Length > 0)
            return;
        else
            value = min;
        UpdateSlider();
        InvokeOnChangeValue();
    }

    void OnSlid()
    {
        if (_writing)
            return;
        // Reverses the calculation of UpdateSlider and rounds to a whole number: with limits 1 and
        // 10, 0.5 gives 1 + round(4.5) = 5, because a half is rounded to the even number.
        var slid =
            max < 1 ? min
            : min == max ? max
            : min + (int)MathF.Round(slider.Value * (max - min));
        if (slid == value)
            return;
        value = slid;
        UpdateInput();
        InvokeOnChangeValue();
    }
}

/// <summary>Component that shows a placeholder object in an empty text field until the player selects it.</summary>
public sealed class UIInputExtraStartingValue : Component
{
    public SceneObject extrnalStartingValue;

    TextInput _input;
    bool isSelected;

    protected override void OnCreated() => _input = Get<TextInput>();

    protected override void OnStarted() => _input.Changed.Add(OnChange);

    protected override void OnEnabled() => OnChange();

    protected override void OnSelect(bool value)
    {
        isSelected = value;
        OnChange();
    }

    void OnChange()
    {
        // An empty field hides the placeholder while it is selected and shows it again when the
        // selection leaves it.
        if (extrnalStartingValue != null && _input != null)
            extrnalStartingValue.SetActive(_input.Text.Length == 0 && !isSelected);
    }
}

/// <summary>Component that rounds a slider's value up to the next step.</summary>
public sealed class UISliderDivideSteps : Component
{
    /// <summary>Tolerance for rounding errors, so that a value already on a step isn't rounded up to the next.</summary>
    const float Hair = 0.001f;

    public Slider mSlider;
    public float _DivideUnit = 100;

    protected override void OnStarted()
    {
        if (mSlider != null)
            return;
        mSlider = Get<Slider>();
        // With unit 100, 0.123 becomes ceiling(12.299) / 100 = 0.13. Rounding 0.13 again gives
        // 0.13, so the assignment settles even if it raises Changed itself.
        if (mSlider != null)
            mSlider.Changed.Add(() => mSlider.Value = MathF.Ceiling(mSlider.Value * _DivideUnit - Hair) / _DivideUnit);
    }
}

/// <summary>Toggle button with one sprite for each state.</summary>
public sealed class KX_UIToggleBtn : Component
{
    /// <summary>
    /// Sprite for the on state, despite its name.
    /// </summary>
    public string mOldSprName = "";
    string _off;

    public bool value { get; private set; }

    [Callable]
    public void OnClick() => SetUIToggleValue(!value);

    public void SetUIToggleValue(bool on)
    {
        value = on;
        var (sprite, button) = (Get<Sprite>(), Get<Button>());
        if (sprite == null)
            return;
        // Taken once, at the first call: whatever sprite is shown then counts as the off sprite
        // from there on.
        _off ??= sprite.SpriteName;
        sprite.SpriteName = on ? mOldSprName : _off;
        if (button != null)
            button.NormalSprite = sprite.SpriteName;
    }
}

/// <summary>Item icon that opens the item's tooltip when clicked.</summary>
public sealed class IItemID : Component
{
    int mItemID;

    public void SetItemId(int itemId)
    {
        mItemID = itemId;
        if (GExcelTableMgr.ItemTable.GetData(itemId, out var row))
            GUtil.SetUISpriteAtlasSpr(Get<Sprite>(), row.IconAtlas, row.IconSprite);
    }

    [Callable]
    public void OnClick() => PopupTooltip.ShowFor(mItemID, Get<Sprite>());
}

/// <summary>Item icon with quality frame, quality letter and amount. A click opens the item's tooltip.</summary>
public sealed class IItemID2 : Component
{
    int mItemID;

    public void InitItem(bool bText)
    {
        // 0 marks an empty slot, for which OnClick opens no tooltip.
        mItemID = 0;
        GUtil.SetUISprite(Get<Sprite>(), "03_item_bg_01");
        GUtil.SetUILabelText(Owner, "txt_quality", "");
        if (bText)
            GUtil.SetUILabelText(Owner, "txt_count", "");
    }

    public void SetItemId(int itemId)
    {
        mItemID = itemId;
        if (!GExcelTableMgr.ItemTable.TryGetData(itemId, out var row))
            return;
        GUtil.SetUISprite(Get<Sprite>(), $"03_item_bg_0{row.ItemQualityType}");
        GUtil.SetUISpriteAtlasSpr(Owner, "spr_item", row.IconAtlas, row.IconSprite);
        var quality = GExcelTableMgr.ItemQualityTypeTable.TryGetData(row.ItemQualityType);
        // The letter is hidden only if the item's type has a row that doesn't ask for it; a
        // missing type row doesn't hide it.
        var hidden = GExcelTableMgr.ItemTypeTable.TryGetData(row.ItemType) is { IsShowQualityLetter: not 1 };
        GUtil.SetUILabelText(Owner, "txt_quality", quality == null || hidden ? "" : $"[{quality.ColorCode}]{quality.QualityLetter}");
    }

    /// <summary>
    /// Leaves out the amount for 1 and for negative counts; 0 is still shown.
    /// </summary>
    public void SetItemId(int itemId, long count) => SetItemId(itemId, count is 1 or < 0 ? "" : GUtilCore.NumberToCommaText(count));

    public void SetItemId_ShowCountAbsolutely(int itemId, long count) => SetItemId(itemId, GUtilCore.NumberToCommaText(count));

    public void SetItemId(int itemId, string txt)
    {
        SetItemId(itemId);
        GUtil.SetUILabelText(Owner, "txt_count", txt);
    }

    [Callable]
    public void OnClick()
    {
        if (mItemID != 0)
            PopupTooltip.ShowFor(mItemID, Get<Sprite>());
    }
}
