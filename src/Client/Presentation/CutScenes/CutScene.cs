namespace Vandor.Client;

/// <summary>Cutscene in a zone: plays the shots below it in order. It uses the zone's camera and gives it back at the end. Cutscenes
/// outside of zones bring a camera and a scenery of their own.</summary>
[UpdateOrder(-40)]
public sealed class CutScene : Component, IMovie
{
    /// <summary>Sky of the cutscene, with the light for it. If it is null, the present sky and light stay.</summary>
    public Material Sky;
    public Color Sun,
        Ambient,
        Fog;

    /// <summary>Direction of the sunlight. The default value keeps the present direction.</summary>
    public Vector3 SunEuler;

    /// <summary>Camera for cutscenes outside of zones; null to use the zone's camera.</summary>
    public Camera Eye;
    public bool Loop;

    readonly List<CutSceneShot> mShots = [];
    (Material Sky, Color Sun, Color Ambient, Color Fog, Vector3 SunEuler) mOutside;
    int mShot;
    float mTime;
    bool mIsPlaying;

    public event Action<CutScene> Stopped;

    public List<CutSceneShot> _shots => mShots;
    public float PlayEndTime => mShots.Sum(static shot => shot.Length);

    public int Position => (int)((mShots.Take(mShot).Sum(static shot => shot.Length) + mTime) * 1000);

    /// <summary>Subtitle of the present shot.</summary>
    public string Subtitle => mIsPlaying ? mShots[mShot].Text : "";

    protected override void OnCreated() => mShots.AddRange(Owner.GetAllInChildren<CutSceneShot>(inactive: true));

    /// <summary>Plays a cutscene outside of zones. Returns null if there is none, or if the graphics quality is the lowest; the caller then
    /// shows a still image.</summary>
    public static CutScene PlayFilm(string name)
    {
        if (SettingUIOptions._graphicQuality == 0 || !Resources.Has<SceneObject>("ent_stage", "ent_stage"))
            return null;
        var made = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>("Films/" + name), null);
        if (made == null)
            return null;
        made.SetActive(true);
        var film = made.Get<CutScene>();
        film.Play();
        return film;
    }

    public void Play()
    {
        if (mShots.Count == 0 || Eye == null && ZoneCameraMgr._mgr == null)
        {
            Stopped?.Invoke(this);
            return;
        }
        (mShot, mTime, mIsPlaying) = (0, 0, true);
        if (Eye == null)
            ZoneCameraMgr._mgr.ReleaseCameraHandle();
        if (Sky == null)
            return;
        mOutside = Hour;
        Hour = (Sky, Sun, Ambient, Fog, SunEuler == default ? mOutside.SunEuler : SunEuler);
    }

    static (Material Sky, Color Sun, Color Ambient, Color Fog, Vector3 SunEuler) Hour
    {
        get => (Environment3D.Sky, Environment3D.Sun, Environment3D.Ambient, Environment3D.FogColor, Environment3D.SunEuler);
        set => (Environment3D.Sky, Environment3D.Sun, Environment3D.Ambient, Environment3D.FogColor, Environment3D.SunEuler) = value;
    }

    public void Stop()
    {
        if (!mIsPlaying)
            return;
        mIsPlaying = false;
        if (Eye == null && ZoneCameraMgr._mgr != null)
            ZoneCameraMgr._mgr.TakeCameraHandle();
        if (Sky != null)
            Hour = mOutside;
        Stopped?.Invoke(this);
    }

    protected override void OnDestroyed() => Stop();

    protected override void OnLateUpdate()
    {
        if (!mIsPlaying)
            return;
        mTime += Clock.Delta;
        while (mTime >= mShots[mShot].Length)
        {
            mTime -= mShots[mShot].Length;
            if (++mShot < mShots.Count)
                continue;
            if (Loop)
            {
                mShot = 0;
                continue;
            }
            mShot--;
            Stop();
            return;
        }
        mShots[mShot].Film(Eye != null ? Eye : ZoneCameraMgr._mgr._currentCamera, mTime / mShots[mShot].Length);
    }
}

/// <summary>Shot of a cutscene: the paths of the camera and of the point it looks at. Without an end they stay at the start.</summary>
public sealed class CutSceneShot : Component
{
    public float Length = 4,
        FieldOfView = 40;
    public Vector3 From,
        To,
        Look,
        LookTo;

    /// <summary>Key of the subtitle for this shot.</summary>
    public string Track = "";

    public string Text { get; set; } = "";

