/*
 * Animates an integer on the Label of the same object. setNumberTo sets the target and starts the
 * count, OnUpdate moves _number towards it through setNumber, and the frame after the target is
 * reached ends the count and invokes _callBack.
 */
namespace Vandor.Client;

/// <summary>Label that counts towards a target number, by a tenth of the difference each frame.</summary>
public sealed class NumberLabel : Component
{
    int _number,
        _toN;
    string mTextFormat = "";
    bool mIsEnd = true;
    Label _label;

    /// <summary>Called when the target number has been reached.</summary>
    public Action _callBack;
    public int mGapUnit { get; private set; }
    public int number => _number;

    public void setNumber(int n)
    {
        _number = n;
        setText(mTextFormat.Length > 0 ? string.Format(System.Globalization.CultureInfo.InvariantCulture, mTextFormat, n) : n.ToString());
    }

    public void setText(string text)
    {
        if (_label == null)
            _label = Get<Label>();
        if (_label != null)
            _label.Text = text;
    }

    public void setTextFormat(string format) => mTextFormat = format;

    public void setNumberTo(int target) => (_toN, mIsEnd) = (target, false);

    public void addNumberTo(int delta) => _toN += delta;

    protected override void OnUpdate()
    {
        if (mIsEnd)
            return;
        if (_number != _toN)
        {
            // Integer division slows the steps down: from 0 to 100 the number goes 10, 19, 27. The
            // minimum of 1 keeps it moving when the difference is below 10.
            mGapUnit = Math.Max(1, Math.Abs((_toN - _number) / 10));
            setNumber(_number + Math.Sign(_toN - _number) * mGapUnit);
            return;
        }
        (mIsEnd, mGapUnit) = (true, 0);
        _callBack?.Invoke();
    }
}
