/*
 * Turns a written piece into one stereo track, all within the constructor. Read sorts the lines
 * into parts, the form lays their bars out in seconds, and Play adds each instrument of each part
 * to the shared Mix. Written-out notes, Hold and Pattern end in Chorus, which sings phrases
 * through a throat, or in Strike, which reuses single sounds. The timeline has to be complete
 * before anything plays, since At looks times up in it, and the reverb has to follow the last
 * voice, since it works on what the Mix holds by then.
 */
namespace Vandor.ContentBuilder;

/// <summary>Plays music from its notes: a "form" names the parts in their order. A line of a part is an instrument with notes ("F#4:1.5",
/// "-" for a rest), with a pattern for each bar ("1.3.5.3."), or with "hold" for whole chords. Timing and loudness vary a little, as with
/// human players.</summary>
sealed class Music
{
    /// <summary>
    /// Both count semitones above C, without an octave. The bass is the root unless another note
    /// follows a slash: "C/G" gives 7 and [0, 4, 7].
    /// </summary>
    sealed record Chord(int Bass, int[] Tones);

    sealed class Part
    {
        /// <summary>
        /// Each array holds the chords of one bar, which share it equally. The number of bars sets
        /// the part's length for all instruments, so even a part of written-out notes needs chords,
        /// or the check in Play fails.
        /// </summary>
        public readonly List<Chord[]> Bars = [];
        public readonly Dictionary<string, List<(int Line, string Text)>> Lines = [];
        public double Loud = 1,
            Slow = 1;
    }

    /// <summary>An instrument: the lowest note of its chords, its loudness, its position between left and right, and its share of
    /// reverb.</summary>
    sealed record Player(
        int Low,
        float Loud,
        float Side,
        float Far,
        Voices.String? String = null,
        Voices.Throat? Throat = null,
        int Amount = 1
    );

    /// <summary>
    /// The keys are also the line kinds that Read accepts. An instrument with neither string nor
    /// throat needs its own branch in Sound, or it comes out as the jingle. The lowest note matters
    /// only for chords and patterns; below 30, it also makes Step treat the instrument as a bass.
    /// </summary>
    static readonly Dictionary<string, Player> Players = new()
    {
        ["harp"] = new(40, 0.15f, -0.35f, 0.35f, new(0.3, 1.4, 3.4, 0.00002, 0.06)),
        ["lute"] = new(38, 0.16f, 0.4f, 0.25f, new(0.17, 1.1, 1.9, 0.00006, 0.16)),
        ["dulcimer"] = new(43, 0.2f, 0.3f, 0.4f, new(0.12, 1.25, 2.6, 0.0001, 0.2, 2)),
        ["bass"] = new(26, 0.2f, 0, 0.15f, new(0.24, 1.9, 2.4, 0.00003, 0.05)),
        ["bells"] = new(60, 0.09f, 0.45f, 0.7f),
        ["flute"] = new(60, 0.125f, -0.12f, 0.5f, Throat: Voices.Flute),
        ["fiddle"] = new(55, 0.12f, 0.2f, 0.45f, Throat: Voices.Fiddle),
        ["cello"] = new(26, 0.14f, 0.15f, 0.4f, Throat: Voices.Cello),
        ["horn"] = new(41, 0.13f, -0.3f, 0.7f, Throat: Voices.Horn, Amount: 2),
        ["strings"] = new(38, 0.048f, 0, 0.55f, Throat: Voices.Strings, Amount: 2),
        ["choir"] = new(43, 0.04f, 0, 0.9f, Throat: Voices.Choir, Amount: 2),
        ["bow"] = new(28, 0.14f, 0.1f, 0.3f, Throat: Voices.Bow, Amount: 2),
        ["drum"] = new(0, 0.34f, 0.05f, 0.3f),
        ["deep"] = new(0, 0.27f, 0, 0.4f),
        ["shaker"] = new(0, 0.26f, 0.5f, 0.15f),
        ["jingle"] = new(0, 0.17f, -0.5f, 0.25f),
    };

