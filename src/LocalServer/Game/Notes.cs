using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: the operators' note to all players, the chat block, and error reports from clients.</summary>
sealed class Notes : Feature
{
    const int LongestReport = 2000;

    (string Note, bool Silenced) _told;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_CLIENT_LOG>(
            (player, report) =>
                Log.Info(
                    $"[server] {player.Character?.Name} reports: {string.Concat((report.message ?? "").Take(LongestReport)).ReplaceLineEndings(" | ")}"
                )
        );
        Routes.On<PACKET_REQ_ADMIN_COMMAND>(
            (player, request) => player.Tell(new PACKET_ACK_ADMIN_COMMAND { command = request.command, result = "refused" })
        );
        _told = (Options.Note, Options.Silenced);
        Loop.Every(1, TellNews);
    }

    /// <summary>The note in the player's language. {0} in it becomes the address of the server's web pages, which changes with each
    /// start.</summary>
    public string NoteFor(Player player)
    {
        var forms = Options.Note.Split(" | ");
        return new Saying(forms[0], forms[^1]).In(player.Locale).Replace("{0}", Home.Web.Root);
    }

    /// <summary>Sends changes of the note to players who are online; the others get it when they sign in.</summary>
    void TellNews()
    {
        var now = (Options.Note, Options.Silenced);
        if (now == _told)
            return;
        var before = _told;
        _told = now;
        foreach (var player in Playing)
        {
            if (now.Note != before.Note)
                player.Tell(new PACKET_NTF_ADMIN_NOTE { gm_note = NoteFor(player) });
            if (now.Silenced != before.Silenced)
                player.Tell(new PACKET_NTF_ADMIN_CHAT_BLOCK { chat_block = now.Silenced });
        }
    }
}
