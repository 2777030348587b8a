/*
 * Sends a text to a web translation service and keeps the latest result. DoTanslate only starts a
 * routine; the result is in DestText once IsTranslating is false again. That flag also turns away
 * further requests, so SourceText can't change while the routine is using it.
 */
using System.Text;
using System.Text.Json;

namespace Vandor.Client;

/// <summary>Translates one text at a time into the player's language. Without a configured service the text stays unchanged.</summary>
public sealed class GoogleTranslateMgr : MonoSingleton<GoogleTranslateMgr>
{
    public string SourceText { get; private set; } = "";
    public string DestText { get; private set; } = "";
    public bool IsTranslating { get; private set; }

    public void DoTanslate(string sourceText)
    {
        if (IsTranslating || string.IsNullOrEmpty(sourceText))
            return;
        (IsTranslating, SourceText) = (true, sourceText);
        StartRoutine(Deployment.TranslateAddress.Length > 0 ? TranslateProcess_PC(Device.Language) : TranslateProcess_Mobile());
    }

    IEnumerator TranslateProcess_Mobile()
    {
        yield return null;
        IsTranslating = false;
    }

    IEnumerator TranslateProcess_PC(string targetLang)
    {
        var request = WebRequest.Get(
            $"{Deployment.TranslateAddress}translate_a/single?client=gtx&sl=auto&tl={targetLang}&dt=t&q={Uri.EscapeDataString(SourceText)}",
            10
        );
        yield return request;
        // After a failure, or an answer that is empty or has another format, DestText keeps its
        // earlier value.
        if (!request.Succeeded)
            GLog.LogWarning("The translation service: " + request.Error);
        else if (Read(request.Body) is { Length: > 0 } text)
            DestText = text;
        yield return null;
        IsTranslating = false;
    }

    /// <summary>Joins the parts of the service's answer with spaces. Null if the answer has another format.</summary>
    public static string Read(byte[] answer)
    {
        try
        {
            using var parsed = JsonDocument.Parse(answer);
            var text = new StringBuilder();
            // The first element of the root lists the pieces, and each piece starts with its text:
            // [[["Hi."],["Bye."]]] gives "Hi. Bye.". A missing element or a wrong type throws,
            // which the catch below turns into null.
            foreach (var piece in parsed.RootElement[0].EnumerateArray())
                text.Append(text.Length > 0 ? " " : "").Append(piece[0].GetString());
            return text.ToString();
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException or IndexOutOfRangeException)
        {
            return null;
        }
    }
}
