/*
 * Checks that sounds survive packing and reading with little loss, and that mistakes in the text
 * files describing music are reported. The first test packs generated samples with Qoa and reads
 * them back through QoaReader, whole, in a loop and from a new position. The second builds a text
 * file in a temporary folder, which is deleted after each test.
 */
using Vandor.Engine;

namespace Vandor.ContentBuilder.Tests;

public class SoundsTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("content").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void PackedSoundsAreCloseToTheOriginal()
    {
        // Two channels, a loud chord and a fading hiss. The last frame isn't full.
        var random = new Random(3);
        short[][] played =
        [
            [.. Enumerable.Range(0, 12345).Select(i => (short)(12000 * Math.Sin(i * 0.05) + 9000 * Math.Sin(i * 0.13)))],
            [.. Enumerable.Range(0, 12345).Select(i => (short)((random.NextDouble() - 0.5) * 20000 * Math.Exp(-i / 3000.0)))],
        ];
        var reader = new QoaReader(Qoa.Pack(32000, played));
        // The samples of both channels alternate, so sample i of channel c is at i * 2 + c.
        // Lengths and places of the reader count samples per channel.
        var heard = new short[12345 * 2];
        Assert.Equal((12345, 2, 32000, 12345), (reader.Length, reader.Channels, reader.Rate, reader.Read(heard, circle: false)));
        for (var c = 0; c < 2; c++)
        {
            double sound = 0,
                wrong = 0;
            // Adds up the energy of the sound and of the error. A ratio of 1000 is 30 dB, one of
            // 20 about 13 dB.
            for (var i = 0; i < played[c].Length; i++)
                (sound, wrong) = (sound + Math.Pow(played[c][i], 2), wrong + Math.Pow(played[c][i] - heard[i * 2 + c], 2));
            // Noise can't be predicted, so its error may be larger.
            Assert.True(wrong < sound / (c == 0 ? 1000 : 20), $"channel {c}: {10 * Math.Log10(sound / wrong):0.0} dB");
        }
        // The sound can also be read in a loop, in pieces of any size, and from a new position.
        var (again, piece) = (new List<short>(), new short[2 * 1000]);
        reader.Place = 0;
        // Collects at least two rounds. A round of 12345 isn't a multiple of 1000, so the pieces
        // don't line up with its end, and only what Read says it delivered is kept.
        while (again.Count < heard.Length * 2)
            again.AddRange(piece[..(reader.Read(piece, circle: true) * 2)]);
        Assert.Equal([.. heard, .. heard], again[..(heard.Length * 2)]);
        reader.Place = 6000;
        // A place is moved back to the start of its packed frame. Frames hold 5120 samples, so
        // 6000 becomes 5120.
        Assert.Equal(5120, reader.Place);
        reader.Read(piece, circle: false);
        Assert.Equal(heard[(5120 * 2)..(6120 * 2)], piece);
    }

    [Fact]
    public void MusicThatDoesntFitItsBarsIsReported()
    {
        Directory.CreateDirectory(Path.Combine(_folder, "sounds"));
        File.WriteAllText(
            Path.Combine(_folder, "sounds/a.txt"),
            """
            [snd short] beat=300
            chords C
            flute C5:3
            [snd odd] beat=300
            chords Cx
            [snd fine] beat=300
            chords C,G
            harp 12.*
            flute C5:2 -:2
            [snd noise]
            bang from=3
            """
        );
        var build = new Build(_folder, Path.Combine(_folder, "out"));
        Sounds.Make(build);
        // The number in brackets is the line where the sound begins, and the message names the
        // line at fault. One chord lasts 4 beats, so a flute with 3 doesn't fit.
        Assert.Equal(
            [
                "sounds/a.txt(1): short: line 3: flute plays 3 beats, but the part has 4",
                "sounds/a.txt(10): noise: line 11: there is no layer 'bang'",
                "sounds/a.txt(4): odd: there is no chord 'Cx'",
            ],
            build.Problems.Order(StringComparer.Ordinal)
        );
        // Only "fine" is built, as a sound with a mistake gives no asset.
        Assert.Equal(1, build.AssetCount);
    }
}
