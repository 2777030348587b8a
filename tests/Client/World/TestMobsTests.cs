/*
 * Checks the moment at which a boss marks an attack, and the path of a test object that moves to
 * and fro.
 */
namespace Vandor.Client.Tests;

public class TestMobsTests : ClientTest
{
    /// <summary>
    /// An attack at 5 is marked at 3, so it is due just in the step that passes 3, from 2.95 to
    /// 3.05. One at 1.5 is due in the first step.
    /// </summary>
    [Theory]
    [InlineData(0, 0.1f, 1.5f, true)]
    [InlineData(2.8f, 2.95f, 5, false)]
    [InlineData(2.95f, 3.05f, 5, true)]
    [InlineData(3.05f, 3.2f, 5, false)]
    public void A_boss_marks_attacks_two_seconds_ahead(float before, float now, float fires, bool due) =>
        Assert.Equal(due, BossMobController.IsDue(before, now, fires));

    [Fact]
    public void A_moving_test_object_returns()
    {
        var thing = new SceneObject("thing").Add<TestTween>();
        (thing.loopDist, thing.moveSpeed) = (new(0, 0, 4), 2);
        // At speed 2, 60 steps cover 2 units. All 240 steps cover 8: 4 out and 4 back.
        Steps(60);
        Assert.Equal(2, thing.Transform.Position.Z, 0.1f);
        Steps(180);
        Assert.Equal(0, thing.Transform.Position.Z, 0.2f);
    }
}
