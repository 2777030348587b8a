using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;

namespace Vandor.GameData;

/// <summary>Occupation of a bot.</summary>
public enum Trade
{
    Stroller,
    Hunter,
    Gatherer,
    Leader,
    Renegade,

    /// <summary>A stroller that refuses friend requests and guild invitations.</summary>
    Grump,
}

/// <summary>A line of chat in each language.</summary>
public sealed record Saying(string English, string Korean)
{
    public string In(string locale) => locale.StartsWith("ko", StringComparison.OrdinalIgnoreCase) ? Korean : English;
}

/// <param name="Line">Line that the bot says in public chat.</param>
/// <param name="Answers">Answers to a player who responds to that line, used one after the other.</param>
public sealed record Inhabitant(
    int Id,
    string Name,
    int Class,
    int Head,
    int Level,
    Trade Trade,
    int Zone,
    string Guild,
    Saying Line,
    Saying[] Answers
);

/// <summary>A party of bots that players can always find. Its purpose is a row of PartyPurposeSet.</summary>
public sealed record StandingParty(long Leader, int Purpose, int Power, long[] Members);

/// <summary>The bots of the server, read from their text file. A malformed line is reported and skipped.</summary>
public sealed partial class Inhabitants
{
    const int Highest = 999;

    public List<Inhabitant> People { get; } = [];

    /// <summary>Replacement names for bots whose own name is already taken by a player.</summary>
    public List<string> Spares { get; } = [];

    /// <summary>Positions at which strollers stand, seen from above.</summary>
    public List<(int Zone, Vector2 Place)> Spots { get; } = [];

    public List<StandingParty> Parties { get; } = [];

    /// <summary>Lines for each occupation, used when a bot has no more answers of its own.</summary>
    public Dictionary<Trade, Saying[]> Talk { get; } = [];

    [GeneratedRegex(@"^\p{L}{2,10}\z")]
    private static partial Regex GoodName();

    public static Inhabitants Read(string text, Action<int, string> problem)
    {
        var (all, number, lines) = (new Inhabitants(), 0, text.Split('\n'));
        for (var i = 0; i < lines.Length; i++)
        {
            number = i + 1;
            var line = lines[i].TrimEnd();
            if (line.Length == 0 || line[0] == '#')
                continue;
            try
            {
                if (line[0] != ' ')
                    all.Add(
                        line.Split(' ', StringSplitOptions.RemoveEmptyEntries),
                        [.. lines[(i + 1)..].TakeWhile(static below => below.StartsWith(' ')).Select(Said)]
                    );
            }
            catch (Exception error) when (error is FormatException or OverflowException or ArgumentException)
            {
                problem(number, error.Message);
            }
        }
        return all;
    }

    static Saying Said(string line) =>
        line.Split('|', StringSplitOptions.TrimEntries) is [{ Length: > 0 } english, { Length: > 0 } korean]
            ? new(english, korean)
            : throw new FormatException($"a spoken line must have the form \"English | Korean\": {line.Trim()}");

    void Add(string[] words, Saying[] said)
    {
        if (words[0] == "spare")
        {
            Spares.AddRange(words[1..].Select(Good));
            return;
        }
        LineForm.Check(
            words,
            words[0] switch
            {
                "party" => "party LEADER PURPOSE POWER",
                "spot" => "spot ZONE X,Z",
                "talk" => "talk TRADE",
                _ => "ID NAME CLASS HEAD LEVEL TRADE ZONE GUILD",
            }
        );
        if (words[0] == "party")
        {
            var numbers = words[1..].Select(word => int.Parse(word, CultureInfo.InvariantCulture)).ToArray();
            Parties.Add(new(numbers[0], numbers[1], numbers[2], [.. numbers[3..].Select(id => (long)id)]));
            return;
        }
        if (words[0] == "spot")
        {
            if (words[2].Split(',') is not [var x, var z])
                throw new FormatException($"'{words[2]}' isn't a point: write X,Z");
            Spots.Add((int.Parse(words[1], CultureInfo.InvariantCulture), new(Number(x), Number(z))));
            return;
        }
        if (said.Length == 0)
            throw new FormatException("at least one spoken line must follow, indented");
        if (words[0] == "talk")
        {
            Talk.Add(Enum.Parse<Trade>(words[1], ignoreCase: true), said);
            return;
        }
        var person = new Inhabitant(
            int.Parse(words[0], CultureInfo.InvariantCulture),
            Good(words[1]),
            int.Parse(words[2], CultureInfo.InvariantCulture),
            int.Parse(words[3], CultureInfo.InvariantCulture),
            int.Parse(words[4], CultureInfo.InvariantCulture),
            Enum.Parse<Trade>(words[5], ignoreCase: true),
            int.Parse(words[6], CultureInfo.InvariantCulture),
            words[7] == "-" ? "" : words[7],
            said[0],
            said[1..]
        );
        if (person is not { Id: > 0 and <= Highest, Class: > 0, Head: >= 0 and <= 2, Level: > 0 })
            throw new FormatException($"{person.Name} has an invalid id, class, head or level");
        if (People.Exists(other => other.Id == person.Id || other.Name == person.Name))
            throw new FormatException($"there is a second bot with the name {person.Name} or the id {person.Id}");
        People.Add(person);
    }

    static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    static string Good(string name) =>
        GoodName().IsMatch(name) ? name : throw new FormatException($"{name} isn't a valid name: it must have 2 to 10 letters");
}
