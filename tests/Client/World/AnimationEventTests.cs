/*
 * Checks how timed animation events are picked and delivered: GetEvents selects those passed
 * between two animator states, table rows are parsed into events, and emitters raise them while an
 * animator plays. The first tests call GameAnimEventMgr directly with made-up states or rows. The
 * later ones build a body or parse a layout, advance it with Steps and read what a component
 * recorded in its Heard list.
 */
namespace Vandor.Client.Tests;

public class AnimationEventTests : ClientTest
{
    /// <summary>
    /// The first hash includes the layer's name because the event lists in the test below are keyed
    /// by that form.
    /// </summary>
    static StateInfo At(string state, float time, bool loops = true) =>
        new(Animator.HashOf("Base Layer." + state), Animator.HashOf(state), 0, time, 1, loops);

    /// <summary>
    /// Times count whole loops, so 2.9 to 3.1 runs over the end of a loop: b at 0.95 and z at 1
    /// come first, then 0 of the next round. Without looping, z is raised once when 1 is passed,
    /// and a time that falls from 1.6 to 0.1 counts as a restart, which raises 0 again.
    /// </summary>
    [Theory]
    [InlineData(true, 0.1f, 0.3f, "a")]
    [InlineData(true, 2.9f, 3.1f, "bz0")]
    [InlineData(true, 0.25f, 0.25f, "")]
    [InlineData(false, 0.5f, 0.99f, "b")]
    [InlineData(false, 0.99f, 1.2f, "z")]
    [InlineData(false, 1.2f, 1.6f, "")]
    [InlineData(false, 1.6f, 0.1f, "0")]
    public void EachAnimationEventIsRaisedOnce(bool loops, float from, float to, string told)
    {
        var events = new Dictionary<int, List<MecanimEvent>>
        {
            [Animator.HashOf("Base Layer.Run")] =
            [
                .. new[] { ("0", 0f), ("a", 0.25f), ("b", 0.95f), ("z", 1f) }.Select(e => new MecanimEvent(e.Item1, e.Item2)),
            ],
        };
        var passed = new List<(MecanimEvent Event, EventContext Context)>();
        GameAnimEventMgr.GetEvents(passed, events, null, At("Run", from, loops), At("Run", to, loops));
        var names = string.Concat(passed.Select(e => e.Event.functionName));
        Assert.Equal(told, names);
        // Events after the moment at which a state was left aren't raised.
        passed.Clear();
        GameAnimEventMgr.GetEvents(passed, events, null, At("Run", 0.1f), At("Idle", 0.1f));
        Assert.Empty(passed);
    }

    [Fact]
    public void AnInvalidEventRowIsSkipped()
    {
        // Both rows belong to state hash 5. The first has x where an Int32 is expected, so it is
        // dropped with one logged error and the second one remains.
        Resources.Provide(
            "resources",
            "DataTable/AllMecanimEventList",
            """
            <root><Datas>
            <data EntityName="boar" EntityType="NormalMob" StateName="Run" StateFullPathHash="5" NormalizedTime="0.2" FunctionName="OnAnimEvent_Fire" ParameterType="Int32" Parameter="x" />
            <data EntityName="boar" EntityType="NormalMob" StateName="Run" StateFullPathHash="5" NormalizedTime="0.7" FunctionName="OnAnimEvent_Sound" ParameterType="String" Parameter="Step" />
            </Datas></root>
            """
        );
        var moment = Assert.Single(GameAnimEventMgr.GetAnimEvnetDataByExcelData(eAnimEntityType.NormalMob, "boar")[5]);
        Assert.Equal(("Step", 0.7f), (moment.stringParam, moment.normalizedTime));
        // No row has this entity type, and the lookup answers null without logging a second error.
        Assert.Null(GameAnimEventMgr.GetAnimEvnetDataByExcelData(eAnimEntityType.BossMob, "boar"));
        Assert.Single(Lines.Errors);
    }

    /// <summary>Component that records the events that it receives.</summary>
    sealed class Listener : EntityBehaviour
    {
        public readonly List<string> Heard = [];

