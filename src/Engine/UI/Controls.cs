using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Button that runs handlers when tapped. Its state determines sprite and colour. A disabled button still blocks taps from
/// reaching what is behind it.</summary>
public sealed class Button : Component
{
    [Field]
    public Bindings Tapped { get; set; } = new();

    [Field]
    bool _interactable = true;

    [Field]
    string _normalSprite = "";
    public Sprite? Target;

    /// <summary>The text or icon on the button, which is dimmed while the button is disabled.</summary>
    public Widget? Caption;
    public string HoverSprite = "",
        PressedSprite = "",
        DisabledSprite = "";
    public Color Normal = Color.White,
        Hover = new(1.3f, 1.3f, 1.3f),
        Pressed = new(0.8f, 0.8f, 0.8f),
        Disabled = new(0.55f, 0.55f, 0.58f);

    /// <summary>Scale of the button while it is pressed.</summary>
    public float PressedScale = 0.97f;
    bool _hovered,
        _pressed;
    Vector3? _scaleBefore;

    public string NormalSprite
    {
        get => _normalSprite;
        set
        {
            _normalSprite = value ?? "";
            Show();
        }
    }

    /// <summary>Whether the button is enabled and can be tapped.</summary>
    public bool Interactable
    {
        get => _interactable;
        set
        {
            if (_interactable == value)
                return;
            _interactable = value;
            Show();
        }
    }

    /// <summary>The button whose handlers are running.</summary>
    public static Button? Current { get; private set; }

    /// <summary>Raised before the handlers of any button run; used for the click sound.</summary>
    public static event Action? AnyTapped;

    static Button() => Runtime.OnStart(static () => AnyTapped = null);

    protected internal override void OnCreated()
    {
        if (Target == null)
            Target = Get<Sprite>();
        if (Target != null && _normalSprite.Length == 0)
            _normalSprite = Target.SpriteName;
    }

    protected internal override void OnEnabled() => Show();

    protected internal override void OnDisabled()
    {
        _hovered = _pressed = false;
        Shrink(false);
        Show();
    }

    protected internal override void OnHover(bool over)
    {
        _hovered = over;
        Show();
    }

    protected internal override void OnPress(bool down)
    {
        _pressed = down;
        Show();
        Shrink(down && Interactable);
    }

    void Shrink(bool small)
    {
        if (small == _scaleBefore.HasValue || PressedScale == 1)
            return;
        var scale = _scaleBefore ?? Transform.LocalScale;
        Transform.LocalScale = small ? scale * PressedScale : scale;
        _scaleBefore = small ? scale : null;
    }

    void Show()
    {
        if (Target == null || !Created)
            return;
        var (sprite, color) =
            !Interactable || !Enabled ? (DisabledSprite, Disabled)
            : _pressed ? (PressedSprite, Pressed)
            : _hovered ? (HoverSprite, HoverSprite.Length > 0 ? Normal : Hover)
            : (_normalSprite, Normal);
        Target.SpriteName = sprite.Length > 0 ? sprite : _normalSprite;
        Target.Color = color with { A = Target.Color.A };
        if (Caption != null)
            Caption.Alpha = Interactable ? 1 : 0.45f;
    }

    protected internal override void OnTap() => Tap();

    /// <summary>Runs the handlers as a tap would.</summary>
    public void Tap()
    {
        if (!Interactable || !ActiveAndEnabled)
            return;
        var before = Current;
        Current = this;
        AnyTapped?.Invoke();
        try
        {
            Tapped.Run();
        }
        finally
        {
            Current = before;
        }
    }
}

/// <summary>Switch that is on or off. At most one toggle of a group is on, or exactly one. Setting Value runs no handlers; Set runs them
/// and switches the pages.</summary>
public sealed class Toggle : Component
{
    [Field]
    bool _value;

    [Field]
    public Bindings Changed { get; set; } = new();

