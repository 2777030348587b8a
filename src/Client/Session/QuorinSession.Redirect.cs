/*
 * Moves a running session to another host without the caller reconnecting. onRedirectMessage
 * checks the server's order and stores ports, options and token; a queued command then stops the
 * transports and starts the Redirect coroutine. That connects to the new host, sends the token
 * once the new session is connected, and waits until onRedirectResult or the deadline leads to
 * EndRedirect. While wait_for_redirect_ is set, Raise drops events and Send holds back or skips
 * messages, so EndRedirect must clear it before it raises the result.
 */
using System.Collections.Concurrent;

namespace Vandor.Client.Session;

// Redirects: the server can move the session to another host, with new transports, a new session id, and a token that identifies the
// client.
public sealed partial class QuorinSession
{
    readonly ConcurrentDictionary<TransportProtocol, ConcurrentQueue<QuorinMessage>> unsent_messages_ = new();
    /// <summary>
    /// Targets by protocol. Keep also reads the keys, so that messages are queued just for
    /// protocols the new server has.
    /// </summary>
    readonly Dictionary<TransportProtocol, (QuoEncoding Encoding, ushort Port)> redirect_list_ = [];
    readonly Dictionary<TransportProtocol, TransportOption> redirect_options_ = [];
    volatile bool wait_for_redirect_;
    string redirect_token_ = "";
    List<string> redirect_cur_tags_ = [],
        redirect_target_tags_ = [];
    double redirect_deadline_;

    /// <summary>Returns the transport options for the new server. The first argument is the flavor that the server names.</summary>
    public event Func<string, TransportProtocol, TransportOption> TransportOptionCallback;

    /// <summary>Decides whether a queued message is sent to the new server, based on the tags of the old and the new one.</summary>
    public event Func<TransportProtocol, IReadOnlyList<string>, IReadOnlyList<string>, QuorinMessage, bool> RedirectQueueCallback;

    void onRedirectMessage(QuoMessage envelope)
    {
        if (!session_id_.IsValid)
        {
            Log.Warning("onRedirectMessage - There is no session yet.");
            return;
        }
        if (QuorinMessage.GetMessage<QuoRedirectMessage>(envelope, MessageType._sc_redirect) is not { } message)
            return;
        if (message.host.Length == 0 || message.token.Length == 0 || message.ports.Count == 0)
        {
            Log.Warning("onRedirectMessage - Invalid host, token or ports. host:" + message.host);
            return;
        }
        // Ports must be 1 to 65535 to fit the ushort cast below, and a protocol may occur once:
        // with TCP listed twice, one distinct protocol is less than two ports, so the order is
        // refused.
        if (
            message.ports.Exists(port => port.port is <= 0 or > ushort.MaxValue)
            || message.ports.DistinctBy(port => port.protocol).Count() < message.ports.Count
        )
        {
            Log.Warning("onRedirectMessage - The ports can't be used.");
            return;
        }
        (redirect_cur_tags_, redirect_target_tags_) = ([.. message.current_tags], [.. message.target_tags]);
        redirect_list_.Clear();
        redirect_options_.Clear();
        foreach (var port in message.ports)
        {
            // The packet uses the same numbers as these enums.
            var protocol = (TransportProtocol)(int)port.protocol;
            redirect_list_[protocol] = ((QuoEncoding)(int)port.encoding, (ushort)port.port);
            // Without an answer from the callback the old transport's option is taken over; if
            // there was no such transport it stays null and MakeTransport picks a default.
            redirect_options_[protocol] = TransportOptionCallback?.Invoke(message.flavor, protocol) ?? GetTransport(protocol)?.option;
        }
        redirect_token_ = message.token;
        wait_for_redirect_ = true;
        // Called directly, because Raise drops events from here on.
        SessionEventCallback?.Invoke(SessionEventType.kRedirectStarted, GetSessionId());
        cmd_list_.Add(() =>
        {
            foreach (var (_, transport) in transports_)
            {
                transport.IsRedirecting = true;
                transport.Stop();
            }
            StartRoutine(Redirect(message.host));
        });
    }

    IEnumerator Redirect(string host)
    {
        // CheckAllStopped ends the started state after the last old transport has stopped.
        while (Started)
            yield return new SleepForSeconds(0.1f);
        // Cleared before Close, so that late events of the old transports fail IsCurrent and
        // Connect below can't reuse one of them.
        transports_.Clear();
        Close();
        server_address_ = new HostAddr(host, 0);
        foreach (var (protocol, (encoding, port)) in redirect_list_)
            Connect(protocol, encoding, port, redirect_options_[protocol]);
        // One time limit covers both connecting and the answer to the token. If connecting uses it
        // up, the second wait is skipped and the redirect fails.
        redirect_deadline_ = Clock.Real + option_.redirectTimeout;
        while (!Connected && Clock.Real < redirect_deadline_)
            yield return new SleepForSeconds(0.1f);
        if (
            Connected
            && QuorinMessage.CreateQuoMessage(new QuoRedirectConnectMessage { token = redirect_token_ }, MessageType._cs_redirect_connect)
                is { } token
        )
            SendMessage("_cs_redirect_connect", token);
        while (wait_for_redirect_ && Clock.Real < redirect_deadline_)
            yield return new SleepForSeconds(0.1f);
        if (wait_for_redirect_)
            EndRedirect(succeeded: false);
    }

    void onRedirectResult(QuoMessage envelope)
    {
        if (
            !wait_for_redirect_
            || QuorinMessage.GetMessage<QuoRedirectConnectMessage>(envelope, MessageType._cs_redirect_connect) is not { } message
        )
            return;
        if ((int)message.result != 0)
            Log.Warning($"Redirect failed. error code: {(int)message.result}");
        EndRedirect(succeeded: (int)message.result == 0);
    }

    void EndRedirect(bool succeeded)
    {
        redirect_token_ = "";
        wait_for_redirect_ = false;
        if (!succeeded)
        {
            // Connects still queued for the new host must not run after the failure.
            cmd_list_.Clear();
            stopAll(immediately: true);
        }
        else
            foreach (var (protocol, kept) in unsent_messages_)
                while (kept.TryDequeue(out var message))
                    if (RedirectQueueCallback?.Invoke(protocol, redirect_cur_tags_, redirect_target_tags_, message) ?? true)
                        GetTransport(protocol)?.SendMessage(message);
        Raise(succeeded ? SessionEventType.kRedirectSucceeded : SessionEventType.kRedirectFailed);
    }

    void Keep(TransportProtocol protocol, QuorinMessage message)
    {
        if (redirect_list_.ContainsKey(protocol))
            unsent_messages_.GetOrAdd(protocol, _ => new()).Enqueue(message);
        else
            Log.Warning($"[Redirect] There's no {protocol} transport. '{message.msg_type}' message skipped.");
    }
}
