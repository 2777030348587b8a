/*
 * Checks GPU-skinned models against a hand-made skeleton of two bones and four one-second clips,
 * small enough to work out each expected frame and position on paper. The tests that build models
 * call LookAhead first, because a model outside the camera's view is switched off. They then
 * advance the engine with Steps and read the animator, the renderer or the joints. The last test
 * reads a skeleton from a bundle instead, whole and damaged, and then runs a crowd.
 */
namespace Vandor.Client.Tests;

public class GpuSkinningTest : ClientTest
{
    /// <summary>
    /// The pose tells its frame: at x = 0.5 the root stands at (0.5, 0, 0) and the hand is raised
    /// by 0.5 and turned by half a radian.
    /// </summary>
    static GPUSkinningFrame Frame(float x = 0) =>
        new()
        {
            matrices = [Matrix4x4.CreateTranslation(x, 0, 0), Matrix4x4.CreateRotationY(x) * Matrix4x4.CreateTranslation(0, x, 0)],
            rootMotionDeltaPositionL = 0.1f,
        };

    static GPUSkinningClip Clip(string name, GPUSkinningWrapMode mode, bool differs = false, bool moves = false) =>
        new()
        {
            name = name,
            length = 1,
            fps = 30,
            wrapMode = mode,
            individualDifferenceEnabled = differs,
            rootMotionEnabled = moves,
            frames = [.. Enumerable.Range(0, 30).Select(frame => Frame(frame / 30f))],
            events = [new(10, 7), new(10, 8), new(29, 9)],
        };

    static readonly GPUSkinningAnimation Animation = new()
    {
        guid = "test",
        bones =
        [
            new()
            {
                name = "root",
                guid = "root",
                bindpose = Matrix4x4.Identity,
            },
            new()
            {
                name = "hand",
                guid = "hand",
                isExposed = true,
                bindpose = Matrix4x4.CreateTranslation(0, -1, 0),
            },
        ],
        clips =
        [
            Clip("Loop", GPUSkinningWrapMode.Loop),
            Clip("Once", GPUSkinningWrapMode.Once),
            Clip("Differs", GPUSkinningWrapMode.Loop, differs: true),
            Clip("Goes", GPUSkinningWrapMode.Once, moves: true),
        ],
        textureWidth = 6,
        textureHeight = 120,
    };
    static readonly RawData Numbers = new(new byte[6 * 120 * 8]);
    /// <summary>
    /// A model 5 away shows mesh, and one 50 away, beyond the last distance, shows lodMeshes[1].
    /// </summary>
    readonly GPUSkinningMesh _figure = new()
    {
        mesh = new(),
        lodDistances = [9, 20],
        lodMeshes = [new(), new()],
    };

    GPUSkinningModelMesh Model(Vector3 at, GPUSkinningMesh figure = null, bool joints = false)
    {
        var owner = new SceneObject("model");
        owner.Transform.Position = at;
        owner.Add<GPUSkinningModelAnimation>();
        var model = owner.Add<GPUSkinningModelMesh>();
        model.IsAttachParts = joints;
        model.Init(Animation, figure ?? _figure, new(), Numbers);
        return model;
    }

    static Camera LookAhead()
    {
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Far = 100;
        return camera;
    }

    [Fact]
    public void ClipsShareAClockOrEndOnTheirLastFrame()
    {
        LookAhead();
        var (one, other) = (Model(new(0, 0, 5)).Animator, Model(new(1, 0, 5)).Animator);
        Steps(75, 1 / 30f);
        // 75 steps of 1/30 s make 2.5 s, which is 0.5 s into a looping clip, so frame 15. Rounding
        // in the summed time may leave it on 14.
        Assert.InRange(one.GetFrameIndex(), 14, 15);
        Assert.Equal(one.GetFrameIndex(), other.GetFrameIndex());
        one.NormalizedTime = 0.5f;
        Assert.Equal(15, other.GetFrameIndex());
        Steps();
        one.Play("Once");
        var told = new List<int>();
        one.onAnimEvent += (_, id) => told.Add(id);
        // 36 steps last 1.2 s, longer than the clip. A clip in Once mode then stays on frame 29
        // and still counts as playing.
        Steps(36, 1 / 30f);
        Assert.Equal((29, true, true), (one.GetFrameIndex(), one.IsPlaying, one.IsTimeAtTheEndOfLoop));
        // If two events are on the same frame, only the first one is raised.
        Assert.Equal([7, 9], told);
        one.Play("Once");
        Assert.Equal(0, one.GetFrameIndex());
        one.Play("Nobody");
        Assert.Equal("Once", one.PlayingClipName);

        // A clip with individualDifferenceEnabled gives each model its own random offset; the seed
        // makes the draw repeatable.
        Dice.Seed(5);
        one.Play("Differs");
        other.Play("Differs");
        Assert.NotEqual(one.GetFrameIndex(), other.GetFrameIndex());
    }

