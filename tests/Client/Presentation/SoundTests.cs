/*
 * Checks how SoundMgr fades music and hands out channels for sound effects, by stepping the engine
 * and looking at the audio sources on the manager's own object. Clip has to provide a sound under
 * the bundle name "snd" before a test can play it.
 */
namespace Vandor.Client.Tests;

public class SoundTests : ClientTest
{
    static SoundMgr Sound => SoundMgr.instance;
    static AudioSource Music => Sound.Owner.GetAll<AudioSource>()[^1];

    // These clips come from no bundle file, and the engine holds such assets only weakly, so the test must keep them alive.
    readonly List<AudioClip> _held = [];

    void Clip(string name, float length)
    {
        _held.Add(new AudioClip([], length) { Name = name });
        Resources.Provide("snd", name, _held[^1]);
    }

    [Fact]
    public void MusicFadesIntoTheNextAndComesBack()
    {
        foreach (var name in (string[])["calm", "fight", "night"])
            Clip(name, 60);
        // A source that is not playing counts as volume 0, so stopped and muted music are checked
        // alike.
        void Heard(string name, float volume)
        {
            Assert.Equal(name, Music.Clip == null ? "" : Music.Clip.Name);
            Assert.Equal(volume, Music.Playing ? Music.Volume : 0, 0.05f);
        }
        Sound.PlayBGM("snd", "calm", true, 1);
        Steps(30);
        // Half of a one-second fade is done after 30 steps, so one step is about 1/60 s.
        Heard("calm", 0.5f);
        Steps(35);
        Heard("calm", 1);
        Sound.PlayBGM("snd", "fight", true, 1);
        Steps(30);
        Heard("calm", 0.5f);
        Steps(35);
        Heard("fight", 1);
        // Music requested while the old one fades out replaces the request for silence.
        Sound.StopBGM(2);
        Steps(30);
        Sound.PlayBGM("snd", "night", true, 0.5f);
        Steps(200);
        Heard("night", 1);
        Sound.EnableBGM = false;
        Heard("night", 0);
        Sound.EnableBGM = true;
        Steps(10);
        Heard("night", 1);
        Sound.StopBGM(0);
        Heard("", 0);
    }

    [Fact]
    public void ASoundPlayedManyTimesAtOnceUsesFewChannels()
    {
        for (var i = 0; i <= 20; i++)
            Clip("hit" + i, 0.5f);
        int Busy() => Sound.Owner.GetAll<AudioSource>().Count(source => source.Clip != null);
        for (var i = 0; i < 20; i++)
            Sound.PlaySoundEffect("snd", "hit" + i, 0);
        // A sound started again in the same frame takes no further channel, so the count stays at
        // 20 and the next different sound is the one refused.
        Sound.PlaySoundEffect("snd", "hit0", 0);
        Assert.Equal(20, Busy());
        Assert.DoesNotContain(Lines.All, line => line.Contains("Full"));
        Sound.PlaySoundEffect("snd", "hit20", 0);
        Assert.Contains(Lines.All, line => line.Contains("SFX Play Channel is Full"));
        // 45 steps are about 0.75 s, longer than the 0.5 s clips, so the channels are free again.
        Steps(45);
        Assert.Equal(0, Busy());
        Sound.PlaySoundEffect("snd", "nobody", 0);
        Assert.Equal(0, Busy());
    }

    [Fact]
    public void ClearedSoundsDoNotStopLaterOnes()
    {
        Clip("old", 0.2f);
        Clip("new", 2);
        Sound.PlaySoundEffect("snd", "old", 0);
        Sound.ClearEffectAll();
        Sound.PlaySoundEffect("snd", "new", 0);
        // About 0.67 s pass: more than the old clip's 0.2 s, less than the new one's 2 s. An end
        // still pending for the old sound would have silenced the new one by now.
        Steps(40);
        Assert.Contains(Sound.Owner.GetAll<AudioSource>(), source => source.Clip != null && source.Clip.Name == "new");
    }
}