        /// <summary>
        /// The test below raises OnAnimEvent_SoundLoud, and its events arrive here all the same.
        /// The hash is turned back into a name so that an entry shows its state.
        /// </summary>
        public override void OnAnimEvent_Sound(int stateHash, string param) =>
            Heard.Add($"{EntityAnimHash.GetAnimHashName(stateHash)} {param}");
    }

    [Fact]
    public void AnimatorEventsCheckConditionsAndCriticalOnesAreNeverMissed()
    {
        var body = GUtilCore.NewPrefabGameObj("ent_player", "player_1", null, "hero");
        body.SetActive(true);
        var animator = body.GetInChildren<Animator>();
        // The emitter sits on a child object, yet its events must reach the listener on the body
        // above it.
        var (listener, emitter) = (body.Add<Listener>(), new SceneObject("moments", body.Transform).Add<MecanimEventEmitterWithData>());
        static MecanimEvent Sound(float time, string name, EventConditionEntry condition = null, bool critical = false) =>
            new("OnAnimEvent_SoundLoud", time, MecanimEventParamTypes.String, name)
            {
                critical = critical,
                condition = new() { conditions = { condition ?? new("", EventConditionParamTypes.Boolean) } },
            };
        (emitter.animator, emitter.data) = (animator, body.Add<MecanimEventData>());
        emitter.data.data =
        [
            new(
                animator.Set,
                0,
                EntityAnimHash.Attack00,
                [
                    Sound(0, "swing"),
                    Sound(0.01f, "armed", new("armed", EventConditionParamTypes.Boolean, boolValue: true)),
                    Sound(0.02f, "tired", new("strength", EventConditionParamTypes.Int, EventConditionModes.LessThan, intValue: 3)),
                    Sound(0.9f, "late"),
                    Sound(0.95f, "end", critical: true),
                    new("Destroy", 0),
                ]
            ),
        ];
        // With strength 5 the event tired, which needs less than 3, is held back, while armed
        // passes.
        animator.SetInt("strength", 5);
        animator.SetBool("armed", true);
        animator.Play(EntityAnimHash.Attack00);
        Steps(12);
        Assert.Equal(["Attack00 swing", "Attack00 armed"], listener.Heard);
        // Leaving Attack00 early skips late at 0.9, but end is critical and is raised although
        // 0.95 wasn't reached.
        animator.Play(EntityAnimHash.Idle);
        Steps(4);
        Assert.Equal("Attack00 end", listener.Heard[^1]);
        Assert.Equal(3, listener.Heard.Count);
        Assert.Equal(6, emitter.GetEventList(0, EntityAnimHash.Attack00).Count);
    }

    /// <summary>
    /// The event's parameter decides between the overloads: "Ring 0.05 Strike" calls the one
    /// without a parameter, "Ring 0.1 Strike softly" the one that takes a string.
    /// </summary>
    sealed class Clapper : Component
    {
        public readonly List<string> Heard = [];

        [Callable]
        public void Strike() => Heard.Add("");

        [Callable]
        public void Strike(string how) => Heard.Add(how);
    }

    [Fact]
    public void EventsOfOtherObjectsCallMethodsByName()
    {
        const string Bell = """
            Node bell
              +Animator Set=ent_common|bell
              +MecanimEventData animatorController=ent_common|bell Moments="Ring 0.05 Strike; Ring 0.1 Strike softly; Ring 0.1 Destroy"
              +MecanimEventSetupHelper dataSource=.
              +MecanimEventEmitter animator=.
            """;
        // Two objects of the same kind register the same events, but each must receive them only once.
        var bells = new[] { "first", "second" }.Select(name => Engine.Objects.Copy(Layouts.Parse(Bell, name))).ToArray();
        var clappers = bells.Select(bell => bell.Add<Clapper>()).ToArray();
        Steps(10);
        bells[1].Get<Animator>().Play("Ring");
        Steps(60);
        Assert.Empty(clappers[0].Heard);
        Assert.Equal(["", "softly"], clappers[1].Heard);
        // Ring also has an event named Destroy, which must neither destroy the object nor log an
        // error.
        Assert.True(bells[1] != null);
        Assert.Empty(Lines.Errors);
    }
}