    [Fact]
    public void AFadeMixesBothClipsAndMovesTheModelByBoth()
    {
        LookAhead();
        var model = Model(new(0, 0, 5), joints: true);
        model.Animator.RootMotionEnabled = true;
        Steps(2);
        Assert.Equal("ROOTOFF_BLENDOFF", model.Get<MeshRenderer>().SharedMaterials[0].Name);
        model.Animator.CrossFade("Goes", 0.4f);
        Steps(4, 0.1f);
        Assert.Equal("ROOTON_BLENDON_CROSSFADEROOTOFF", model.Get<MeshRenderer>().SharedMaterials[0].Name);
        var fade = model.Get<MeshRenderer>().Properties.Vectors["_GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade"];
        // The step right after CrossFade adds no time to the fade, so four steps of 0.1 s give 0.3
        // / 0.4 = 0.75.
        Assert.Equal(0.75f, fade.Z, 0.001f);
        // Each new frame moves the model by a tenth of a metre, whichever clip it belongs to.
        Assert.Equal(5.4f, model.Pos.Z, 0.001f);
        Steps(2, 0.1f);
        Assert.Equal("ROOTON_BLENDOFF", model.Get<MeshRenderer>().SharedMaterials[0].Name);

        // The hand has the clip's position, minus the movement that the model itself has made.
        var joint = Assert.Single(model.Animator.Joints);
        // Goes has now run for 0.5 s, so it shows frame 15 with x = 0.5. The inverse bindpose puts
        // the hand at height 1 and the frame lifts it to 1.5; taking away the root's 0.5 leaves x
        // at -0.5.
        Assert.Equal(0, Vector3.Distance(new(-0.5f, 1.5f, 0), joint.Transform.LocalPosition), 0.02f);
        var flag = new SceneObject("flag", joint.Transform);
        model.IsAttachParts = false;
        // The variable still holds a reference; the comparison is true because the joint was
        // destroyed. Its child must survive and hang on the model instead.
        Assert.True(joint == null);
        Assert.Equal((model.Transform, Vector3.Zero), (flag.Transform.Parent, flag.Transform.LocalPosition));
        Steps(3);
        Assert.Empty(Lines.Errors);
    }

    [Fact]
    public void ModelsOutOfViewAreSwitchedOffAndReturn()
    {
        var camera = LookAhead();
        var (near, far, behind) = (Model(new(0, 0, 5)), Model(new(0, 0, 50)), Model(new(0, 0, -5)));
        var alone = Model(new(0, 0, -5), new() { mesh = new() });
        Steps(2);
        bool[] Seen() => [.. new[] { near, far, behind, alone }.Select(model => model.Owner.Active)];
        Mesh Shown(GPUSkinningModelMesh model) => model.Get<MeshRenderer>().Mesh;
        Assert.Equal([true, true, false, false], Seen());
        Assert.Equal((_figure.mesh, _figure.lodMeshes[1]), (Shown(near), Shown(far)));
        far.Animator.LODEnabled = false;
        Assert.Equal(_figure.mesh, Shown(far));

        // When one model is destroyed, the others must keep their indices.
        Objects.DestroyNow(near.Owner);
        camera.Transform.Euler = new(0, 180, 0);
        Steps(2);
        // The destroyed model is cut off after Seen has read all four.
        Assert.Equal([false, true, true], Seen()[1..]);

        var bones = (Texture)behind.Get<MeshRenderer>().SharedMaterials[0].Textures["_GPUSkinning_TextureMatrix"];
        Objects.DestroyNow(far.Owner);
        Assert.False(bones.Destroyed);
        // The bone texture lives until the last model of its figure is gone. The model called
        // alone has a figure of its own, so it does not keep this texture.
        Objects.DestroyNow(behind.Owner);
        Assert.True(bones.Destroyed);
        Assert.Empty(Lines.Errors);
    }

    [Fact]
    public void ADamagedSkeletonHidesOnlyTheCrowd()
    {
        var bytes = Resources.Open("ent_crowd").Read("skeleton", "onlooker");
        var sound = GPUSkinningAnimation.Read(bytes, "ent_crowd|onlooker");
        var head = Array.Find(sound.bones, bone => bone.name.EndsWith("Head", StringComparison.Ordinal));
        var idle = (head.BindposeInv * sound.clips[0].frames[3].matrices[Array.IndexOf(sound.bones, head)]).Translation;
        Assert.InRange(idle.Y, 1.4f, 1.6f);

        var cuts = Enumerable.Range(0, 40).Select(part => bytes[..(bytes.Length * part / 40)]);
        var changes = Enumerable.Range(0, 200).Select(at => (byte[])[.. bytes[..at], 0xff, .. bytes[(at + 1)..]]);
        foreach (var (damaged, isCut) in cuts.Select(cut => (cut, true)).Concat(changes.Select(change => (change, false))))
        {
            var error = Xunit.Record.Exception(() => GPUSkinningAnimation.Read(damaged, "ent_crowd|onlooker"));
            // A cut file must fail with one of these exceptions. A file with one byte changed may
            // also be read without error, since not every byte can be checked.
            Assert.True(error is InvalidDataException or IOException or FormatException || error is null && !isCut, $"{error}");
        }

        var crowd = new SceneObject("crowd");
        // The object stays inactive until Figures and Places are set, so the component is first
        // switched on with its data in place, including a null figure.
        crowd.SetActive(false);
        crowd.Add<GPUSkinningModelAnimation>();
        var onlookers = crowd.Add<Onlookers>();
        (onlookers.Figures, onlookers.Places) = ([_figure, null], [0, 0, 0, 0, 1, 2, 0, 0, 0, 1]);
        crowd.SetActive(true);
        Steps(3);
        Assert.Empty(Lines.Errors);
    }
}
