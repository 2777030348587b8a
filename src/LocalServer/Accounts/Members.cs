using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Saved record of a member of the publisher's account service. A member isn't a game account, but can be linked to one.</summary>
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

/// <summary>The publisher's account service: its members and the tokens given to them. Its web pages run on several threads, so records are
/// only touched on the server's loop, and the slow hashing of passwords runs outside of it.</summary>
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

    /// <summary>Creates a member. Returns null, or why it failed.</summary>
    public Saying? SignUp(string id, string password)
    {
        if (!GoodId().IsMatch(id))
            return new("An id has 4 to 20 letters and digits.", "아이디는 영문과 숫자 4~20자여야 합니다.");
        if (password.Length is < 8 or > 200)
            return new("A password has at least 8 characters.", "비밀번호는 8자 이상이어야 합니다.");
        // No e-mail address is asked for here, so there is nothing to confirm.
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
                return new Saying("This id is taken.", "이미 사용 중인 아이디입니다.");
            game.Accounts.Realm.Members.Add(member);
            game.Accounts.Save();
            return null;
        });
    }

    /// <summary>A token for the right password, or an error code. <paramref name="confirm"/> replaces the e-mail that a real service would
    /// send.</summary>
    public (string Token, string Error) Certify(string id, string password, bool confirm)
    {
        if (id.Length == 0)
            return ("", EmptyId);
        if (password.Length == 0)
            return ("", EmptyPassword);
        // The attempt is counted before the password is checked, so that many attempts at once don't get around the limit.
        var (member, often) = game.Loop.Ask(() => (Find(id), !MayTry(id)));
        if (often)
            return ("", TooOften);
        // A password is hashed even for an unknown id, so that the time of the answer doesn't show whether the id exists.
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

    /// <summary>Whether this token was given to this member. A token can be used again, for instance to choose between two
    /// accounts.</summary>
    public bool Vouches(string id, string token) =>
        _tokens.TryGetValue(token, out var entry) && entry.Until > game.Loop.Now && entry.Id.Equals(id, StringComparison.OrdinalIgnoreCase);
}
