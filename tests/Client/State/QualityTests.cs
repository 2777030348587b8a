namespace Vandor.Client.Tests;

public class QualityTests : ClientTest
{
    /// <summary>Parameters: the quality levels chosen one after another ("title" applies the settings again, "off" switches HDR off,
    /// "restart" starts the game again), then whether HDR and colour grading are on at the end.</summary>
    [Theory]
    [InlineData("0", false, false)]
    [InlineData("0 2", true, true)]
    [InlineData("3 0 1 2", true, true)]
    [InlineData("2 off 3", false, false)]
    [InlineData("2 off title", false, false)]
    [InlineData("2 off 0 3", false, false)]
    [InlineData("0 title", false, false)]
    [InlineData("2 off 0 restart 3", false, false)]
    [InlineData("2 0 restart 3", true, true)]
    public void Choosing_the_lowest_quality_keeps_later_choices(string chosen, bool wide, bool graded)
    {
        SettingUIOptions.LoadOptionInfo();
        SettingUIOptions._isGraphicHDR = true;
        foreach (var step in chosen.Split(' '))
            if (step == "title")
                SettingUIOptions.SetRichness();
            else if (step == "off")
                SettingUIOptions._isGraphicHDR = false;
            else if (step == "restart")
                Restart();
            else
                SettingUIOptions.SetGraphicPreset(int.Parse(step));
        Assert.Equal((wide, graded), (SettingUIOptions._isGraphicHDR, SettingUIOptions._isColorGrading));
    }

    void Restart()
    {
        SettingUIOptions.SaveOptionInfo();
        var folder = Device.DataFolder;
        Runtime.Start(Platform, stepped: true);
        Device.DataFolder = folder;
        SettingUIOptions.LoadOptionInfo();
    }
}