    readonly Piece _piece;
    /// <summary>
    /// The fixed seed gives the same music in every run. All random choices share this sequence, so
    /// one more draw anywhere shifts the later ones.
    /// </summary>
    readonly Dice _dice = new(5);
    readonly double _meter,
        _beat;
    /// <summary>
    /// One entry for each bar of the whole form, with its start and the length of its beats in
    /// seconds, then a closing entry for the end.
    /// </summary>
    readonly List<(double Start, double Beat)> _bars = [];
    /// <summary>
    /// Sounds that Strike has computed. The arrays are mixed in again and again, so nothing may
    /// write to them.
    /// </summary>
    readonly Dictionary<(string, int, int, int, int), float[]> _kept = [];
    readonly Mix _mix;

    public Music(Piece piece)
    {
        _piece = piece;
        (_beat, _meter) = (60 / Piece.Number(piece.Keys["beat"]), piece.Of("bar", 4));
        var (parts, form, air) = Read();
        // The tempo varies a little, and a part may slow down towards its end.
        var time = 0.0;
        foreach (var part in form)
            for (var bar = 0; bar < part.Bars.Count; bar++)
            {
                // The sine sways the tempo by up to 0.8 percent, over about seven bars. With a
                // slow of 1.21, the last bar but one is stretched by 1.1 and the last by 1.21.
                var beat =
                    _beat
                    * (1 + 0.008 * Math.Sin(_bars.Count * 0.9))
                    * (
                        bar == part.Bars.Count - 1 ? part.Slow
                        : bar == part.Bars.Count - 2 ? Math.Sqrt(part.Slow)
                        : 1
                    );
                _bars.Add((time, beat));
                time += beat * _meter;
            }
        // The beat on which the last notes end falls into this entry, so At returns the total time
        // for it.
        _bars.Add((time, _beat));
        _mix = new Mix(time + piece.Of("rest", 0), Circle);
        var first = 0;
        foreach (var part in form)
        {
            foreach (var (name, lines) in part.Lines)
                Play(name, lines, part, first);
            first += part.Bars.Count;
        }
        Air.Fill(_mix, air, _dice);
        _mix.Room(piece.Of("size", 1), piece.Of("room", 1.8));
    }

    bool Circle => !_piece.Keys.ContainsKey("once");

    /// <summary>
    /// A loop is levelled by its loudness as a whole, other music by its loudest tenth of a second.
    /// </summary>
    public (float Length, byte[][] Takes) Pack() => ((float)_mix.Seconds, [_mix.Pack(_piece.Of("loud", -20), wide: true, whole: Circle)]);

