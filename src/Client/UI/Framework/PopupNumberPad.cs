using System.Globalization;

namespace Vandor.Client;

/// <summary>Popup with a number pad for entering a whole number between two limits.</summary>
public sealed class PopupNumberPad : BasePopup
{
    public delegate void OnClickConfirm(long value);

    Label mTxtNumber;
    long mLimitMax,
        mLimitMin;
    bool mMinClear,
        mFirstClear;
    OnClickConfirm mCallBackConfirm;

    /// <summary>Asks for a whole number. The callback isn't called if the player closes the pad without confirming.</summary>
    /// <param name="x">Horizontal position of the pad, for example to the right of a popup that must stay visible.</param>
    public static void Ask(long first, long min, long max, OnClickConfirm answer, float x = 0)
    {
        if (!PopupUIWnd.TryGetPopupUI<PopupNumberPad>(nameof(PopupNumberPad)).Is(out var pad))
            return;
        pad.Transform.LocalPosition = new(x, 0, 0);
        pad.ShowNumberPad(first, max, min, answer, minclear: true);
    }

    /// <summary>Confirms the number if the pad is still open, when the player goes on in the popup beside it.</summary>
    public static void Accept()
    {
        if (PopupUIWnd.Existing(nameof(PopupNumberPad)).Is(out var pad) && pad.Active)
            pad.Get<PopupNumberPad>().OnClick_Confirm();
    }

    /// <summary>Closes the pad without an answer, when the control it was opened for is no longer visible.</summary>
    public static void Dismiss()
    {
        if (PopupUIWnd.Existing(nameof(PopupNumberPad)).Is(out var pad) && pad.Active)
            PopupUIMgr.instance.ClosePopup(pad);
    }

    public void ShowNumberPad(
        long firstNumber,
        long max,
        long min,
        OnClickConfirm onCallBackConfirm,
        int changeDepth = 0,
        bool minclear = false,
        bool firstClear = true
    )
    {
        if (!isCreatedOrSet())
            mTxtNumber = GUtilCore.GetChild<Label>(Owner, "txt_number");
        PopupUIMgr.instance.OpenPopup(Owner);
        (mLimitMax, mLimitMin, mCallBackConfirm, mMinClear, mFirstClear) = (max, min, onCallBackConfirm, minclear, firstClear);
        Write(firstNumber);
        var panel = Get<Panel>();
        if (changeDepth >= 1 && panel != null)
            panel.Depth = changeDepth;
    }

    /// <summary>The digit keys would otherwise also use skills.</summary>
    public override bool TakesKeys => true;

    /// <summary>Lets the keyboard's digits and Backspace work like the pad's buttons.</summary>
    protected override void OnUpdate()
    {
        if (TextInput.AnyFocused || !PopupUIMgr.instance.IsInLast(this))
            return;
        for (var i = 0; i < Input.Typed.Count; i++)
            if (char.IsAsciiDigit(Input.Typed[i]))
                OnClick_Number(Input.Typed[i].ToString());
        if (Input.Down(Key.Backspace))
            OnClick_Etc(eBtnType.Delete);
    }

    void Write(long number) => GUtil.SetUILabelText(mTxtNumber, number.ToString(CultureInfo.InvariantCulture));

    [Callable]
    public void OnClick_Number(string value)
    {
        if (mTxtNumber == null)
            return;
        var text = mFirstClear ? value : mTxtNumber.Text + value;
        mFirstClear = false;
        // A number too large to parse counts as the maximum.
        if (text.All(char.IsAsciiDigit))
            Write(
                long.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var number)
                    ? Math.Min(number, mLimitMax)
                    : mLimitMax
            );
    }

    [Callable]
    public void OnClick_Etc(eBtnType key)
    {
        if (mTxtNumber == null)
            return;
        switch (key)
        {
            case eBtnType.Max:
                Write(mLimitMax);
                break;
            case eBtnType.Min:
                Write(mLimitMin);
                break;
            case eBtnType.Clear:
                Write(mMinClear ? mLimitMin : 0);
                break;
            case eBtnType.Delete:
                mTxtNumber.Text = mTxtNumber.Text.Length < 2 ? "0" : mTxtNumber.Text[..^1];
                return;
            default:
                return;
        }
        mFirstClear = true;
    }

    /// <summary>While typing, the number may be below the minimum; the confirmed one is raised to it.</summary>
    [Callable]
    public void OnClick_Confirm()
    {
        if (mTxtNumber != null)
            mCallBackConfirm?.Invoke(
                Math.Max(
                    mLimitMin,
                    long.TryParse(mTxtNumber.Text, NumberStyles.None, CultureInfo.InvariantCulture, out var value) ? value : 0
                )
            );
        CloseSelf();
    }
}

/// <summary>Popup with a title and a long text to scroll through.</summary>
public sealed class PopupDescription : BasePopup
{
    public void Show(string title, string text)
    {
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
        GUtil.SetUILabelText(Owner, "txt_title", title);
        GUtil.SetUILabelText(Owner, "ScrollView/txt_label", text);
        var view = GUtilCore.GetChild<ScrollView>(Owner, "ScrollView");
        if (view != null)
            view.ResetPosition();
    }
}

public enum eBtnType
{
    Max,
    Min,
    Clear,
    Delete,
}