    public void Film(Camera camera, float time)
    {
        if (camera == null)
            return;
        var (eye, at) = (Vector3.Lerp(From, To == default ? From : To, time), Vector3.Lerp(Look, LookTo == default ? Look : LookTo, time));
        // Without a focus, objects between the camera and the hero aren't made transparent.
        (camera.Transform.Position, camera.Transform.Rotation, camera.Focus, camera.FieldOfView) = (
            eye,
            Maths.LookRotation(at - eye),
            null,
            FieldOfView
        );
    }
}

/// <summary>Component that places an actor on the ground of a cutscene. The entities with the same model are hidden meanwhile.</summary>
public sealed class CutSceneActor : Component
{
    public string Bundle = "ent_npc",
        Model = "",
        State = "Idle";

    /// <summary>Point of the animation at which the actor starts, from 0 to 1.</summary>
    public float Time;

    readonly List<SceneObject> _away = [];

    protected override void OnStarted()
    {
        var template = Resources.Load<SceneObject>(Bundle, Model);
        if (template == null)
            return;
        Hide(SceneObject.FindAll<BaseEntity>());
        Transform.Position = GetNavPos(Transform.Position);
        var body = Objects.Copy(template, Transform);
        GUtilCore.SetLayer(body, GLayers.NPC);
        if (body.GetInChildren<Animator>(inactive: true).Is(out Animator animator) && animator.HasState(State))
            animator.Play(State, 0, Time);
    }

    // Checked in each frame: the quest may spawn the same monster while the cutscene plays.
    protected override void OnUpdate() => Hide(NetObjectMgr.instance.objectCaching);

    protected override void OnDestroyed() => Show(_away, true);

    void Hide(IReadOnlyList<BaseEntity> entities)
    {
        for (var i = 0; i < entities.Count; i++)
            if (entities[i]._entityData is { } row && (row.BundleName, row.Prefab) == (Bundle, Model) && !_away.Contains(entities[i].Owner))
            {
                _away.Add(entities[i].Owner);
                Show([entities[i].Owner], false);
            }
    }

    internal static void Show(List<SceneObject> bodies, bool isShown)
    {
        foreach (var body in bodies.Where(static body => body != null))
        {
            BasePlayer.SetAllRendererEnable(body, isShown);
            foreach (var shadow in body.GetAllInChildren<GroundShadow>(inactive: true))
                shadow.Enabled = isShown;
        }
    }

    /// <summary>Hides a hero and his pet, or shows them again as far as the settings allow it.</summary>
    internal static void Show(BasePlayer player, bool isShown)
    {
        var pet = player._petEntity;
        Show([player.Owner, pet == null ? null : pet.Owner], isShown && !player.mIsOptionShowOffEntity);
        // Of a hero's models, only the one that he has now may be visible.
        if (isShown)
            player.RefreshDrawMeshEnable(eRefreshDrawMeshType.OptionShowOffEntity);
    }
}

/// <summary>Component that makes a village sleep during a cutscene: lights and fires are out, and only the actors are visible.</summary>
public sealed class CutSceneNight : Component
{
    const float LookEvery = 0.2f;

    // The people stay in the list when they return to their pool, or they would still be hidden when they are reused.
    readonly List<SceneObject> _lights = [],
        _people = [];

    protected override void OnStarted()
    {
        var own = Transform.Root.Owner.GetAllInChildren<ParticleSystem>(inactive: true);
        _lights.AddRange(SceneObject.FindAll<TorchLightFlicker>().Select(static light => light.Owner));
        _lights.AddRange(SceneObject.FindAll<FX_TileAnimation>().Select(static flame => flame.Owner));
        _lights.AddRange(SceneObject.FindAll<ParticleSystem>().Except(own).Select(static fire => fire.Owner));
        _lights.RemoveAll(static light => !light.Active);
        foreach (var light in _lights)
            light.SetActive(false);
        // Repeated, because others may still come into sight. They fade in, so they aren't visible before they are hidden.
        HidePeople();
        Repeat(HidePeople, LookEvery, LookEvery);
    }

    protected override void OnDestroyed()
    {
        foreach (var light in _lights)
            if (light != null)
                light.SetActive(true);
        ShowPeople(true);
    }

    void HidePeople()
    {
        _people.AddRange(SceneObject.FindAll<DevNPC>().Select(static npc => npc.Owner).Except(_people));
        ShowPeople(false);
    }

    void ShowPeople(bool isShown)
    {
        CutSceneActor.Show(_people, isShown);
        foreach (var player in SceneObject.FindAll<BasePlayer>())
            if (player != GetCurrentPlayer())
                CutSceneActor.Show(player, isShown);
    }
}
