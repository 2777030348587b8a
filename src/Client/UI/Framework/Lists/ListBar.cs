namespace Vandor.Client;

/// <summary>How far a list that scrolls downwards has come. It lies in the list and keeps to the right edge of what is seen.</summary>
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
        var (content, clip) = (view.ContentBounds, view.Panel.FinalClip);
        var spare = content.Size.Y - clip.W;
        Owner.SetActive(view.Vertical && spare > 0.5f);
        if (spare <= 0.5f)
            return;
        Transform.LocalPosition = new(clip.X + clip.Z / 2 - FromEdge, clip.Y, 0);
        track.Height = (int)clip.W - 4;
        thumb.Height = Math.Max(ShortestThumb, (int)(track.Height * clip.W / content.Size.Y));
        _way = track.Height - thumb.Height;
        var passed = Maths.Clamp01((content.Max.Y - clip.Y - clip.W / 2) / spare);
        thumb.Transform.LocalPosition = new(0, _way * (0.5f - passed), 0);
    }

    void OnThumb(Vector2 delta)
    {
        if (_view == null || _way <= 0)
            return;
        var spare = _view.ContentBounds.Size.Y - _view.Panel.FinalClip.W;
        _view.StopMoving();
        _view.MoveRelative(new(0, -delta.Y * spare / _way, 0));
        _view.RestrictWithinBounds(instant: true);
    }
}
