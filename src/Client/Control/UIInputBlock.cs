namespace Vandor.Client;

/// <summary>Component that blocks the hero's movement and skills while it is enabled, if the designer value "StopOperation_InPreparation"
/// is set. Used where a fight is about to begin.</summary>
public sealed class UIInputBlock : Component
{
    static bool bBlockerExist;

    static void ResetStatics() => bBlockerExist = false;

    protected override void OnEnabled()
    {
        if (bBlockerExist)
            GLog.LogError($" UIInputBlock OnEnable call duplicated by Object : {Owner.Name}");
        bBlockerExist = true;
    }

    protected override void OnDisabled()
    {
        if (!bBlockerExist)
            GLog.LogError($" UIInputBlock OnDisable call duplicated by Object : {Owner.Name}");
        bBlockerExist = false;
    }

    public static bool IsInputBlocked() => ConstDataMgr.mEnableUIInputBlocking && bBlockerExist;

    public static void ResetBlockCount() => bBlockerExist = false;
}