    (Dictionary<string, Part> Parts, Part[] Form, Dictionary<string, double> Air) Read()
    {
        var (parts, air, form) = (new Dictionary<string, Part>(), new Dictionary<string, double>(), "");
        // Lines before the first part belong to "all". Without a form, only the part read last is
        // played, so a simple piece needs neither.
        var part = parts["all"] = new Part();
        HashSet<string> inherited = [];
        foreach (var (line, kind, text) in _piece.Lines)
        {
            var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (kind == "form")
                form = text;
            else if (kind == "air")
                foreach (var (name, loud) in Piece.Pairs(text))
                    air[name] = Piece.Number(loud);
            else if (kind == "part")
            {
                var keys = Piece.Pairs(text);
                // Loudness and slowing come from the part's own line only, even if it is like
                // another.
                parts[words[0]] = part = new()
                {
                    Loud = keys.TryGetValue("loud", out var loud) ? Piece.Number(loud) : 1,
                    Slow = keys.TryGetValue("slow", out var slow) ? Piece.Number(slow) : 1,
                };
                inherited = [];
                if (!keys.TryGetValue("like", out var like))
                    continue;
                // The other part must come earlier in the piece. Its lists are copied, so that
                // lines added here don't reach it.
                part.Bars.AddRange(parts[like].Bars);
                foreach (var (name, lines) in parts[like].Lines)
                    part.Lines[name] = [.. lines];
                // The first line of a kind takes it out of this set and replaces the copy; further
                // lines of that kind are then added to the first.
                inherited = [.. part.Lines.Keys, "chords"];
            }
            else if (kind == "without")
                foreach (var name in words)
                    part.Lines.Remove(name);
            else if (kind == "chords")
            {
                if (inherited.Remove(kind))
                    part.Bars.Clear();
                foreach (var bar in words)
                    if (bar != "|")
                        part.Bars.Add([.. bar.Split(',').Select(ReadChord)]);
            }
            else if (!Players.ContainsKey(kind))
                throw new FormatException($"there is no instrument '{kind}'");
            else
            {
                // A part that is based on another keeps the lines that it doesn't replace.
                if (inherited.Remove(kind) || !part.Lines.ContainsKey(kind))
                    part.Lines[kind] = [];
                part.Lines[kind].Add((line, text));
            }
        }
        return (
            parts,
            form.Length == 0 ? [part] : [.. form.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => parts[name])],
            air
        );
    }

    // ---- Notes and chords

    /// <summary>The pitch of a note like "F#4", in semitones from the lowest C.</summary>
    static int Tone(string text) => Class(text[..^1]) + 12 * (text[^1] - '0');

    /// <summary>
    /// The index in the text is the number of semitones above C, with spaces for the black keys.
    /// "F#" gives 5 + 1 = 6, so Tone turns "F#4" into 6 + 48 = 54.
    /// </summary>
    static int Class(string text) =>
        "C D EF G A B".IndexOf(text[0])
        + (
            text.Contains('#') ? 1
            : text.IndexOf('b') > 0 ? -1
            : 0
        );

    static double Pitch(int tone) => 440 * Math.Pow(2, (tone - 57) / 12.0);

    /// <summary>
    /// "F#m7/C#" has the root 6 and the steps [0, 3, 7, 10], which wrap around the octave to the
    /// tones 6, 9, 1 and 4, over the bass 1.
    /// </summary>
    static Chord ReadChord(string text)
    {
        var slash = text.IndexOf('/');
        var name = slash < 0 ? text : text[..slash];
        var kind = name.Length > 1 && name[1] is '#' or 'b' ? 2 : 1;
        var root = Class(name[..kind]);
        int[] steps = name[kind..] switch
        {
            "" => [0, 4, 7],
            "m" => [0, 3, 7],
            "7" => [0, 4, 7, 10],
            "m7" => [0, 3, 7, 10],
            "maj7" => [0, 4, 7, 11],
            "sus4" => [0, 5, 7],
            "sus2" => [0, 2, 7],
            "5" => [0, 7],
            "add9" => [0, 2, 4, 7],
            "dim" => [0, 3, 6],
            _ => throw new FormatException($"there is no chord '{text}'"),
        };
        return new(slash < 0 ? root : Class(text[(slash + 1)..]), [.. steps.Select(step => (root + step) % 12)]);
    }

    /// <summary>The pitch of a chord's n-th note, counted from the instrument's lowest note, so that the notes of successive chords lie
    /// close together. Basses count from the chord's own bass note.</summary>
    static int Step(Chord chord, Player player, int step)
    {
        if (player.Low < 30)
        {
            // Puts the bass into the octave above the instrument's lowest note. From 26, D gives 2
            // + 24 = 26, while C would be too low at 24 and gives 36.
            var bass = chord.Bass + (chord.Bass < player.Low % 12 ? 12 : 0) + player.Low / 12 * 12;
            return bass + (step % 3 == 1 ? Fifth(chord) : 0) + (step % 3 == 2 ? 12 : 0) + 12 * (step / 3);
        }
        // The step counts down only at tones of the chord. From 40, C major gives 40 (E), 43 (G)
        // and 48 (C) for the steps 0, 1 and 2.
        for (var tone = player.Low; ; tone++)
            if (Array.IndexOf(chord.Tones, tone % 12) >= 0 && step-- == 0)
                return tone;
    }

    /// <summary>
    /// Finds a chord tone to go with the bass. C has its G 7 semitones up, and C/E has its C 8 up.
    /// C/G has neither, so the first tone more than 2 up is taken, the C at 5.
    /// </summary>
    static int Fifth(Chord chord) =>
        Array.IndexOf(chord.Tones, (chord.Bass + 7) % 12) >= 0 ? 7
        : Array.IndexOf(chord.Tones, (chord.Bass + 8) % 12) >= 0 ? 8
        : chord.Tones.Select(tone => (tone - chord.Bass + 12) % 12).First(step => step > 2);

    /// <summary>
    /// Turns a beat of the whole piece into seconds. The tiny addition keeps a sum of rounded
    /// lengths like 7.9999999 from falling into the bar before.
    /// </summary>
    double At(double beat)
    {
        var bar = Math.Clamp((int)(beat / _meter + 1e-6), 0, _bars.Count - 1);
        return _bars[bar].Start + (beat - bar * _meter) * _bars[bar].Beat;
    }

    // ---- Playing

    double Chance(double width) => (_dice.Noise() + _dice.Noise()) * width / 2;

    /// <summary>How strongly a beat is played: the first one most, notes between beats least.</summary>
    double Weight(double beat)
    {
        // With 4 beats, beat 0 gives 1, beat 2 0.92, beats 1 and 3 0.85, and 0.5 gives 0.76. With
        // 3 beats, the middle at 1.5 lies between beats and gives 0.76 too.
        var place = beat % _meter;
        return place < 0.01 ? 1
            : Math.Abs(place - Math.Round(place)) > 0.01 ? 0.76
            : Math.Abs(place - _meter / 2) < 0.01 ? 0.92
            : 0.85;
    }

    void Play(string name, List<(int Line, string Text)> lines, Part part, int first)
    {
        var player = Players[name];
        var (beat, from, to) = (first * _meter, first * _meter, (first + part.Bars.Count) * _meter);
        List<Voices.Note> phrase = [];
        foreach (var (line, text) in lines)
        {
            var (loud, words) = (part.Loud, text.Split(' ', StringSplitOptions.RemoveEmptyEntries).ToList());
            if (words[0][0] == '@')
            {
                loud *= Piece.Number(words[0][1..]);
                words.RemoveAt(0);
            }
            if (words[0] == "hold")
            {
                Hold(player, part, first, loud, words.Count > 1 ? int.Parse(words[1]) : 3);
                return;
            }
            // A line is read as notes only if it starts with a rest or a note name.
            if (words[0][0] is not ('-' or (>= 'A' and <= 'G')))
            {
                Pattern(name, player, part, first, loud, words);
                return;
            }
            foreach (var word in words)
            {
                if (word == "|")
                    continue;
                var colon = word.IndexOf(':');
                var (note, length) = (colon < 0 ? word : word[..colon], colon < 0 ? 1 : Piece.Number(word[(colon + 1)..]));
                var (at, end) = (At(beat), At(beat + length));
                if (note == "-")
                    Say(name, player, phrase);
                else
                {
                    var turn = note[0] == '~' || note[^1] == '~';
                    var tone = Tone(note.Trim('~'));
                    var firm = loud * (0.62 + 0.16 * Weight(beat) + Math.Clamp(tone - 60, -12, 24) * 0.006 + Chance(0.04));
                    if (player.Throat is null)
                        Strike(name, player, at + Chance(0.007), end - at, tone, firm);
                    else
                    {
                        // Only the start of a phrase is shifted by chance, as its other notes have
                        // to join up.
                        at += phrase.Count == 0 ? Chance(0.012) : 0;
                        // A grace note above the main one.
                        if (turn)
                        {
                            phrase.Add(new(at, 0.06, Pitch(tone + 2), firm));
                            at += 0.06;
                        }
                        phrase.Add(new(at, end - at, Pitch(tone), firm));
                        // Long phrases are split, since wind players have to breathe.
                        if (length >= 2 && end - phrase[0].At > 3.2 * _meter * _beat)
                        {
                            // The breath is taken from the end of this note, so that the next
                            // phrase still starts on time.
                            phrase[^1] = phrase[^1] with { Long = end - at - 0.16 };
                            Say(name, player, phrase);
                        }
                    }
                }
                beat += length;
            }
        }
        Say(name, player, phrase);
        // A missing beat would leave a hole, and a surplus one would run into the next part. The
        // tolerance allows for lengths like 0.333.
        if (Math.Abs(beat - to) > 0.01)
            throw new FormatException($"line {lines[0].Line}: {name} plays {beat - from:0.##} beats, but the part has {to - from:0.##}");
    }

    void Say(string name, Player player, List<Voices.Note> phrase)
    {
        if (phrase.Count == 0)
            return;
        Chorus(player, phrase, player.Loud, player.Amount);
        phrase.Clear();
    }

    // Several players of the same notes are never exactly together, nor in the same position.
    void Chorus(Player player, List<Voices.Note> notes, float loud, int amount)
    {
        for (var n = 0; n < amount; n++)
        {
            // Two players stand on either side of the instrument's position, tuned to about 0.9989
            // and 1.0011. A single one is handled apart, since the formula for the side would
            // divide by zero.
            var (side, tune) = (
                amount == 1 ? 0 : n / (amount - 1f) * 2 - 1,
                amount == 1 ? 1 : 1 + (n - (amount - 1) / 2.0) * 0.0022 + Chance(0.0006)
            );
            // The first player is on time, the others up to 0.02 seconds late. Dividing by the
            // root keeps the total power about equal for any number of players.
            _mix.Add(
                Math.Max(0, notes[0].At) + (n == 0 ? 0 : Math.Abs(Chance(0.02))),
                Voices.Sing(player.Throat!, notes, _dice, tune),
                loud / MathF.Sqrt(amount),
                Math.Clamp(player.Side + side * 0.6f, -0.9f, 0.9f),
                player.Far
            );
        }
    }

    /// <summary>Plays whole chords. A note that also belongs to the next chord is held.</summary>
    void Hold(Player player, Part part, int first, double loud, int amount)
    {
        // Sounding notes with their start and the end reached so far, in seconds. They are mixed
        // only in End, when their full length is known.
        var held = new Dictionary<int, (double From, double To)>();
        void End(int tone)
        {
            var (from, to) = held[tone];
            held.Remove(tone);
            Chorus(player, [new(from, to - from, Pitch(tone), loud * 0.75)], player.Loud, player.Amount);
        }
        for (var bar = 0; bar < part.Bars.Count; bar++)
        for (var c = 0; c < part.Bars[bar].Length; c++)
        {
            var (at, length) = ((first + bar) * _meter + c * _meter / part.Bars[bar].Length, _meter / part.Bars[bar].Length);
            var tones = Enumerable.Range(0, amount).Select(step => Step(part.Bars[bar][c], player, step)).ToArray();
            foreach (var tone in held.Keys.Except(tones).ToArray())
                End(tone);
            foreach (var tone in tones)
            {
                // Notes of more than 7 seconds are struck again, as with a new bow stroke.
                if (held.TryGetValue(tone, out var one) && one.To - one.From > 7)
                    End(tone);
                // The note is looked up again because End may just have removed it. Then it starts
                // anew here; otherwise only its end moves on.
                held[tone] = (held.TryGetValue(tone, out one) ? one.From : At(at), At(at + length));
            }
        }
        foreach (var tone in held.Keys.ToArray())
            End(tone);
    }

    /// <summary>Plays a pattern for each bar, in turn. Digits are notes of the chord, "*" strums it, and X, x and o are strong, medium and
    /// soft drum hits.</summary>
    void Pattern(string name, Player player, Part part, int first, double loud, List<string> patterns)
    {
        for (var bar = 0; bar < part.Bars.Count; bar++)
        {
            // Patterns start over with each part. Their length divides the bar: with 4 beats,
            // "1.3.5.3." has steps of half a beat, and if the bar has two chords, the second
            // begins at the "5".
            var (pattern, chords) = (patterns[bar % patterns.Count], part.Bars[bar]);
            for (var i = 0; i < pattern.Length; i++)
            {
                if (pattern[i] == '.')
                    continue;
                var beat = (first + bar) * _meter + i * _meter / pattern.Length;
                var chord = chords[i * chords.Length / pattern.Length];
                // Dots after a note lengthen it, up to the end of the bar at most.
                var next = i + 1;
                while (next < pattern.Length && pattern[next] == '.')
                    next++;
                var (at, length, firm) = (
                    At(beat) + Chance(0.006),
                    (next - i) * _meter / pattern.Length * _beat,
                    loud * (Weight(beat) + Chance(0.07)) * 0.8
                );
                if (pattern[i] == '*')
                    for (var n = 0; n < 4; n++)
                        Strike(name, player, at + n * 0.016, length, Step(chord, player, n), firm * 0.6);
                else if (char.IsDigit(pattern[i]))
                    Strike(name, player, at, length, Step(chord, player, pattern[i] - '1'), firm);
                else
                    Strike(
                        name,
                        player,
                        at,
                        length,
                        0,
                        loud
                            * (
                                pattern[i] switch
                                {
                                    'X' => 1,
                                    'x' => 0.62,
                                    'o' => 0.32,
                                    _ => throw new FormatException($"'{pattern[i]}' can't be in a pattern: use digits, *, X, x, o and ."),
                                } + Chance(0.05)
                            )
                    );
            }
        }
    }

    /// <summary>Plays a single note. Two variants of each note are computed and reused at random.</summary>
    void Strike(string name, Player player, double at, double length, int tone, double firm)
    {
        // Four levels and lengths rounded up to eighths of a second keep the number of computed
        // sounds small. A firmness of 0.78 uses the sound of level 3, computed for 0.75, but is
        // still mixed in at its exact loudness. Without a throat, the length doesn't affect the
        // sound, so it stays out of the key.
        var (level, time) = ((int)Math.Clamp(firm * 4, 1, 4), player.Throat is null ? 0 : (int)Math.Ceiling(length * 8));
        var key = (name, tone, level, time, _dice.Whole(0, 2));
        if (!_kept.TryGetValue(key, out var sound))
            _kept[key] = sound = Sound(name, player, Pitch(tone), time / 8.0, level / 4.0);
        _mix.Add(Math.Max(0, at), sound, player.Loud * (float)firm, player.Side + (tone % 5 - 2) * 0.06f, player.Far);
    }

    float[] Sound(string name, Player player, double pitch, double length, double firm)
    {
        if (player.String is { } kind)
            return Voices.Pluck(kind, pitch, firm, _dice);
        if (player.Throat is { } throat)
            return Voices.Sing(throat, [new(0, length * 0.7, pitch, 0.5 + firm * 0.5)], _dice);
        if (name == "bells")
            return Voices.Chime(pitch, 2.6 * Math.Sqrt(880 / pitch), firm * 0.6);
        if (name == "drum")
            return Voices.Drum(96, 0.4, firm, 0.45, _dice);
        if (name == "deep")
            return Voices.Drum(58, 0.8, firm, 0.5, _dice);
        var sound = Voices.Silence(0.3);
        if (name == "shaker")
            Voices.Hiss(sound, 0, 0.09, 5200, 6000, 0.8, 0.025, 4, 0.6, _dice);
        else
        {
            Voices.Hiss(sound, 0, 0.12, 6200, 7000, 0.7, 0.002, 5, 0.5, _dice);
            // Each ring is up to 1 percent off its frequency, so that variants of the jingle
            // differ.
            foreach (var ring in (ReadOnlySpan<double>)[5230, 6410, 7730, 9150])
                Voices.Ring(sound, ring * (1 + Chance(0.01)), 0.22, 0.22);
        }
        return sound;
    }
}
