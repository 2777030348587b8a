/*
 * Shows a system message with a time limit and then one without, and checks that the first limit
 * does not hide the second line, while a later limited message does end it.
 */
namespace Vandor.Client.Tests;

public class MessageTests : ClientTest
{
    [Fact]
    public void A_line_without_a_time_limit_stays_after_one_with_a_limit()
    {
        new SceneObject("UI Root").Add<UIRoot>();
        GameMsgCore.instance.Show_SystemMsgText("linked", 1);
        GameMsgCore.instance.Show_SystemMsgText("entering");
        var line = SceneObject.FindAll<Label>().Single(static label => label.Text == "entering").Owner;
        Steps(3, 1);
        Assert.True(line.ActiveInHierarchy);
        GameMsgCore.instance.Show_SystemMsgText("done", 1);
        Steps(3, 1);
        Assert.False(line.ActiveInHierarchy);
    }
}
