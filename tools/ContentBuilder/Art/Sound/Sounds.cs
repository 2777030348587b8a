/*
 * Turns text descriptions of sounds into audio entries in the build's bundles. Make has Read split
 * the files into one Piece per header, then renders the pieces in parallel: those with a "beat"
 * key through Music, the others through Noise, which mixes layers from Voices. Errors in a
 * description become build problems and drop only that sound. The bundles are filled afterwards,
 * on one thread.
 */
using System.Globalization;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>The description of a sound: "[bundle name] key=value", then its lines.</summary>
sealed record Piece(
    string File,
    int Line,
    string Bundle,
    string Name,
    Dictionary<string, string> Keys,
    List<(int Line, string Kind, string Text)> Lines
)
{
    /// <summary>
    /// The invariant culture makes "0.2" mean the same on every machine. Malformed text throws a
    /// FormatException, which Make reports when it comes up while rendering.
    /// </summary>
    public static double Number(string text) => double.Parse(text, CultureInfo.InvariantCulture);

    /// <summary>
    /// Words without '=' are dropped, and only the first '=' splits: "a=b=c" gives the key "a" and
    /// the value "b=c". A repeated key throws an ArgumentException.
    /// </summary>
    public static Dictionary<string, string> Pairs(string text) =>
        text.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Where(word => word.Contains('='))
            .ToDictionary(word => word[..word.IndexOf('=')], word => word[(word.IndexOf('=') + 1)..]);

    /// <summary>
    /// Only a missing key gives the default; a malformed value throws.
    /// </summary>
    public double Of(string key, double otherwise) => Keys.TryGetValue(key, out var text) ? Number(text) : otherwise;
}

/// <summary>Makes the sounds from their descriptions. Those with a "beat" are music; all others are effects made of layers, in one or more
/// takes.</summary>
static class Sounds
{
    public static void Make(Build build)
    {
        // Read is lazy and the pieces are gone through twice below, so the list keeps the files
        // from being read, and their problems reported, a second time.
        var pieces = build.Files("sounds", "*.txt").SelectMany(file => Read(build, file)).ToList();
        // The longest sounds come first, so that no core is still busy with one at the end.
        var made = pieces
            .OrderByDescending(piece => piece.Keys.ContainsKey("beat"))
            .AsParallel()
            .WithExecutionMode(ParallelExecutionMode.ForceParallelism)
            .Select(piece =>
            {
                try
                {
                    return (piece, Sound: piece.Keys.ContainsKey("beat") ? new Music(piece).Pack() : Noise(piece));
                }
                catch (Exception error)
                    when (error is FormatException or KeyNotFoundException or IndexOutOfRangeException or ArgumentException)
                {
                    build.Problem(piece.File, piece.Line, $"{piece.Name}: {error.Message}");
                    // The default has null Takes, which the filter below uses to leave this sound
                    // out while the others go on.
                    return default;
                }
            })
            .Where(one => one.Sound.Takes is not null)
            .ToDictionary(one => one.piece, one => one.Sound);
        // Going through the pieces in reading order keeps the order of entries independent of
        // which thread finished first.
        foreach (var piece in pieces)
            if (made.TryGetValue(piece, out var sound))
                build.Bundle(piece.Bundle).Add("audio", piece.Name, writer => AssetFiles.WriteAudio(writer, sound.Length, sound.Takes));
    }

    public static IEnumerable<Piece> Read(Build build, string file)
    {
        Piece? piece = null;
        var number = 0;
        foreach (var raw in File.ReadLines(file))
        {
            number++;
            // A comment needs a space before its '#', so a '#' within a word stays. "hiss long=0.2
            // # air" becomes "hiss long=0.2".
            var line = raw.Split(" #")[0].Trim();
            if (line.Length == 0 || line[0] == '#')
                continue;
            if (line[0] == '[')
            {
                if (piece is not null)
                    yield return piece;
                var parts = line[1..].Split(']');
                // "[ui click] takes=3" gives bundle "ui", name "click" and one key. Any other
                // shape leaves no current piece, so this line and those up to the next header are
                // reported below.
                piece =
                    parts is [var title, var keys] && title.Split(' ') is [var bundle, var name]
                        ? new(file, number, bundle, name, Piece.Pairs(keys), [])
                        : null;
                if (piece is not null)
                    continue;
            }
            var blank = line.IndexOf(' ');
            if (piece is null || blank < 0)
                build.Problem(file, number, "expected a sound, as in '[BUNDLE NAME]', or one of its lines, as in 'hiss long=0.2'");
            else
                piece.Lines.Add((number, line[..blank], line[(blank + 1)..]));
        }
        // A piece is handed out only when the next header arrives, so the last one is still
        // waiting here.
        if (piece is not null)
            yield return piece;
    }