    /// <summary>Number of the toggle's group, or 0 for none.</summary>
    public int Group;

    /// <summary>Whether all toggles of the group may be off.</summary>
    public bool CanBeNone,
        StartsOn,
        Interactable = true;

    /// <summary>Widget that is visible only while the toggle is on.</summary>
    public Widget? Mark;
    public string OnSprite = "",
        OffSprite = "";
    public Color OnColor = Color.White,
        OffColor = Color.White;

    /// <summary>Objects that are active only while the toggle is on.</summary>
    public SceneObject[] Pages = [];
    public static Toggle? Current { get; private set; }

    static readonly List<Toggle> All = [];

    static Toggle() => Runtime.OnStart(All.Clear);

    public static Toggle? GetOn(int group) => All.Find(toggle => toggle.Group == group && toggle._value);

    protected internal override void OnCreated()
    {
        if (StartsOn)
            _value = true;
    }

    protected internal override void OnEnabled()
    {
        All.Add(this);
        Show();
        ShowPages();
    }

    protected internal override void OnDisabled() => All.Remove(this);

    public bool Value
    {
        get => _value;
        set
        {
            StartsOn &= Created;
            _value = value;
            Show();
        }
    }

    void Show()
    {
        if (Mark != null)
            Mark.Alpha = _value ? 1 : 0;
        if (Get<Sprite>() is not { } sprite)
            return;
        if (OnSprite.Length > 0)
            sprite.SpriteName = _value ? OnSprite : OffSprite;
        sprite.Color = _value ? OnColor : OffColor;
    }

    void ShowPages()
    {
        foreach (var page in Pages)
            if (page != null)
                page.SetActive(_value);
    }

    public void Set(bool value)
    {
        // A value set before the toggle was first shown overrides StartsOn.
        StartsOn &= Created;
        if (_value == value)
            return;
        if (value && Group != 0)
            foreach (var other in All.ToArray())
                if (other.Group == Group && !ReferenceEquals(other, this) && other._value)
                    other.Change(false);
        Change(value);
    }

    void Change(bool value)
    {
        _value = value;
        Show();
        ShowPages();
        var before = Current;
        Current = this;
        try
        {
            Changed.Run();
        }
        finally
        {
            Current = before;
        }
    }

    protected internal override void OnTap()
    {
        if (!Interactable || _value && Group != 0 && !CanBeNone)
            return;
        Set(!_value);
    }
}

/// <summary>Value from 0 to 1, shown by a bar or moved with a thumb. Changes by code run the handlers, too.</summary>
public class Slider : Component
{
    [Field]
    float _value = 1;

    [Field]
    public Bindings Changed { get; set; } = new();
    public Sprite? Foreground;
    public Widget? Background;
    public Transform? Thumb;

    /// <summary>Number of steps that the value snaps to, or 0 for any value.</summary>
    public int Steps;
    public bool Vertical,
        ReadOnly;

    public float Value
    {
        get => _value;
        set
        {
            value = float.IsNaN(value) ? 0 : Maths.Clamp01(value);
            if (Steps > 1)
                value = MathF.Round(value * (Steps - 1)) / (Steps - 1);
            if (_value == value)
                return;
            _value = value;
            Show();
            Changed.Run();
        }
    }

    protected internal override void OnEnabled() => Show();

    void Show()
    {
        if (Foreground != null)
        {
            if (Foreground.Mode != SpriteMode.Filled)
            {
                Foreground.Mode = SpriteMode.Filled;
                Foreground.FillMode = Vertical ? FillMode.Vertical : FillMode.Horizontal;
            }
            Foreground.Fill = _value;
        }
        if (Thumb == null || Track is not { } track)
            return;
        var area = track.LocalArea;
        var place = Vertical
            ? new Vector3(Thumb.LocalPosition.X, area.Y + (area.W - area.Y) * _value, 0)
            : new Vector3(area.X + (area.Z - area.X) * _value, Thumb.LocalPosition.Y, 0);
        Thumb.LocalPosition = place;
    }

