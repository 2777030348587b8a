namespace Vandor.Client.Tests;

public class QualityTests : ClientTest
{
    /// <summary>Parameters: the quality levels chosen one after another ("title" applies the settings again, "off" switches HDR off), then
    /// whether HDR and colour grading are on at the end.</summary>
    [Theory]
    [InlineData("0", false, false)]
    [InlineData("0 2", true, true)]
    [InlineData("3 0 1 2", true, true)]
    [InlineData("2 off 3", false, false)]
    [InlineData("2 off title", false, false)]
    [InlineData("2 off 0 3", false, false)]
    [InlineData("0 title", false, false)]
    public void Choosing_the_lowest_quality_keeps_later_choices(string chosen, bool wide, bool graded)
    {
        foreach (var step in chosen.Split(' '))
            if (step == "title")
                SettingUIOptions.SetRichness();
            else if (step == "off")
                SettingUIOptions._isGraphicHDR = false;
            else
                SettingUIOptions.SetGraphicPreset(int.Parse(step));
        Assert.Equal((wide, graded), (SettingUIOptions._isGraphicHDR, SettingUIOptions._isColorGrading));
    }
}
