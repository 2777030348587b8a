using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Where a widget can be touched; apart from what is seen. The topmost under the pointer gets the whole touch.</summary>
public sealed class TouchArea : Collider
{
    public Vector3 Size = new(100, 100, 0);
    /// <summary>Follows the widget on the same object.</summary>
    public bool FitsWidget = true;
    public override Bounds WorldBounds => new(Transform.LocalToWorld(Center), Size * Transform.Scale / 2);

    public event Action? Tapped;
    public event Action<bool>? Pressed, Hovered, Selected;
    public event Action? DragStarted, DragEnded;
    /// <summary>The movement in root units.</summary>
    public event Action<Vector2>? Dragged;
    public event Action<float>? Wheel;
    internal void RaiseTapped() => Tapped?.Invoke();
    internal void RaisePressed(bool down) => Pressed?.Invoke(down);
    internal void RaiseHovered(bool over) => Hovered?.Invoke(over);
    internal void RaiseSelected(bool selected) => Selected?.Invoke(selected);
    internal void RaiseDragStarted() => DragStarted?.Invoke();
    internal void RaiseDragEnded() => DragEnded?.Invoke();
    internal void RaiseDragged(Vector2 delta) => Dragged?.Invoke(delta);
    internal void RaiseWheel(float turn) => Wheel?.Invoke(turn);
}

/// <summary>What a layout ties to a widget's event: an operation of a component, with a fixed argument.</summary>
public sealed class Binding : ICopied
{
    public Component? Target;
    public string Operation = "";
    public object? Argument;
    public Action? Action;

    public Binding() { }
    public Binding(Action action) => Action = action;
    public Binding(Component target, string operation, object? argument = null) => (Target, Operation, Argument) = (target, operation, argument);

    public void Run()
    {
        if (Action is not null) Action();
        else Calling.Call(Target, Operation, Argument);
    }

    public object Copy(Func<EngineObject, EngineObject> remap) => new Binding
    {
        Target = Target is null ? null : (Component)remap(Target),
        Operation = Operation,
        Argument = Argument is EngineObject item ? remap(item) : Argument,
        Action = Action,
    };
}

/// <summary>The handlers of one widget event, from layouts and from code.</summary>
public sealed class Bindings : ICopied
{
    readonly List<Binding> _items = [];
    bool _running;

    public int Count => _items.Count;
    public void Add(Binding binding) => _items.Add(binding);
    public void Add(Action action) => _items.Add(new Binding(action));
    /// <summary>Replaces all with one.</summary>
    public void Set(Action action) { _items.Clear(); Add(action); }
    public void Remove(Action action) => _items.RemoveAll(binding => binding.Action == action);
    public void Clear() => _items.Clear();

    /// <summary>Runs all; a handler that changes the same widget does not start them again.</summary>
    public void Run()
    {
        if (_running) return;
        _running = true;
        try { for (var i = 0; i < _items.Count; i++) _items[i].Run(); }
        finally { _running = false; }
    }

    public object Copy(Func<EngineObject, EngineObject> remap)
    {
        var copy = new Bindings();
        foreach (var item in _items) copy._items.Add((Binding)item.Copy(remap));
        return copy;
    }
}

/// <summary>Answers taps; its state picks sprite and colour. Disabled, it blocks them.</summary>
public sealed class Button : Component
{
    [Field] public Bindings Tapped { get; set; } = new();
    public Sprite? Target;
    public string NormalSprite = "", HoverSprite = "", PressedSprite = "", DisabledSprite = "";
    public Color Normal = Color.White, Hover = new(1, 1, 1), Pressed = new(0.78f, 0.78f, 0.78f), Disabled = new(0.5f, 0.5f, 0.5f);
    /// <summary>Enabled and able to be tapped.</summary>
    public bool Interactable { get; set; } = true;
    /// <summary>The button whose handlers run now.</summary>
    public static Button? Current { get; internal set; }
    /// <summary>Runs the handlers as a tap would.</summary>
    public void Tap() => Tapped.Run();
}

/// <summary>On or off; in a group at most one is on, or exactly one. Value is silent, Set runs the handlers and switches the pages.</summary>
public sealed class Toggle : Component
{
    [Field] bool _value;
    [Field] public Bindings Changed { get; set; } = new();
    /// <summary>0 for none.</summary>
    public int Group;
    /// <summary>Whether a group may have none on.</summary>
    public bool CanBeNone;
    public bool StartsOn;
    public Widget? Mark;
    /// <summary>Shown while it is on, hidden otherwise.</summary>
    public SceneObject[] Pages = [];
    public static Toggle? Current { get; internal set; }
    public static Toggle? GetOn(int group) => null;

