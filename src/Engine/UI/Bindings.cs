namespace Vandor.Engine.UI;

/// <summary>Connection from a widget's event in a layout to an operation of a component, with a fixed argument.</summary>
public sealed class Binding : ICopied
{
    public Component? Target;
    public string Operation = "";
    public object? Argument;
    public Action? Action;

    public Binding() { }

    public Binding(Action action) => Action = action;

    public Binding(Component target, string operation, object? argument = null) =>
        (Target, Operation, Argument) = (target, operation, argument);

    public void Run()
    {
        if (Action is not null)
            Action();
        else
            Calling.Call(Target, Operation, Argument);
    }

    public object Copy(Func<EngineObject, EngineObject> remap) =>
        new Binding
        {
            Target = Target is null ? null : (Component)remap(Target),
            Operation = Operation,
            Argument = Argument is EngineObject item ? remap(item) : Argument,
            Action = Action,
        };
}

/// <summary>The handlers of one widget event, added by layouts and by code.</summary>
public sealed class Bindings : ICopied
{
    readonly List<Binding> _items = [];
    bool _running;

    public int Count => _items.Count;

    public void Add(Binding binding) => _items.Add(binding);

    public void Add(Action action) => _items.Add(new Binding(action));

    /// <summary>Replaces all handlers with one.</summary>
    public void Set(Action action)
    {
        _items.Clear();
        Add(action);
    }

    public void Remove(Action action) => _items.RemoveAll(binding => binding.Action == action);

    public void Clear() => _items.Clear();

    /// <summary>Runs all handlers. If a handler changes the same widget, they aren't run again for that.</summary>
    public void Run()
    {
        if (_running)
            return;
        _running = true;
        try
        {
            for (var i = 0; i < _items.Count; i++)
            {
                try
                {
                    _items[i].Run();
                }
                catch (Exception error)
                {
                    Vandor.Base.Log.Error("Error in a widget's handler", error);
                }
            }
        }
        finally
        {
            _running = false;
        }
    }

    public object Copy(Func<EngineObject, EngineObject> remap)
    {
        var copy = new Bindings();
        foreach (var item in _items)
            copy._items.Add((Binding)item.Copy(remap));
        return copy;
    }
}