    /// <summary>Makes the takes of an effect. Each has slightly different pitch, timing and noise, so that the effect doesn't always sound
    /// the same.</summary>
    static (float Length, byte[][] Takes) Noise(Piece piece)
    {
        var (takes, vary, room) = ((int)piece.Of("takes", 1), piece.Of("vary", 0.06), piece.Of("room", 0));
        // The latest end of any layer, a small margin and time for the echo: at=0.1 long=0.3 with
        // room=0.5 gives 0.4 + 0.02 + 0.4 = 0.82 seconds. The defaults must match those used for
        // the layers below.
        var length =
            piece.Lines.Select(line => Piece.Pairs(line.Text)).Max(keys => Of(keys, "at", 0) + Of(keys, "long", 0.2)) + 0.02 + room * 0.8;
        // One length serves all takes, so it allows for a pace of 1 + vary: 0.82 becomes 0.8692 at
        // 0.06.
        return (
            (float)(length * (takes > 1 ? 1 + vary : 1)),
            [
                .. Enumerable
                    .Range(0, takes)
                    .Select(take =>
                    {
                        // The seed depends only on the take, so rebuilding repeats the same
                        // variations. Layers share these dice in turn, so adding or moving one can
                        // change those after it.
                        var dice = new Dice((uint)(5 + take));
                        double Vary(double width) => takes == 1 ? 1 : 1 + dice.Noise() * width;
                        // Drawn once per take, so that all layers shift together; start and
                        // loudness also vary per layer.
                        var (pitch, pace) = (Vary(vary), Vary(vary));
                        var mix = new Mix(length * pace, circle: false);
                        foreach (var (line, kind, text) in piece.Lines)
                        {
                            var keys = Piece.Pairs(text);
                            var (at, time, from, loud) = (
                                Of(keys, "at", 0) * pace * Vary(vary),
                                Of(keys, "long", 0.2) * pace,
                                Of(keys, "from", 800) * pitch,
                                Of(keys, "loud", 0.5) * Vary(vary * 2)
                            );
                            // Without "to" the pitch stays level: "from" already includes the
                            // take's pitch, so it is divided out before being multiplied in again.
                            var (to, attack, fall) = (Of(keys, "to", from / pitch) * pitch, Of(keys, "attack", 0.002), Of(keys, "fall", 5));
                            var sound = Voices.Silence(time + 0.01);
                            // Ring, wood, bell and drum take their fading from "long" and ignore
                            // "to", "attack" and "fall". Bell and drum replace the buffer with one
                            // of their own length. An unknown kind gives up the whole sound.
                            if (kind == "tone")
                                Voices.Tone(sound, 0, time, from, to, loud, attack, fall);
                            else if (kind == "hiss")
                                Voices.Hiss(sound, 0, time, from, to, loud, attack, fall, Of(keys, "narrow", 0.7), dice);
                            else if (kind == "ring")
                                Voices.Ring(sound, from, loud, time);
                            else if (kind == "growl")
                                Voices.Growl(
                                    sound,
                                    0,
                                    time,
                                    from,
                                    to,
                                    loud * 2,
                                    attack,
                                    fall,
                                    Of(keys, "rough", 0.3),
                                    Of(keys, "size", 1),
                                    dice
                                );
                            else if (kind == "wood")
                                foreach (var (ratio, share) in (ReadOnlySpan<(double, double)>)[(1, 0.7), (2.57, 0.35), (4.95, 0.12)])
                                    Voices.Ring(sound, from * ratio, loud * share, time / ratio);
                            else if (kind == "bell")
                                sound = Voices.Chime(from, time, 0.4).Select(value => value * (float)loud).ToArray();
                            else if (kind == "drum")
                                sound = Voices.Drum(from, time, loud, Of(keys, "slap", 0.3), dice);
                            else
                                throw new FormatException($"line {line}: there is no layer '{kind}'");
                            mix.Add(at, sound, 1, 0, (float)Math.Min(1, room * 1.5));
                        }
                        if (room > 0)
                            mix.Room(0.6, 0.5 + room);
                        // This "loud" comes from the header and applies to the whole take, apart
                        // from each layer's own "loud".
                        return mix.Pack(piece.Of("loud", -22), wide: false, whole: false);
                    }),
            ]
        );

        static double Of(Dictionary<string, string> keys, string key, double otherwise) =>
            keys.TryGetValue(key, out var text) ? Piece.Number(text) : otherwise;
    }
}
