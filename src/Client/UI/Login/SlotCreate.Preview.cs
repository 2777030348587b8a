namespace Vandor.Client;

// Preview of a class: a short scene when it is chosen, and its skills one by one.
public sealed partial class SlotCreate
{
    const string SceneBundle = "cutscene_charselect";
    const float MoveTime = 0.5f,
        SkillTime = 1.7f,
        Strikes = 0.7f;

    /// <summary>Camera movements for the skills of a class, in the order of the skills. The last two skills also shake the
    /// camera.</summary>
    static readonly Action<CharSelectCamera>[] Moves =
    [
        static camera => camera.DoLookAtYawInOut(50, 0.6f, 0.9f),
        static camera => camera.DoLookAtYaw(-60, 1.2f),
        static camera => camera.DoLookAtRollInOut(-50, 0.6f, 0.9f),
        static camera => camera.DoLookAtRoll(24, 1),
        static camera =>
        {
            camera.DoLookAtYawRollInOut(45, 16, 0.7f, 0.9f);
            camera.DoViewFollowSpeedGrab(0.4f, SkillTime);
        },
        static camera =>
        {
            camera.DoLookAtYawRoll(-50, 14, Strikes);
            camera.Delay(() => camera.DoViewCharacterFace(1), Strikes);
        },
    ];

    bool mCutSceneIsPlay,
        mPerviewAction;
    CharSelectCamera mCharSelectCamera;

    CharSelectCamera Camera => mCharSelectCamera = mCharSelectCamera != null ? mCharSelectCamera : SceneObject.FindAny<CharSelectCamera>();

    /// <summary>Moves the camera close to the face, or back to show the whole hero.</summary>
    public void Look(bool near)
    {
        if (Camera == null)
            return;
        if (near)
            Camera.DoZoomIn(0.1f, TweenEase.EaseInOut, MoveTime);
        else
            Camera.DoZoomOut(Camera.StartDistance, TweenEase.EaseInOut, MoveTime);
        Camera.DoLookAtHeight(near ? 1.42f : 1.1f, TweenEase.EaseInOut, MoveTime);
    }

    void ShowPanels(bool show)
    {
        GUtilCore.SetActive(Owner, "LEFT", show);
        GUtilCore.SetActive(Owner, "RIGHT", show);
        GUtilCore.SetActive(Owner, "BackCollider", !show);
    }

    /// <summary>Plays the scene of the class. If it doesn't exist, the hero only takes his stance.</summary>
    IEnumerator Co_CutScene()
    {
        var template = Resources.Load<SceneObject>(SceneBundle, "Select_" + newClassType);
        if (Camera == null || template == null)
        {
            Hero.Play("StartAction", 0);
            Look(near: false);
            yield break;
        }
        mCutSceneIsPlay = true;
        ShowPanels(false);
        var scene = GUtilCore.NewPrefabGameObj(template, null);
        var (eye, field) = (Camera.UsedCamera, Camera.UsedCamera.FieldOfView);
        Camera.Enabled = false;
        Hero.Play("StartAction", 0);
        foreach (var shot in scene.GetAllInChildren<CutSceneShot>(inactive: true))
            for (var t = 0f; t < shot.Length && mCutSceneIsPlay; t += Clock.Delta)
            {
                shot.Film(eye, t / shot.Length);
                yield return null;
            }
        eye.FieldOfView = field;
        Camera.Enabled = true;
        GUtilCore.SafeDestroy(scene);
        mCutSceneIsPlay = false;
        mIsHideHelmet = true;
        ShowPanels(true);
        Dress();
        Look(near: false);
        // The player can type the name at once.
        _inputNickName.Focused = true;
    }

    /// <summary>Skips the scene; false if none was playing.</summary>
    [Callable]
    public bool Onclick_Back()
    {
        var playing = mCutSceneIsPlay;
        mCutSceneIsPlay = false;
        if (playing)
            SoundMgr.instance.ClearEffectAll();
        return playing;
    }

    // ---- Skills

    void FillSkills()
    {
        var id = (int)newClassType;
        GUtil.FillRows(
            GUtilCore.GetChild(Owner, "RIGHT/Skills"),
            GExcelTableMgr.ClassSkillTable.arrayData.Where(row => row.ClassID == id && row.IsPreviewable == 1).Take(6).ToList(),
            (row, skill) =>
            {
                if (GExcelTableMgr.SkillTable.TryGetData(skill.SkillID) is { } data)
                    GUtil.SetUIButtonAtlasSprite(row.Get<Button>(), data.IconAtlas, data.IconSprite);
                GUtil.SetUIButtonOnClickEvent(row.Get<Button>(), () => PreviewAction(skill.SkillID));
            }
        );
    }

    void PreviewAction(int skillId)
    {
        if (IsBusy || GExcelTableMgr.SkillTable.TryGetData(skillId) is not { } skill)
            return;
        GUtil.SetUILabelText(Owner, "RIGHT/txt_skill", $"[ffd27a]{GetLanguageText(skill.Name)}[-]\n{ConstSkill.GetSkillDesc(skill, 1)}");
        SoundMgr.instance.ClearEffectAll();
        Hero.FaceFront();
        Hero.Play(GExcelTableMgr.SkillActiveMotionTable.TryGetData(skillId, 0)?.MotionName ?? "", 0.1f);
        StartRoutine(DoCameraAction(skillId % 100));
    }

    // Moves the camera back and a little up, so that the whole skill is visible, and then returns it.
    IEnumerator DoCameraAction(int skill)
    {
        var (home, away) = (new Vector3(0, 0.15f, 0), new Vector3(0.25f, 0.37f, 0));
        if (Camera == null)
            yield break;
        mPerviewAction = true;
        Look(near: false);
        Camera.DoZoomInEx(5.6f, Camera.LocalPos, away, TweenEase.EaseInOut, MoveTime);
        Moves[Math.Clamp(skill, 1, Moves.Length) - 1](Camera);
        yield return Wait.Seconds(Strikes);
        // Jolt the camera when the skill strikes.
        Camera.DoZoomInOut(5, TweenEase.EaseOut, 0.12f, TweenEase.EaseInOut, 0.5f);
        if (skill >= Moves.Length - 1)
            Camera.DoCameraAnimationPlay(skill == Moves.Length ? "GreatQuake" : "Quake");
        yield return Wait.Seconds(SkillTime - Strikes);
        Camera.DoViewFront(MoveTime);
        Camera.DoZoomOutEx(Camera.StartDistance, away, home, TweenEase.EaseInOut, MoveTime);
        yield return Wait.Seconds(MoveTime);
        mPerviewAction = false;
    }
}