    public bool Value { get => _value; set => _value = value; }
    public void Set(bool value) { _value = value; Changed.Run(); }
}

/// <summary>0 to 1, shown by a bar or moved by a thumb; a change from code runs the handlers too.</summary>
public class Slider : Component
{
    [Field] float _value;
    [Field] public Bindings Changed { get; set; } = new();
    public Widget? Foreground, Background;
    public Transform? Thumb;
    /// <summary>0 for any value.</summary>
    public int Steps;
    public bool Vertical, ReadOnly;
    public float Value { get => _value; set { value = Maths.Clamp01(value); if (_value == value) return; _value = value; Changed.Run(); } }
}

/// <summary>A slider that only shows.</summary>
public sealed class ProgressBar : Slider
{
    public ProgressBar() => ReadOnly = true;
}

/// <summary>One of several entries; the list closes when something else is selected.</summary>
public sealed class DropDown : Component
{
    [Field] string _value = "";
    [Field] public Bindings Changed { get; set; } = new();
    public List<string> Items = [];
    public Label? Text;
    public string Value { get => _value; set { if (_value == value) return; _value = value; Changed.Run(); } }
    public int Index { get => Items.IndexOf(_value); set => Value = value >= 0 && value < Items.Count ? Items[value] : ""; }
    public bool IsOpen => false;
    public void Close() { }
}

/// <summary>A line, or several, that the player types. Any focused input silences the game's shortcuts.</summary>
public sealed class TextInput : Component
{
    [Field] string _text = "";
    [Field] public Bindings Changed { get; set; } = new();
    [Field] public Bindings Submitted { get; set; } = new();
    public Label? Label;
    public string Prompt = "";
    /// <summary>0 for none.</summary>
    public int Limit;
    public bool Multiline, Password, DigitsOnly;
    public string Text { get => _text; set { value ??= ""; if (_text == value) return; _text = value; Changed.Run(); } }
    public bool Focused { get; set; }
    public static bool AnyFocused => false;
    public void Submit() => Submitted.Run();
}

/// <summary>Equal cells, laid out inside the call in child order.</summary>
public sealed class Grid : Component
{
    public float CellWidth = 100, CellHeight = 100;
    /// <summary>Cells to a line; 0 for one endless line.</summary>
    public int PerLine;
    /// <summary>Fills down first, then right.</summary>
    public bool Vertical;
    public Pivot Pivot = Pivot.TopLeft;
    /// <summary>Inactive children keep their cells.</summary>
    public bool KeepsInactive;
    public void Reposition() { }
}

/// <summary>Rows of their own size, laid out inside the call in child order.</summary>
public sealed class Table : Component
{
    public int Columns = 1;
    public Vector2 Padding;
    public bool Upwards;
    public void Reposition() { }
}

public enum DragLimit { None, Spring, Hard }

/// <summary>Moves a panel's content inside its clip area by drag, wheel and bars.</summary>
public class ScrollView : Component
{
    public bool Horizontal, Vertical = true;
    public DragLimit Limit = DragLimit.Spring;
    public float Momentum = 35, WheelFactor = 1;
    public Slider? HorizontalBar, VerticalBar;
    /// <summary>Content that fits is not dragged.</summary>
    public bool OnlyIfNeeded = true;
    public Panel? Panel => Get<Panel>();
    public bool Dragging { get; protected set; }
    public Vector3 CurrentMomentum { get; set; }
    public event Action? DragStarted, DragEnded, Moved;
    protected void RaiseMoved() => Moved?.Invoke();
    protected void RaiseDragStarted() => DragStarted?.Invoke();
    protected void RaiseDragEnded() => DragEnded?.Invoke();

    public virtual Bounds ContentBounds => default;
    public virtual void ResetPosition() { }
    /// <summary>0 is top or left.</summary>
    public virtual void SetDragAmount(float x, float y, bool updateBars = false) { }
    public virtual void MoveRelative(Vector3 way) { }
    /// <summary>Brings content back inside; answers whether it had to.</summary>
    public virtual bool RestrictWithinBounds(bool instant) => false;
    public virtual void UpdateBars() { }
    public void Press(bool down) { }
    public void Drag(Vector2 delta) { }
    public void Scroll(float turn) { }
    public void StopMoving() => CurrentMomentum = default;
    /// <summary>Glides to a local position of the panel.</summary>
    public void SpringTo(Vector3 position, float strength = 8, Action? step = null) { }
    public void CenterOn(Transform child) { }
}

/// <summary>Passes drags and the wheel of a row to its scroll view.</summary>
public sealed class DragRelay : Component
{
    public ScrollView? View;
}
