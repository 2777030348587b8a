using System.Globalization;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>
/// Sounds from descriptions. "[bundle name]" begins one. Noises are layers, a line each: tone, hiss, pluck, bell with at, long, from, to,
/// loud, side, attack and fall. Music has a "beat", a line of "chords" (one a bar) and lines of instruments.
/// </summary>
static class Sounds
{
    sealed record Piece(string File, int Line, string Bundle, string Name, Dictionary<string, string> Keys, List<(int Line, string Kind, string Text)> Parts);

    public static void Make(Build build)
    {
        var pieces = build.Files("sounds", "*.txt").SelectMany(file => Read(build, file)).ToList();
        var made = pieces.AsParallel().AsOrdered().Select(piece =>
        {
            try { return Render(build, piece); }
            catch (Exception error) when (error is FormatException or KeyNotFoundException or IndexOutOfRangeException) { build.Problem(piece.File, piece.Line, $"{piece.Name}: {error.Message}"); return null; }
        }).ToList();
        foreach (var (piece, sound) in pieces.Zip(made))
            if (sound is var (length, file)) build.Bundle(piece.Bundle).Add("audio", piece.Name, writer => AssetFiles.WriteAudio(writer, length, file));
    }

    static IEnumerable<Piece> Read(Build build, string file)
    {
        Piece? piece = null;
        var number = 0;
        foreach (var raw in File.ReadLines(file))
        {
            number++;
            var line = raw.Trim();
            if (line.Length == 0 || line[0] == '#') continue;
            if (line[0] == '[')
            {
                if (piece is not null) yield return piece;
                var words = line[1..line.IndexOf(']')].Split(' ');
                piece = new(file, number, words[0], words[1], Keys(line[(line.IndexOf(']') + 1)..]), []);
                continue;
            }
            var blank = line.IndexOf(' ');
            if (piece is null || blank < 0) build.Problem(file, number, "not a part of a sound");
            else piece.Parts.Add((number, line[..blank], line[(blank + 1)..]));
        }
        if (piece is not null) yield return piece;
    }

    static Dictionary<string, string> Keys(string text) =>
        text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Where(word => word.Contains('=')).ToDictionary(word => word[..word.IndexOf('=')], word => word[(word.IndexOf('=') + 1)..]);

    static double Number(string text) => double.Parse(text, CultureInfo.InvariantCulture);

    static (float, byte[])? Render(Build build, Piece piece)
    {
        double Of(Dictionary<string, string> keys, string key, double otherwise) => keys.TryGetValue(key, out var text) ? Number(text) : otherwise;
        if (piece.Keys.ContainsKey("beat")) return Compose(build, piece, Of(piece.Keys, "beat", 80), (float)Of(piece.Keys, "room", 0.5));
        var length = piece.Parts.Select(part => Keys(part.Text)).Max(keys => Of(keys, "at", 0) + Of(keys, "long", 0.2)) + Of(piece.Keys, "room", 0) * 1.2;
        var synth = new Synth(length, loops: false);
        foreach (var (line, kind, rest) in piece.Parts)
        {
            var keys = Keys(rest);
            var (at, time, from, loud, side) = (Of(keys, "at", 0), Of(keys, "long", 0.2), Of(keys, "from", 800), (float)Of(keys, "loud", 0.5), (float)Of(keys, "side", 0));
            var (to, attack, fall) = (Of(keys, "to", from), Of(keys, "attack", 0.002), Of(keys, "fall", 5));
            if (kind == "tone") synth.Tone(at, time, from, to, loud, side, attack, fall);
            else if (kind == "hiss") synth.Hiss(at, time, from, to, loud, side, attack, fall, Of(keys, "narrow", 0.7));
            else if (kind == "pluck") synth.Pluck(at, time, from, loud, side);
            else if (kind == "bell") synth.Bell(at, time, from, loud, side);
            else build.Problem(piece.File, line, $"there is no layer '{kind}'");
        }
        if (Of(piece.Keys, "room", 0) > 0) synth.Room((float)Of(piece.Keys, "room", 0), 0.7f);
        return ((float)length, synth.ToWav(wide: false, (float)Of(piece.Keys, "loud", 0.8)));
    }

