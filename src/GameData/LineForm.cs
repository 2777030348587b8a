namespace Vandor.GameData;

/// <summary>Checks the lines of hand-written content files.</summary>
public static class LineForm
{
    /// <summary>Throws a <see cref="FormatException"/> that names the first missing word.</summary>
    /// <param name="form">The words that the line needs, such as "spot ZONE X,Z". More may follow.</param>
    public static void Check(IReadOnlyList<string> words, string form)
    {
        var needed = form.Split(' ');
        if (words.Count < needed.Length)
            throw new FormatException($"{needed[words.Count]} is missing: write {form}");
    }
}
