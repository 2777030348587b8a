namespace Vandor.LocalServer;

/// <summary>Who answers which request. One that nobody answers yet gets an error that the player can read.</summary>
public sealed class Routes<TWho>
{
    public const int NotYet = 110001;

    // These expect no answer.
    static readonly HashSet<int> Silent = [20115, 20117, 20610, 20906, 29002];

    readonly Dictionary<int, Action<TWho, QuoMessage>> _handlers = [];
    readonly Dictionary<Type, Delegate> _byRequest = [];

    public void On<T>(MessageType type, Action<TWho, T> handler)
        where T : Record, new()
    {
        _byRequest.TryAdd(typeof(T), handler);
        _handlers.Add(
            (int)type,
            (who, message) =>
            {
                var request = new T();
                if (message.Kept is null || !message.Kept.Extract((int)type, request))
                    throw new ProtocolException($"{type} came without its record");
                handler(who, request);
            }
        );
    }

    /// <summary>The way of somebody who has no wire to send his request over: the same handler, with the same rules.</summary>
    public void Do<T>(TWho who, T request)
        where T : Record
    {
        if (_byRequest.TryGetValue(typeof(T), out var handler))
            ((Action<TWho, T>)handler)(who, request);
    }

    public void Handle(TWho who, ServerSession session, int type, QuoMessage message)
    {
        if (_handlers.TryGetValue(type, out var handler))
        {
            handler(who, message);
            return;
        }
        if (
            Silent.Contains(type)
            || MessageTable.Create((MessageType)(type + 1)) is not { } answer
            || answer.GetType().GetProperty("result") is not { } result
        )
            return;
        result.SetValue(answer, NotYet);
        session.Send((MessageType)(type + 1), answer);
    }
}
