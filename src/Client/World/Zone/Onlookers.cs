namespace Vandor.Client;

/// <summary>Component that creates a crowd of onlookers, who cheer while somebody fights or races in front of them.</summary>
public sealed class Onlookers : GameBehaviour
{
    const int Numbers = 5,
        EachWithPennant = 6;
    const float Fade = 0.35f,
        Shortest = 3,
        Longest = 8,
        Slowest = 1.5f,
        FewBelow = 0.5f;
    static readonly string[] Rests = ["Idle", "Idle_Folded"],
        Cheers = ["Cheer", "Cheer_Clap", "Cheer_Wave"];

    /// <summary>Animator of a single onlooker, and when he next changes his animation.</summary>
    sealed class Onlooker(GPUSkinningAnimator animator)
    {
        public readonly GPUSkinningAnimator Animator = animator;
        public readonly GPUSkinningCycleList<string> Moves = new(Cheers.Length);
        public double Next;
    }

    /// <summary>Meshes of the onlookers, used in turn until all positions are filled.</summary>
    public GPUSkinningMesh[] Figures = [];
    public Material Skin;

    /// <summary>Pennants that some of the onlookers hold.</summary>
    public SceneObject[] Pennants = [];

    /// <summary>Positions of the onlookers, with five numbers each: x, y, z, rotation and scale.</summary>
    public float[] Places = [];

    readonly List<Onlooker> mCrowd = [];
    CheeredPlace mPlace;

    public bool IsCheering { get; private set; }

    protected override void OnStarted()
    {
        mPlace = SceneObject.FindAny<CheeredPlace>();
        var bones = Get<GPUSkinningModelAnimation>();
        var step = Quality.Now.LodBias < FewBelow ? 2 : 1;
        for (var i = 0; i < Places.Length / Numbers; i += step)
        {
            if (Figures[i / step % Figures.Length] is not { } figure)
                continue;
            var place = Places.AsSpan(i * Numbers, Numbers);
            var who = new SceneObject(figure.Name, Transform) { Layer = Owner.Layer };
            (who.Transform.LocalPosition, who.Transform.LocalEuler, who.Transform.LocalScale) = (
                new(place),
                new(0, place[3], 0),
                new(place[4])
            );
            // Onlookers cast no real shadow.
            var shadow = who.Add<GroundShadow>();
            (shadow.Radius, shadow.Strength) = (0.8f, 0.9f);
            var model = who.Add<GPUSkinningModelMesh>();
            model.Init(bones.AnimationData, figure, Skin, bones.MatrixTexData);
            if (model.Animator is not { } animator)
                continue;
            animator.onAnimEvent += OnAnimEvent;
            if (i % EachWithPennant == 0 && Pennants.Length > 0)
                Give(model, Pennants[i / EachWithPennant % Pennants.Length]);
            mCrowd.Add(new(animator));
        }
        Turn(false);
    }

    static void Give(GPUSkinningModelMesh model, SceneObject pennant)
    {
        if (pennant == null)
            return;
        model.IsAttachParts = true;
        if (model.Animator.Joints is not [var hand, ..])
            return;
        var held = GUtilCore.NewPrefabGameObj(pennant, hand.Owner);
        held.Get<MeshRenderer>().CastsShadow = false;
        GUtilCore.SetLayer(held, model.Owner.Layer);
    }

    void OnAnimEvent(GPUSkinningAnimator animator, int eventId)
    {
        if (mPlace != null)
            mPlace.Hear();
    }

    protected override void OnUpdate()
    {
        var runs = PetRaceMgr.IsCreated() && PetRaceMgr.instance._CurState is ePetRaceState.Running or ePetRaceState.Result;
        var goesOn = runs || mPlace != null && mPlace.IsFoughtIn;
        if (goesOn != IsCheering)
            Turn(goesOn);
        foreach (var one in mCrowd)
        {
            if (Clock.Time < one.Next)
                continue;
            one.Next = Clock.Time + Dice.Range(Shortest, Longest);
            one.Animator.CrossFade(one.Moves.Peek(), Fade);
            one.Moves.Next();
        }
    }

    /// <summary>Starts or ends the cheering. The onlookers change their animations at different times.</summary>
    void Turn(bool cheers)
    {
        IsCheering = cheers;
        foreach (var one in mCrowd)
        {
            one.Moves.Set(cheers ? Cheers : Rests);
            for (var skipped = Dice.Range(0, Cheers.Length); skipped > 0; skipped--)
                one.Moves.Next();
            one.Next = Clock.Time + Dice.Range(0, Slowest);
        }
    }
}
