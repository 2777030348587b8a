/*
 * Sets waiting flags in two classes and checks that Statics.ForgetSession clears both, so a new
 * session can send its requests.
 */
namespace Vandor.Client.Tests;

public class StaticsTests : ClientTest
{
    [Fact]
    public void Requests_do_not_wait_for_answers_of_an_ended_session()
    {
        SkillPad.IsSwitchSkillGroup = ConstGuild.IsRequestListAsked = true;
        Statics.ForgetSession();
        Assert.Equal((false, false), (SkillPad.IsSwitchSkillGroup, ConstGuild.IsRequestListAsked));
    }
}
