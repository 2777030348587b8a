namespace Vandor.Client;

/// <summary>List of requests without an answer yet. It holds back repeated requests: during a disconnect each further click would be
/// queued, and later be paid for or refused. It also controls the waiting indicator.</summary>
static class Unanswered
{
    sealed class Request(MessageType type, byte[] body)
    {
        public MessageType Type => type;
        public byte[] Body => body;
        public double Until { get; set; } = Clock.Real + Patience;
        public bool IsShown { get; set; }
    }

    // An answer that never comes must not block the player for ever. A dead connection is noticed only after 20 seconds, so wait longer
    // than that.
    const float Patience = 25;

    static readonly List<Request> Asked = [];
    static Request _last;

    /// <summary>Number of requests, repeated ones included.</summary>
    public static int TimesAsked { get; private set; }

    static void ForgetSession()
    {
        if (Asked.Exists(static request => request.IsShown))
            Screen.Wait(false);
        Asked.Clear();
        (_last, TimesAsked) = (null, 0);
    }

    /// <summary>Called when another server has taken over: it never got the requests that are still unanswered.</summary>
    public static void Forget() => ForgetSession();

    /// <summary>Returns true if the same request is still unanswered. Otherwise adds it to the list.</summary>
    public static bool IsRepeated(MessageType type, Record packet)
    {
        TimesAsked++;
        if (Requests.IsFree(type, packet))
            return false;
        var body = packet.ToBytes();
        Asked.RemoveAll(static request => Globals.isGameZoneZekoConnect && request.Until < Clock.Real);
        _last = Asked.FindLast(request => request.Type == type && request.Body.AsSpan().SequenceEqual(body));
        if (_last != null && (_last == Asked[^1] || !Requests.States.Contains(type)))
            return true;
        Asked.Add(_last = new(type, body));
        return false;
    }

    /// <summary>Shows the waiting indicator until the last request is answered.</summary>
    public static void ShowWait()
    {
        if (_last == null || !Asked.Contains(_last))
            return;
        _last.IsShown = true;
        Screen.Wait(true);
    }

    /// <summary>Whether a newer request of this type is still unanswered, so that the present answer is outdated.</summary>
    public static bool IsAsked(MessageType type) => Asked.Exists(request => request.Type == type);

    /// <summary>Called for each answer. Removes the oldest request that it answers.</summary>
    public static void Answer(MessageType type)
    {
        for (var i = 0; i < Asked.Count; i++)
            if (Requests.IsAnsweredBy(Asked[i].Type, type))
            {
                var isShown = Asked[i].IsShown;
                Asked.RemoveAt(i);
                // Answers come in the order of the requests, so older ones will never be answered.
                if (isShown && Asked.FindIndex(i, static request => request.IsShown) < 0)
                    Screen.Wait(false);
                return;
            }
    }

    /// <summary>Restarts the waiting time after a reconnect, because the server receives the requests only now.</summary>
    public static void WaitAnew()
    {
        foreach (var request in Asked)
            request.Until = Clock.Real + Patience;
    }
}
