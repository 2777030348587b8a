namespace Vandor.Client;

/// <summary>Component for texts and widgets of the main screen. Entity names behind them fade out, since overlapping texts can't be
/// read.</summary>
[UpdateOrder(90)]
public sealed class CoversNames : Component
{
    static readonly List<CoversNames> _all = [];

    static void ResetStatics() => _all.Clear();

    Widget _widget;
    Label _words;
    Vector3 _low,
        _high;

    protected override void OnCreated() => (_widget, _words) = (Get<Widget>(), Get<Label>());

    protected override void OnEnabled() => _all.Add(this);

    protected override void OnDisabled() => _all.Remove(this);

    protected override void OnLateUpdate()
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        _widget.GetCorners(corners);
        (_low, _high) = (corners[0], corners[2]);
        if (_words == null || _words.Width == 0)
            return;
        // A text only counts with its printed width, which can be less than its label's.
        var half = (_high.X - _low.X) / 2 * Math.Min(1, _words.PrintedSize.X / _words.Width);
        var middle = (_low.X + _high.X) / 2;
        (_low.X, _high.X) = (middle - half, middle + half);
    }

    /// <summary>Whether a rectangle overlaps any of these widgets.</summary>
    public static bool Touch(Vector3 low, Vector3 high)
    {
        foreach (var part in _all)
            if (part._widget.Alpha > 0.1f && low.X < part._high.X && high.X > part._low.X && low.Y < part._high.Y && high.Y > part._low.Y)
                return true;
        return false;
    }
}