    Widget? Track => Background != null ? Background : Get<Widget>();

    protected internal override void OnPress(bool down)
    {
        if (down)
            Follow();
    }

    protected internal override void OnDrag(Vector2 delta) => Follow();

    protected internal override void OnWheel(float turn)
    {
        if (!ReadOnly)
            Value += turn * 0.05f;
    }

    void Follow()
    {
        if (ReadOnly || Track is not { } track || Camera.ForLayer(Owner.Layer) is not { } camera)
            return;
        var local = track.Transform.WorldToLocal(camera.ScreenToRay(Events.TouchPosition).Origin);
        var area = track.LocalArea;
        Value = Vertical ? (local.Y - area.Y) / MathF.Max(1, area.W - area.Y) : (local.X - area.X) / MathF.Max(1, area.Z - area.X);
    }
}

/// <summary>Slider that only displays its value and can't be moved.</summary>
public sealed class ProgressBar : Slider
{
    public ProgressBar() => ReadOnly = true;
}

/// <summary>Drop-down list to choose one of several entries. It closes when something else is selected.</summary>
public sealed class DropDown : Component
{
    [Field]
    string _value = "";

    [Field]
    public Bindings Changed { get; set; } = new();
    public List<string> Items = [];
    public Label? Text;

    /// <summary>Template that is copied for each entry of the open list. It must contain a label.</summary>
    public SceneObject? Row;
    public float RowHeight = 36;
    SceneObject? _list;

    public string Value
    {
        get => _value;
        set
        {
            value ??= "";
            if (_value == value)
                return;
            _value = value;
            if (Text != null)
                Text.Text = value;
            Changed.Run();
        }
    }
    public int Index
    {
        get => Items.IndexOf(_value);
        set => Value = value >= 0 && value < Items.Count ? Items[value] : "";
    }
    public bool IsOpen => _list != null;

    protected internal override void OnEnabled()
    {
        if (Text != null)
            Text.Text = _value;
    }

    protected internal override void OnDisabled() => Close();

    protected internal override void OnTap()
    {
        if (IsOpen)
            Close();
        else
            Open();
    }

    void Open()
    {
        if (Row == null)
            return;
        _list = new SceneObject("list", Transform) { Layer = Owner.Layer };
        var panel = _list.Add<Panel>();
        panel.Depth = (GetInParents<Panel>() is { } around ? around.Depth : 0) + 50;
        var below = Get<Widget>() is { } widget ? widget.LocalArea.Y : 0;
        var shown = 0;
        foreach (var text in Items)
        {
            // The chosen entry is already shown above the list.
            if (text == _value)
                continue;
            var row = Objects.Copy(Row, _list.Transform);
            row.SetActive(true);
            row.Transform.LocalPosition = new Vector3(0, below - RowHeight * (shown++ + 0.5f), 0);
            if (row.GetInChildren<Label>(inactive: true) is { } label)
                label.Text = text;
            row.GetOrAdd<TouchArea>().Tapped += () =>
            {
                Value = text;
                Close();
            };
        }
    }

    protected internal override void OnUpdate()
    {
        if (IsOpen && Input.Down(Key.Mouse0) && (Events.Hovered == null || !Events.Hovered.Transform.IsBelow(Transform)))
            Close();
    }

    public void Close()
    {
        Objects.Destroy(_list);
        _list = null;
    }
}

/// <summary>Component that passes a row's drags and wheel movement on to its scroll view.</summary>
public sealed class DragRelay : Component
{
    public ScrollView? View;

    protected internal override void OnEnabled()
    {
        if (View == null)
            View = GetInParents<ScrollView>();
    }

    protected internal override void OnPress(bool down)
    {
        if (View != null)
            View.Press(down);
    }

    protected internal override void OnDrag(Vector2 delta)
    {
        if (View != null)
            View.Drag(delta);
    }
}
