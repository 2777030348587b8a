namespace Vandor.Client;

/// <summary>A part of the main screen. Names behind it fade, or their words would be read together with its own.</summary>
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
        // Only as wide as what is written.
        var half = (_high.X - _low.X) / 2 * Math.Min(1, _words.PrintedSize.X / _words.Width);
        var middle = (_low.X + _high.X) / 2;
        (_low.X, _high.X) = (middle - half, middle + half);
    }

    /// <summary>Whether a rectangle of the interface touches one of them.</summary>
    public static bool Touch(Vector3 low, Vector3 high)
    {
        foreach (var part in _all)
            if (part._widget.Alpha > 0.1f && low.X < part._high.X && high.X > part._low.X && low.Y < part._high.Y && high.Y > part._low.Y)
                return true;
        return false;
    }
}
