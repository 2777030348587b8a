/*
 * Opens whole scenes in the client without a server and lets them run for a number of steps. Open
 * prepares the startup, loads the scene and waits until it is active, so it must come before On,
 * which finds bodies by the names of their active scene objects.
 */
namespace Vandor.Client.Tests;

public class StageTest : ClientTest
{
    const int SlamAbility = 50019;

    static LocalBody On(string name) => SceneObject.FindActive(name).Get<LocalBody>();

    void Open(string scene)
    {
        Startup.Prepare();
        Scenes.Load(scene);
        Steps(10);
        Assert.NotNull(SceneObject.FindActive(scene));
    }

    [Theory]
    [InlineData("LocalTestPlayScene")]
    [InlineData("TestModelScene")]
    public void A_stage_opens_without_a_server_or_an_error(string scene)
    {
        Open(scene);
        // The further steps let errors show up that occur only while the stage runs.
        Steps(120);
        Assert.Empty(Lines.Errors);
    }

    [Fact]
    public void Heroes_walk_and_a_boss_marks_attacks_two_seconds_ahead()
    {
        Open("LocalTestPlayScene");
        var (hero, boss) = (On("slayer").Body, On("nameless"));
        // An attack that lands within two seconds is marked at once, a later one two seconds before it lands.
        boss.Strike(boss.Skill);
        Assert.Equal(1, Marks());
        // This hit needs its mark 2.5 - 2 = 0.5 seconds from now, which must fall after step 24
        // and no later than step 36.
        boss.Body.MyAIEntityController._netSkillInfo.mAbilityList.Add(new() { AbilityID = SlamAbility, FireTime = 2.5f });
        Steps(24);
        Assert.Equal(1, Marks());
        Steps(12);
        Assert.Equal(2, Marks());

        var from = hero.Pos;
        hero.RecvNtf_MoveToGoalPos(MOVE_MODE.MOVE_RUN, from, from + new Vector3(0, 0, 4), 0);
        Steps(120);
        Assert.Equal(4, hero.Pos.Z - from.Z, 0.3f);

        // Marks are recognised by the name of the direct children of the boss's rotation object,
        // so renaming that effect makes the count 0.
        int Marks() => boss.Body.MyRotationObject.Children.Count(static child => child.Owner.Name.Contains("Common_Circle"));
    }
}
