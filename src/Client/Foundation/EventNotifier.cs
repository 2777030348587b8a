/*
 * Passes named events to receivers that are found by a key and an optional subkey. An
 * EventBehaviour registers itself in OnStarted and leaves in OnDestroyed. In between,
 * EventNotifier finds it in mCacheList and calls its SendEvent, which reaches OnReceiveEvent only
 * while the component is enabled. A receiver whose name is taken goes to _waiting instead.
 */
namespace Vandor.Client;

/// <summary>Sends named events to the scene controller that is registered under a key.</summary>
public sealed class EventNotifier : MonoSingleton<EventNotifier>
{
    /// <summary>
    /// The key is stored at registration, while the subkey is read from the component at each
    /// search. Set _eventkey before registering, as a later change isn't seen here.
    /// </summary>
    readonly List<KeyValuePair<string, EventBehaviour>> mCacheList = [];

    // Receivers that get no events yet, because another one has the same name. When that is destroyed, the first of them takes over.
    readonly List<EventBehaviour> _waiting = [];
    public EventBehaviour CurrentCaching { get; private set; }

    /// <summary>
    /// An empty subkey matches each entry with the key, so the order of registration counts. After
    /// ("Shop", ""), a receiver ("Shop", "A") still gets in; the other way round, the one without a
    /// subkey has to wait.
    /// </summary>
    static bool Matches(KeyValuePair<string, EventBehaviour> entry, string eventKey, string eventSubKey) =>
        entry.Key == eventKey && (string.IsNullOrEmpty(eventSubKey) || entry.Value._eventSubkey == eventSubKey);

    public void Register(EventBehaviour eb)
    {
        if (!mCacheList.Exists(entry => Matches(entry, eb._eventkey, eb._eventSubkey)))
            mCacheList.Add(new(eb._eventkey, eb));
        else
            _waiting.Add(eb);
        CurrentCaching = eb;
    }

    public void UnRegister(EventBehaviour eb)
    {
        _waiting.Remove(eb);
        mCacheList.RemoveAll(entry => ReferenceEquals(entry.Value, eb));
        // The first one waiting under this key gets another try, whatever its subkey. If an entry
        // still blocks it, Register puts it back at the end of the queue.
        if (!_waiting.Find(other => other._eventkey == eb._eventkey).Is(out var next))
            return;
        _waiting.Remove(next);
        Register(next);
    }

    public List<KeyValuePair<string, EventBehaviour>> GetCacheElementPair(string eventKey, string eventSubKey) =>
        mCacheList.FindAll(entry => Matches(entry, eventKey, eventSubKey));

    public List<EventBehaviour> GetElements(string eventKey, string eventSubKey) =>
        GetCacheElementPair(eventKey, eventSubKey).ConvertAll(entry => entry.Value);

    /// <summary>
    /// Takes the match that was registered last. Without a match, FindLast returns an empty pair
    /// and the result is null.
    /// </summary>
    public EventBehaviour GetElement(string eventKey, string eventSubKey) =>
        mCacheList.FindLast(entry => Matches(entry, eventKey, eventSubKey)).Value;

    public void SendEvent(string eventKey, string eventSubKey, string eventName, params object[] parameter)
    {
        if (mCacheList.Count == 0)
            return;
        // This is a new list, so a handler may register or unregister receivers while the loop
        // runs.
        var receivers = GetElements(eventKey, eventSubKey);
        foreach (var receiver in receivers)
            receiver.SendEvent(eventName, parameter);
        if (receivers.Count > 0)
            return;
        Log.Error(eventKey + " not found:" + Part("eventKey", eventKey) + Part("eventSubKey", eventSubKey) + Part("eventName", eventName));

        static string Part(string name, string value) => string.IsNullOrEmpty(value) ? "" : $" {name}({value})";
    }

    public void SendEventAll(string eventName, params object[] parameter)
    {
        foreach (var entry in mCacheList.ToArray())
            entry.Value.SendEvent(eventName, parameter);
    }
}

/// <summary>Base of components that receive named events, from their first frame until they are destroyed. Ignores events while
/// disabled.</summary>
public abstract class EventBehaviour : Component
{
    public string _eventkey = "";
    public string _eventSubkey = "";
    readonly List<Func<string, object[], bool>> onReceive = [];

    public void SendEvent(string eventName, object[] parameter)
    {
        // Count is read again on each pass, so a handler that disables its own component, which
        // removes its entry, doesn't break the loop.
        for (var i = 0; i < onReceive.Count; i++)
            onReceive[i](eventName, parameter);
    }

    public virtual bool OnReceiveEvent(string eventName, object[] parameter) => true;

    protected override void OnCreated()
    {
        if (string.IsNullOrEmpty(_eventkey))
            _eventkey = GetType().Name;
    }

    protected override void OnStarted()
    {
        if (EventNotifier.instance.CurrentCaching != this)
            EventNotifier.instance.Register(this);
    }

    protected override void OnEnabled() => onReceive.Add(OnReceiveEvent);

    /// <summary>
    /// Delegates with the same target and method are equal, so this finds the entry that OnEnabled
    /// added.
    /// </summary>
    protected override void OnDisabled() => onReceive.Remove(OnReceiveEvent);

    protected override void OnDestroyed()
    {
        if (EventNotifier.IsCreated())
            EventNotifier.instance.UnRegister(this);
    }
}
