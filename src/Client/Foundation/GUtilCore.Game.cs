namespace Vandor.Client;

// Questions about the game that belong to no window, and a few things that any of them may start.
public static partial class GUtilCore
{
    static TData_Sound mOldSpeech;

    static void ResetStatics()
    {
        mOldSpeech = null;
        _misspelt.Clear();
    }

    public static void GameExit() => ReConnectUIMgr.Quit();

    public static bool IsAppPlaying() => true;

    public static bool IsClick_BackBtn() => Input.Down(Key.Escape);

    /// <summary>The quest took the player into a phase of the zone that is his alone.</summary>
    public static bool IsPhaseChange() => GetMyCharInfo()._enterReason == ENTER_REASON.PHASE_CHANGE;

    public static bool IsEliteCrystal() => IsEliteCrystal(GetCurrentZoneID());

    public static bool IsEliteCrystal(int zoneId) =>
        GExcelTableMgr.ZoneEliteDungeonTable.TryGetData(zoneId)?.InstanceType == (int)eInstanceType.EliteCrystalMine;

    /// <summary>One speaks at a time: a new line ends the last one.</summary>
    public static void PlaySpeech(string soundKey)
    {
        StopSpeech();
        mOldSpeech = GExcelTableMgr.SoundTable.TryGetData(soundKey);
        SoundMgr.instance.PlaySoundEffect(mOldSpeech);
    }

    public static void StopSpeech()
    {
        if (mOldSpeech != null)
            SoundMgr.instance.StopSoundEffect(mOldSpeech);
        mOldSpeech = null;
    }

    /// <summary>Effects with the same period pulse together, whenever they were started.</summary>
    public static void PlayParticleWithSyncSeconds(ParticleSystem par, bool b, float loopSec)
    {
        if (par == null)
            return;
        if (!b)
        {
            par.Stop();
            return;
        }
        var phase = (float)(Clock.Real % loopSec);
        foreach (var system in par.GetAllInChildren<ParticleSystem>())
            system.Restart(phase);
    }

    public static void ShowDisplayDialog(string title, string text) => GLog.Log(title + ":" + text);
}
