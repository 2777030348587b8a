/*
 * Checks at regular intervals whether accounts can be saved and tells players in the world when
 * that changes. Each round first calls Accounts.Retry, then compares the trouble Accounts reports
 * with what each player last heard, so a message goes out only on a change. Damage to the save
 * file is told once per account, which the Told set of the damage remembers. The same feature also
 * has Accounts.Copy run at the start and repeatedly.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: tells players when nothing can be saved at present, and what was lost with a damaged save file.</summary>
sealed class Keeping : Feature
{
    const double CopyEvery = 3600;

    public override void Answers()
    {
        Loop.Every(1, WatchKeeping);
        // Queued on its own, so the first copy doesn't depend on when the repeated one below first
        // runs.
        Loop.Post(Accounts.Copy);
        Loop.Every(CopyEvery, Accounts.Copy);
    }

    void WatchKeeping()
    {
        Accounts.Retry();
        // Read once and after Retry, so all players in this round are measured against the same,
        // newest state.
        var (trouble, damage) = (Accounts.Trouble, Accounts.Damage);
        foreach (var player in Playing)
        {
            // Whoever is skipped here keeps his HeardOf and isn't added to Told, so he is told in
            // a later round.
            if (player is not { Sees: true, Session: not null, Account: { } account })
                continue;
            // HeardOf starts as null: who arrives while saving works hears nothing, who arrives
            // during trouble hears of it in his first round.
            if (player.HeardOf != trouble)
                Announce(
                    player,
                    trouble is null
                        ? new("All is saved again.", "다시 모든 것이 저장됩니다.")
                        : new(
                            $"What you do now isn't being saved! {trouble.English}",
                            $"지금 하는 일은 저장되지 않습니다! {trouble.Korean}"
                        )
                );
            player.HeardOf = trouble;
            // Add returns false for an id already in the set, so another hero or connection of the
            // same account isn't told again.
            if (damage is null || !damage.Told.Add(account.Id))
                continue;
            // Reached only when an id was just added, so it doesn't run every round.
            Accounts.Save();
            if (WordsFor(damage) is { } words)
                Announce(player, words);
        }
    }

    Saying? WordsFor(Damage damage)
    {
        if (damage.IsAll)
            return new(
                $"The file with all heroes was damaged, and nothing in it can be read any more. The damaged file is {damage.File}",
                $"캐릭터가 저장된 파일이 손상되어 아무것도 읽을 수 없습니다. 손상된 파일: {damage.File}"
            );
        // Records of unknown kinds give no name. If nothing else is listed, the account counts as
        // told but gets no message.
        if (NamesOf(damage.Missed) is not { Length: > 0 } names)
            return null;
        return damage.IsPutBack
            ? new(
                $"An older file with all heroes was put back, and the game goes on with it. Older than before, or missing: {names}."
                    + $" The newer file is {damage.File}. To use it again, close the game and put it in the place of accounts.db.",
                $"캐릭터가 저장된 이전 파일로 되돌려 계속합니다. 이전 상태로 돌아갔거나 없는 것: {names}. 더 새로운 파일: {damage.File}."
                    + " 다시 사용하려면 게임을 닫고 그 파일을 accounts.db 자리에 넣으세요."
            )
            : new(
                $"The file with all heroes was damaged. Older than before, or lost: {names}. The damaged file is {damage.File}",
                $"캐릭터가 저장된 파일이 손상되었습니다. 이전 상태로 돌아갔거나 사라진 것: {names}. 손상된 파일: {damage.File}"
            );
    }

    /// <summary>Sends a system message, which scrolls over the screen and stays in the chat.</summary>
    public static void Announce(Player player, Saying words) =>
        player.Tell(
            new PACKET_NTF_CHAT
            {
                message_type = MESSAGE_TYPE.MESSAGE_SYSTEM,
                char_basic_info = new() { char_name = "" },
                message = words.In(player.Locale),
            }
        );

    /// <summary>The names of heroes and guilds in a list of damaged records. Account ids are secret and must not be shown.</summary>
    string NamesOf(string[] records) =>
        string.Join(
            ", ",
            records
                .Select(record =>
                    record.Split('/') switch
                    {
                        ["character", var id] => Accounts.Characters.FirstOrDefault(hero => $"{hero.Id}" == id)?.Name ?? record,
                        ["guild", var id] => Accounts
                            .Guilds.Find(guild => $"{guild.guild_basic_info.guild_id}" == id)
                            ?.guild_basic_info.guild_name
                            ?? record,
                        ["realm", _] => "realm",
                        ["account", _] => "account",
                        _ => "",
                    }
                )
                .Where(name => name.Length > 0)
                .Distinct()
        );
}

public partial class Player
{
    /// <summary>The last save error that this player was told of; null when saving works.</summary>
    public Saying? HeardOf;
}