    // ---- Music

    const string Letters = "C D EF G A B";

    /// <summary>The pitch of a note like "F#4", in half tones from the lowest C.</summary>
    static int Note(string text)
    {
        var sharp = text.Contains('#') ? 1 : text.IndexOf('b', 1) > 0 ? -1 : 0;
        return Letters.IndexOf(text[0]) + sharp + 12 * (text[^1] - '0');
    }

    static double Pitch(int note) => 440 * Math.Pow(2, (note - 57) / 12.0);

    static int[] Chord(string name)
    {
        var root = Note(name.TrimEnd('m') + "3");
        return name[^1] == 'm' ? [root, root + 3, root + 7] : [root, root + 4, root + 7];
    }

    static (float, byte[]) Compose(Build build, Piece piece, double tempo, float room)
    {
        var chords = piece.Parts.Where(part => part.Kind == "chords").SelectMany(part => part.Text.Split(' ', StringSplitOptions.RemoveEmptyEntries)).Select(Chord).ToArray();
        var beat = 60 / tempo;
        var bar = beat * 4;
        var synth = new Synth(chords.Length * bar, loops: true);
        // A melody's lines follow one another; each instrument keeps its own place.
        var places = new Dictionary<string, double>();
        foreach (var (line, kind, rest) in piece.Parts)
        {
            if (kind == "chords") continue;
            if (kind is "melody" or "bells")
            {
                var at = places.GetValueOrDefault(kind);
                foreach (var word in rest.Split(' ', StringSplitOptions.RemoveEmptyEntries))
                {
                    if (word == "|") continue;
                    var colon = word.IndexOf(':');
                    var (note, length) = (word[..colon], Number(word[(colon + 1)..]) * beat);
                    if (note != "-" && kind == "melody") synth.Flute(at, length * 0.96, Pitch(Note(note)), 0.2f, -0.12f);
                    else if (note != "-") synth.Bell(at, Math.Max(2.5, length * 2), Pitch(Note(note)), 0.13f, 0.35f);
                    at += length;
                }
                places[kind] = at;
                continue;
            }
            var loud = (float)Number(rest.Split(' ')[0]);
            var pattern = rest.Split(' ').Skip(1).FirstOrDefault() ?? "";
            for (var b = 0; b < chords.Length; b++)
            {
                var (start, chord) = (b * bar, chords[b]);
                if (kind == "strings") for (var n = 0; n < 3; n++) synth.Strings(start, bar, Pitch(chord[n] + (n == 0 ? 0 : 12 * (n % 2))), loud, n * 0.3f - 0.3f);
                else if (kind == "bass") synth.Pluck(start, bar, Pitch(chord[0] - 12), loud, 0, 0.95f);
                // Digits climb through the chord, a dot is a rest.
                else if (kind == "harp")
                    for (var i = 0; i < pattern.Length; i++)
                    {
                        if (pattern[i] == '.') continue;
                        var step = pattern[i] - '1';
                        synth.Pluck(start + i * bar / pattern.Length, beat * 3, Pitch(chord[step % 3] + 12 * (step / 3)), loud * (i % 4 == 0 ? 1 : 0.75f), 0.3f - i % 3 * 0.2f);
                    }
                else if (kind == "drum") { for (var i = 0; i < pattern.Length; i++) if (pattern[i] != '.') synth.Drum(start + i * bar / pattern.Length, pattern[i] == 'X' ? loud : loud * 0.45f); }
                else { build.Problem(piece.File, line, $"there is no instrument '{kind}'"); break; }
            }
        }
        foreach (var (kind, at) in places)
            if (Math.Abs(at - chords.Length * bar) > 0.01) build.Problem(piece.File, piece.Line, $"{piece.Name}: {kind} has {at / beat:0.##} beats, the chords {chords.Length * 4}");
        synth.Room(room, 1.5f);
        return ((float)(chords.Length * bar), synth.ToWav(wide: true, 0.75f));
    }
}
