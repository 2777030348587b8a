/*
 * Answers the addresses under "/kr/tolen/" and "/en/tolen/" with JSON for the game client or HTML
 * for a browser, in Korean or English by the first part of the path. Answer picks the page.
 * Certify opens an encrypted login and has game.Members turn it into a token, while SignUp shows a
 * form and, once that is posted, has game.Members create the account. The class keeps no state of
 * its own between requests.
 */
using System.Net;
using System.Security.Cryptography;
using System.Text.Json;

namespace Vandor.LocalServer;

/// <summary>Web side of the publisher's account service: tokens for the client, and forms for a browser.</summary>
sealed class MemberPages(LocalGame game)
{
    /// <summary>
    /// Outer JSON of a login request. The property name is spelled like the JSON key, because the
    /// serializer compares names by exact case.
    /// </summary>
    sealed class Question
    {
        public string info { get; set; } = "";
    }

    /// <summary>
    /// What the encrypted info holds. A JSON null overwrites the initial "", so Certify still
    /// checks both properties for null.
    /// </summary>
    sealed class Login
    {
        public string loginId { get; set; } = "";
        public string loginPw { get; set; } = "";
    }

    /// <summary>The answer for one of the service's addresses, or null for any other. <paramref name="body"/> is that of a POST
    /// request.</summary>
    public (string Text, string Type)? Answer(string path, string? body)
    {
        // Both prefixes are ten characters long, so after this check the language letter is at
        // index 1 and one slice length fits both.
        if (!path.StartsWith("/kr/tolen/", StringComparison.Ordinal) && !path.StartsWith("/en/tolen/", StringComparison.Ordinal))
            return null;
        var korean = path[1] == 'k';
        // "/en/tolen/signup/index.php" leaves "signup/index.php" here.
        return path["/kr/tolen/".Length..] switch
        {
            "kxlogin/KXIssueCertify.php" => (Certify(body, confirm: false), "application/json"),
            "kxlogin/crm/KXCertifyReMail.php" => (Certify(body, confirm: true), "application/json"),
            "signup/index.php" => (SignUp(body, korean), "text/html"),
            "kxlogin/fpw/index.php" => (
                Page(
                    korean ? "비밀번호 찾기" : "Forgot your password?",
                    korean
                        ? "<p>비밀번호는 알아볼 수 없는 형태로만 보관되어 아무도 찾아 드릴 수 없습니다.</p>"
                        : "<p>Passwords are stored in a form that nobody can read, so yours can't be looked up.</p>"
                ),
                "text/html"
            ),
            _ => null,
        };
    }

    /// <summary>
    /// Returns JSON for unreadable input too: token and error start as a failed login and change
    /// only if game.Members.Certify is reached.
    /// </summary>
    string Certify(string? body, bool confirm)
    {
        var (token, error) = ("", Members.Wrong);
        try
        {
            // There are two layers: the body is JSON whose info is opened by the cipher, which
            // gives the JSON with id and password. A missing body counts as "{}", leaves info
            // empty and so never reaches the cipher.
            if (
                JsonSerializer.Deserialize<Question>(body ?? "{}") is { info.Length: > 0 } question
                && JsonSerializer.Deserialize<Login>(game.Cipher.Open(question.info)) is { loginId: not null, loginPw: not null } login
            )
                (token, error) = game.Members.Certify(login.loginId, login.loginPw, confirm);
        }
        catch (Exception wrong) when (wrong is JsonException or FormatException or CryptographicException) { }
        // Success is judged by the token alone; the error code is passed on as it came.
        return JsonSerializer.Serialize(
            new
            {
                result = token.Length > 0 ? "success" : "fail",
                error_code = error,
                message = "",
                certify_token = token,
                inside_error = "",
            }
        );
    }

    /// <summary>
    /// Without a body, as for a GET, this only shows the empty form. A refused sign-up shows the
    /// form again with the reason above it.
    /// </summary>
    string SignUp(string? body, bool korean)
    {
        var (id, note) = ("", "");
        if (body is not null)
        {
            var form = new Dictionary<string, string>(StringComparer.Ordinal);
            // Fields are split before they are decoded, so an escaped "%3D" in a password stays
            // part of the value. A field without exactly one "=" is skipped, and a repeated name
            // keeps its last value.
            foreach (var field in body.Split('&'))
                if (field.Split('=') is [var name, var value])
                    form[name] = WebUtility.UrlDecode(value);
            // Only the id is trimmed; spaces around a password count as part of it.
            id = form.GetValueOrDefault("id", "").Trim();
            var wrong = game.Members.SignUp(id, form.GetValueOrDefault("password", ""));
            if (wrong is null)
                return Page(
                    korean ? "가입되었습니다" : "You are a member now",
                    korean ? "<p>게임으로 돌아가 로그인해 주세요.</p>" : "<p>Go back to the game and sign in.</p>"
                );
            note = $"<p><b>{WebUtility.HtmlEncode(wrong.In(korean ? "ko" : "en"))}</b></p>";
        }
        // The id typed before is filled in again, encoded since it lands inside an attribute. The
        // password isn't sent back.
        return Page(
            korean ? "회원 가입" : "Sign up",
            $"""
            {note}<form method="post">
            <p><label>{(korean ? "아이디 (영문, 숫자 4~20자)" : "Id, 4 to 20 letters and digits")}<br>
            <input name="id" maxlength="20" value="{WebUtility.HtmlEncode(id)}" autofocus></label></p>
            <p><label>{(korean ? "비밀번호 (8자 이상)" : "Password, 8 characters or more")}<br>
            <input name="password" type="password" maxlength="200"></label></p>
            <p>{(
                korean
                    ? "비밀번호를 꼭 기억해 두세요. 아무도 찾아 드릴 수 없으며, 로그아웃한 뒤에는 비밀번호 없이 캐릭터를 플레이할 수 없습니다."
                    : "Remember it well: nobody can look it up, and once you have signed out, you can't play your heroes without it."
            )}</p>
            <p><button>{(korean ? "가입" : "Sign up")}</button></p></form>
            """
        );
    }

    /// <summary>
    /// Title and body are inserted as they are, so callers must encode whatever came from a user.
    /// The two dollar signs let the single braces of the style rules stand as plain text.
    /// </summary>
    static string Page(string title, string body) =>
        $$"""
            <!DOCTYPE html><html><head><meta charset="utf-8"><title>{{title}}</title><style>
            body { font: 18px sans-serif; max-width: 26em; margin: 4em auto; background: #241d30; color: #efe6d6 }
            input { font: inherit; width: 100%; padding: .4em } button { font: inherit; padding: .4em 2em }
            </style></head><body><h1>{{title}}</h1>{{body}}</body></html>
            """;
}
