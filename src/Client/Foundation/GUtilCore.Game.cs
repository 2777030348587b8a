namespace Vandor.Client;

// General questions about the game, and actions that several features use.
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

    /// <summary>Whether a quest has moved my hero into his own phase of the zone.</summary>
    public static bool IsPhaseChange() => GetMyCharInfo()._enterReason == ENTER_REASON.PHASE_CHANGE;

    public static bool IsEliteCrystal() => IsEliteCrystal(GetCurrentZoneID());

    public static bool IsEliteCrystal(int zoneId) =>
        GExcelTableMgr.ZoneEliteDungeonTable.TryGetData(zoneId)?.InstanceType == (int)eInstanceType.EliteCrystalMine;

    /// <summary>Plays a spoken line. A line that is still playing is stopped.</summary>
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

    /// <summary>Starts a particle effect in phase with all others that have the same period.</summary>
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
