namespace Vandor.Client.Tests;

public class AnimationEventTests : ClientTest
{
    static StateInfo At(string state, float time, bool loops = true) => new(Animator.HashOf("Base Layer." + state), Animator.HashOf(state), 0, time, 1, loops);

    [Theory]
    [InlineData(true, 0.1f, 0.3f, "a")]
    [InlineData(true, 2.9f, 3.1f, "bz0")]
    [InlineData(true, 0.25f, 0.25f, "")]
    [InlineData(false, 0.5f, 0.99f, "b")]
    [InlineData(false, 0.99f, 1.2f, "z")]
    [InlineData(false, 1.2f, 1.6f, "")]
    [InlineData(false, 1.6f, 0.1f, "0")]
    public void EachMomentIsToldOnce(bool loops, float from, float to, string told)
    {
        var events = new Dictionary<int, List<MecanimEvent>>
        {
            [Animator.HashOf("Base Layer.Run")] = [.. new[] { ("0", 0f), ("a", 0.25f), ("b", 0.95f), ("z", 1f) }.Select(e => new MecanimEvent(e.Item1, e.Item2, default, null, 0, 0, false))],
        };
        var passed = new List<MecanimEvent>();
        GameAnimEventMgr.GetEvents_Excel(passed, events, At("Run", from, loops), At("Run", to, loops));
        var names = string.Concat(passed.Select(e => e.functionName));
        Assert.Equal(told, names);
        // A state left before its end keeps the rest to itself.
        passed.Clear();
        GameAnimEventMgr.GetEvents_Excel(passed, events, At("Run", 0.1f), At("Idle", 0.1f));
        Assert.Empty(passed);
    }

    [Fact]
    public void ARowThatCantBeReadCostsOnlyItself()
    {
        Resources.Provide("resources", "DataTable/AllMecanimEventList", """
            <root><Datas>
            <data EntityName="boar" EntityType="NormalMob" StateName="Run" StateFullPathHash="5" NormalizedTime="0.2" FunctionName="OnAnimEvent_Fire" ParameterType="Int32" Parameter="x" />
            <data EntityName="boar" EntityType="NormalMob" StateName="Run" StateFullPathHash="5" NormalizedTime="0.7" FunctionName="OnAnimEvent_Sound" ParameterType="String" Parameter="Step" />
            </Datas></root>
            """);
        var moment = Assert.Single(GameAnimEventMgr.GetAnimEvnetDataByExcelData(eAnimEntityType.NormalMob, "boar")[5]);
        Assert.Equal(("Step", 0.7f), (moment.stringParam, moment.normalizedTime));
        Assert.Null(GameAnimEventMgr.GetAnimEvnetDataByExcelData(eAnimEntityType.BossMob, "boar"));
        Assert.Single(Lines.Errors);
    }
}
