namespace Vandor.Client.Tests;

public class StaticsTests : ClientTest
{
    [Fact]
    public void Nobody_waits_for_an_answer_that_was_lost_with_the_session()
    {
        SkillPad.IsSwitchSkillGroup = ConstGuild.IsRequestListAsked = true;
        Statics.ForgetSession();
        Assert.Equal((false, false), (SkillPad.IsSwitchSkillGroup, ConstGuild.IsRequestListAsked));
    }
}
