using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;

namespace Vandor.LocalServer;

/// <summary>Somebody with an account at the maker's service: not a game account, but what may vouch for one.</summary>
public sealed class Member
{
    public string Id { get; set; } = "";
    public byte[] Salt { get; set; } = [];
    public byte[] Hash { get; set; } = [];
    public bool Confirmed { get; set; }
}

public sealed partial class Realm
{
    public List<Member> Members { get; set; } = [];
}

/// <summary>
/// The maker's account service: who its members are, and which tokens were given to them. Its web pages ask from several threads; what is
/// kept is only touched on the server's loop, and the slow hashing of passwords is done outside of it.
/// </summary>
public sealed partial class Members(LocalGame game)
{
    public const string EmptyId = "KXEM0001",
        EmptyPassword = "KXEM0002",
        NotConfirmed = "KXEM0003",
        Wrong = "KXEM0004",
        TooOften = "KXEM0005";

    const int Rounds = 120_000,
        WrongTries = 5;
    const double TokenLife = 3600,
        Minute = 60;

    readonly Dictionary<string, (string Id, double Until)> _tokens = new(StringComparer.Ordinal);
    readonly Dictionary<string, List<double>> _wrong = new(StringComparer.OrdinalIgnoreCase);

    [GeneratedRegex("^[A-Za-z0-9]{4,20}\\z")]
    private static partial Regex GoodId();

    static byte[] Hash(string password, byte[] salt) =>
        Rfc2898DeriveBytes.Pbkdf2(Encoding.UTF8.GetBytes(password), salt, Rounds, HashAlgorithmName.SHA256, 32);

    Member? Find(string id) => game.Accounts.Realm.Members.Find(member => member.Id.Equals(id, StringComparison.OrdinalIgnoreCase));

    /// <summary>Empty when he is a member now, else what is wrong.</summary>
    public string SignUp(string id, string password)
    {
        if (!GoodId().IsMatch(id))
            return "An id has 4 to 20 letters and digits.";
        if (password.Length is < 8 or > 200)
            return "A password has at least 8 signs.";
        // Nobody is asked for an address here, so there is none to confirm.
        var member = new Member
        {
            Id = id,
            Salt = RandomNumberGenerator.GetBytes(16),
            Confirmed = true,
        };
        member.Hash = Hash(password, member.Salt);
        return game.Loop.Ask(() =>
        {
            if (Find(id) is not null)
                return "This id is taken.";
            game.Accounts.Realm.Members.Add(member);
            game.Accounts.Save();
            return "";
        });
    }

    /// <summary>A token for whoever knows the password, or the code of what is wrong. Confirming stands for the mail that a real service sends.</summary>
    public (string Token, string Error) Certify(string id, string password, bool confirm)
    {
        if (id.Length == 0)
            return ("", EmptyId);
        if (password.Length == 0)
            return ("", EmptyPassword);
        // A try counts before it is judged, so that many at once gain nothing.
        var (member, often) = game.Loop.Ask(() => (Find(id), !MayTry(id)));
        if (often)
            return ("", TooOften);
        // Nobody may tell by the time it takes whether an id exists.
        var hash = Hash(password, member?.Salt ?? new byte[16]);
        if (member is null || !CryptographicOperations.FixedTimeEquals(hash, member.Hash))
            return ("", Wrong);
        return game.Loop.Ask(() =>
        {
            _wrong.Remove(id);
            if (!member.Confirmed && !confirm)
                return ("", NotConfirmed);
            if (!member.Confirmed)
            {
                member.Confirmed = true;
                game.Accounts.Save();
            }
            foreach (var old in _tokens.Where(entry => entry.Value.Until < game.Loop.Now).ToList())
                _tokens.Remove(old.Key);
            var token = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24));
            _tokens[token] = (member.Id, game.Loop.Now + TokenLife);
            return (token, "");
        });
    }

    bool MayTry(string id)
    {
        foreach (var (other, times) in _wrong.ToList())
            if (times.RemoveAll(time => time < game.Loop.Now - Minute) >= 0 && times.Count == 0)
                _wrong.Remove(other);
        if (!_wrong.TryGetValue(id, out var tries))
            _wrong.Add(id, tries = []);
        if (tries.Count >= WrongTries)
            return false;
        tries.Add(game.Loop.Now);
        return true;
    }

    /// <summary>Whether this token was given to this member. It serves more than once: a choice between two accounts shows it again.</summary>
    public bool Vouches(string id, string token) =>
        _tokens.TryGetValue(token, out var entry) && entry.Until > game.Loop.Now && entry.Id.Equals(id, StringComparison.OrdinalIgnoreCase);
}
