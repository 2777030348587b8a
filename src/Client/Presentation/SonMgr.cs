using System.Runtime.InteropServices;

namespace Vandor.Client;

/// <summary>Manager of the suggested graphics quality for the player's computer, and of the request for a review in the store.</summary>
public sealed class SonMgr : MonoSingleton<SonMgr>
{
    const string KeyReview = "Review";
    const int FewProcessors = 8;

    // Without a graphics card the processors have to draw, for which a few aren't enough.
    public static eDeviceType CheckDevicePerformance() =>
        Device.HasGraphicsCard || System.Environment.ProcessorCount >= FewProcessors
            ? CheckDevicePerformance(
                RuntimeInformation.ProcessArchitecture is Architecture.X64 or Architecture.X86 ? "x86" : "",
                System.Environment.ProcessorCount,
                Device.Memory,
                50,
                "OpenGL 3.3"
            )
            : eDeviceType.Low;

    /// <param name="memory">Memory in megabytes.</param>
    /// <param name="version">Name and version of the graphics API.</param>
    public static eDeviceType CheckDevicePerformance(string processor, int processors, int memory, int shaderLevel, string version)
    {
        bool Is(params ReadOnlySpan<string> names)
        {
            foreach (var name in names)
                if (version.Contains(name))
                    return true;
            return false;
        }

        if (processor.Contains("Intel") || processor.Contains("AMD") || processor.Contains("x86"))
            return eDeviceType.Middle;
        var isOld = Is("OpenGL ES 2.0", "OpenGL ES 3.0", "OpenGL ES 3.1");
        if (processors >= 8 && memory >= 4000 && shaderLevel >= 50 && !isOld)
            return eDeviceType.Great;
        if (processors >= 4 && memory >= 3000 && shaderLevel >= 45 && !isOld)
            return eDeviceType.High;
        return processors < 4 || memory < 1901 || shaderLevel < 36 || Is("OpenGL ES 2.0", "OpenGL ES 3.0")
            ? eDeviceType.Low
            : eDeviceType.Middle;
    }

    /// <summary>Sets the graphics quality for the time before a hero enters the world. <see
    /// cref="SettingUIOptions.LoadOptionInfo_EnterGameZone"/> then applies the player's settings.</summary>
    public static void SetLobbyQualitySettings() => Quality.Now = SettingUIOptions.GetLobbyQuality();

    /// <summary>Writes the computer's details to the log, for support.</summary>
    public static void PrintDeviceInfo()
    {
        var line = new string('-', 90);
        foreach (
            var text in (string[])
                [
                    line,
                    $" Processor Count: {System.Environment.ProcessorCount}",
                    $" Processor Type: {Device.Processor}",
                    " ",
                    $" System Memory Size: {Device.Memory}",
                    $" Graphics Memory Size: {Device.GraphicsMemory}",
                    " ",
                    $" Graphics Device Name: {Device.GraphicsName}",
                    $" Graphics Device Vendor: {Device.GraphicsVendor}",
                    $" Graphics Device Version: {Device.GraphicsVersion}",
                    line,
                ]
        )
            GLog.MustLog(text);
    }

    /// <summary>Asks the player once for a review in the store. Does nothing if there is no store.</summary>
    public void RequestMarketReview(int requestLevel)
    {
        if (Deployment.StoreAddress.Length == 0 || GetCurrentLevel() < requestLevel || Preferences.Has(KeyReview))
            return;
        GameMsgCore.instance.Show_GameMsgBox(
            GetLanguageText("UI_System_Notice"),
            GetLanguageText("Popup_Review_GotoStore"),
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                Preferences.Set(KeyReview, "true");
                Preferences.Save();
                if (isYes)
                    Device.OpenAddress(Deployment.StoreAddress);
            }
        );
    }
}

public enum eDeviceType
{
    Low,
    Middle,
    High,
    Great,
}
