/*
 * Keeps a scroll bar in step with a list, in both directions. The list calls Follow from
 * UpdateBars, which fits track and thumb to the view and stores the view and the thumb's free way.
 * OnThumb needs both to turn a drag of the thumb into a movement of the list.
 */
namespace Vandor.Client;

/// <summary>Scroll bar of a list, inside the list itself: at the right edge of the visible part, or at the bottom for a horizontal
/// list.</summary>
public sealed class ListBar : Component
{
    const int ShortestThumb = 24;
    const float FromEdge = 4;

    public Widget track,
        thumb;

    ScrollView _view;
    float _way;

    protected override void OnCreated()
    {
        if (thumb != null)
            thumb.Get<TouchArea>().Dragged += OnThumb;
    }

    public void Follow(ScrollView view)
    {
        _view = view;
        if (view.Panel == null || track == null || thumb == null)
            return;
        var (content, clip, across) = (view.ContentBounds, view.Panel.FinalClip, view.Horizontal);
        var (whole, seen) = across ? (content.Size.X, clip.Z) : (content.Size.Y, clip.W);
        var spare = whole - seen;
        Owner.SetActive(spare > 0.5f);
        if (spare <= 0.5f)
            return;
        Transform.LocalPosition = across ? new(clip.X, clip.Y - clip.W / 2 + FromEdge, 0) : new(clip.X + clip.Z / 2 - FromEdge, clip.Y, 0);
        // The bar is laid out vertically, and turned for a horizontal list.
        Transform.LocalEuler = new(0, 0, across ? 90 : 0);
        track.Height = (int)seen - 4;
        // A view of 400 on a content of 1600 gives a track of 396, a thumb of 99 and a way of 297.
        thumb.Height = Math.Max(ShortestThumb, (int)(track.Height * seen / whole));
        _way = track.Height - thumb.Height;
        var passed = Maths.Clamp01((across ? clip.X - clip.Z / 2 - content.Min.X : content.Max.Y - clip.Y - clip.W / 2) / spare);
        thumb.Transform.LocalPosition = new(0, _way * (0.5f - passed), 0);
    }

    void OnThumb(Vector2 delta)
    {
        // The way is the divisor below, and it is zero or negative when the shortest thumb fills
        // the track.
        if (_view == null || _way <= 0)
            return;
        var (content, clip) = (_view.ContentBounds, _view.Panel.FinalClip);
        _view.StopMoving();
        // The content moves against the thumb, by the hidden length per unit of way: 1200 / 297,
        // about 4, for a view of 400 on 1600.
        _view.MoveRelative(
            _view.Horizontal
                ? new(-delta.X * (content.Size.X - clip.Z) / _way, 0, 0)
                : new(0, -delta.Y * (content.Size.Y - clip.W) / _way, 0)
        );
        _view.RestrictWithinBounds(instant: true);
    }
}
