namespace Vandor.Client;

/// <summary>While one is enabled, the player's movement and skills take no input, if the designer value "StopOperation_InPreparation" wants
/// that: it stands where a fight is about to begin.</summary>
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
