namespace Vandor.Client;

/// <summary>
/// What the server hasn't answered yet. Whoever taps again because nothing happens means the same deed once; but while the line is down every tap
/// would wait on its way, and each would be paid for or refused. It also knows what the player sees to be under way.
/// </summary>
static class Unanswered
{
    sealed class Request(MessageType type, byte[] body)
    {
        public MessageType Type => type;
        public byte[] Body => body;
        public double Until { get; set; } = Clock.Real + Patience;
        public bool IsShown { get; set; }
    }

    // An answer that never comes must not lock the player out, but a line that fell silent is noticed only after 20 seconds.
    const float Patience = 25;

    static readonly List<Request> Asked = [];
    static Request _last;

    /// <summary>However often it was the same.</summary>
    public static int TimesAsked { get; private set; }

    static void ForgetSession()
    {
        if (Asked.Exists(static request => request.IsShown))
            Screen.Wait(false);
        Asked.Clear();
        (_last, TimesAsked) = (null, 0);
    }

    /// <summary>Whether the same has been asked and not answered. If it hasn't, it is from now on.</summary>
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

    /// <summary>The player sees that what was asked last is under way, until it is answered.</summary>
    public static void ShowWait()
    {
        if (_last == null || !Asked.Contains(_last))
            return;
        _last.IsShown = true;
        Screen.Wait(true);
    }

    /// <summary>Answers come in the order of what was asked.</summary>
    public static void Answer(MessageType type)
    {
        for (var i = 0; i < Asked.Count; i++)
            if (Requests.IsAnsweredBy(Asked[i].Type, type))
            {
                var isShown = Asked[i].IsShown;
                Asked.RemoveAt(i);
                // What was asked before and isn't answered by now never will be.
                if (isShown && Asked.FindIndex(i, static request => request.IsShown) < 0)
                    Screen.Wait(false);
                return;
            }
    }

    /// <summary>The line is back: only now the requests reach the server.</summary>
    public static void WaitAnew()
    {
        foreach (var request in Asked)
            request.Until = Clock.Real + Patience;
    }
}
