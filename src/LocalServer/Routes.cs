namespace Vandor.LocalServer;

/// <summary>Request handlers of a server, by packet type. A request without a handler, or with missing fields, is answered with an error
/// that the player can read.</summary>
public sealed class Routes<TWho>
{
    public const int NotYet = 110001;

    // Requests that expect no answer.
    static readonly HashSet<MessageType> Silent =
    [
        MessageType.packet_req_jump,
        MessageType.packet_req_common_action,
        MessageType.packet_req_advise_quest,
        MessageType.packet_req_vote_join_dungeon,
        MessageType.packet_req_client_log,
    ];

    /// <summary>Requests to pay with real money, which all share one answer.</summary>
    static readonly HashSet<MessageType> Purchases =
    [
        MessageType.packet_req_purchase_google,
        MessageType.packet_req_purchase_apple,
        MessageType.packet_req_purchase_onestore,
        MessageType.packet_req_purchase_steam_start,
        MessageType.packet_req_purchase_steam_final,
        MessageType.packet_req_purchase_steam_cancel,
    ];

    /// <summary>A handler returns false for a request with missing fields.</summary>
    readonly Dictionary<int, Func<TWho, QuoMessage, bool>> _handlers = [];
    readonly Dictionary<Type, Delegate> _byRequest = [];
    readonly HashSet<int> _unanswered = [];

    public void On<T>(Action<TWho, T> handler)
        where T : Record, new()
    {
        var type = MessageTable.TypeOf<T>();
        _byRequest.TryAdd(typeof(T), handler);
        _handlers.Add(
            (int)type,
            (who, message) =>
            {
                var request = new T();
                if (message.Kept is null || !message.Kept.Extract((int)type, request, onlyKnown: true) || !request.IsWhole())
                    return false;
                handler(who, request);
                return true;
            }
        );
    }

    /// <summary>Handles a request of a bot, which has no connection, by the same handler and rules.</summary>
    public void Do<T>(TWho who, T request)
        where T : Record
    {
        if (_byRequest.TryGetValue(typeof(T), out var handler))
            ((Action<TWho, T>)handler)(who, request);
    }

    public bool Answers(MessageType type) => _handlers.ContainsKey((int)type);

    public void Handle(TWho who, ServerSession session, int type, QuoMessage message)
    {
        if (!_handlers.TryGetValue(type, out var handler))
        {
            if (MessageTable.Create((MessageType)type) is not null && _unanswered.Add(type))
                Log.Warning($"{(MessageType)type} has no handler: add one with Routes.On in a feature's Answers method");
        }
        else if (handler(who, message))
            return;
        // An answer's packet type is that of its request plus one.
        var named = Purchases.Contains((MessageType)type) ? MessageType.packet_ack_purchase_goods : (MessageType)(type + 1);
        if (Silent.Contains((MessageType)type) || MessageTable.Create(named) is not { } answer)
            return;
        // A list answer without a result field is sent empty. A type that isn't an answer isn't sent.
        if (answer.GetType().GetProperty("result") is { } result)
            result.SetValue(answer, result.PropertyType == typeof(int) ? NotYet : "");
        else if (!named.ToString().StartsWith("packet_ack", StringComparison.Ordinal))
            return;
        session.Send(answer);
    }
}
