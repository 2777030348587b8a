namespace Vandor.Client;

/// <summary>Component of the hero on display in the selection: the player can rotate him by dragging and make him act by clicking. After
/// each animation he returns to his stance.</summary>
public sealed class DemoCharUI : Component
{
    const float TurnPerPixel = -0.5f;
    static readonly string Plain = ConstCustomShaders.GetShaderName(eVandorM_Shader_Type.NSGAOCRT),
        Shot = ConstCustomShaders.GetShaderName(eVandorM_Shader_Type.NSGAOCRT_Plus);

    ModelObj _model;
    PartFullSet _best,
        _first;
    SwitchEquipment _clothes;
    SceneObject _wardrobe;
    Vector2 _mouse;
    bool _dragging,
        _dragged;

    /// <summary>Whether the hero is drawn with the special shader for hero creation. Low graphics qualities always use the normal
    /// one.</summary>
    public bool _ChangeCharShotShader
    {
        get;
        set
        {
            field = value;
            for (var part = PartType.Head; part < PartType.Max; part++)
                OnCompletedLoadAndSetPart(_model.GetPart(part));
        }
    }

    protected override void OnCreated()
    {
        _model = Owner.GetOrAdd<ModelObj>();
        _model.eventOnCompletedLoadAndSetPart += OnCompletedLoadAndSetPart;
    }

    (string Old, string New) Shaders =>
        _ChangeCharShotShader && SettingUIOptions._graphicQuality is not (0 or 1) ? (Plain, Shot) : (Shot, Plain);

    void OnCompletedLoadAndSetPart(Part part) => part.SetShader(Shaders.Old, Shaders.New);

    public void SetDemoChar(EntryCharInfo info)
    {
        var custom = new ModelCustomSet();
        custom.SetHeadType(info.head_type);
        static List<ITEM_INFO> Items(List<int> ids) => [.. ids.Select(id => new ITEM_INFO { item_id = id })];
        Wear(
            (int)info.class_id,
            ConstModelObj.NewPartFullSet(
                (int)info.class_id,
                Items(info.equipment_item_id),
                info.wing_item_id > 0 ? [info.wing_item_id] : new List<int>(),
                custom,
                Items(info.costume_item_id),
                false
            )
        );
        Play("SelectAction", 0.2f);
    }

    public void SetTopTierChar(int classId, int headType, bool hideHelmet)
    {
        var custom = new ModelCustomSet();
        custom.SetHeadType(headType);
        _first = ConstModelObj.NewPartFullSet(classId, [], new List<int>(), custom, [], false);
        Wear(classId, _best = ConstModelObj.GetTopTierPartFullSet(classId, headType, hideHelmet));
    }

    public void SetDemoPlay(int classId)
    {
        SetTopTierChar(classId, 0, false);
        Play("SelectIdle", 0.2f);
    }

    [Callable]
    public void SetDemoSlayer() => SetDemoPlay((int)ePlayerClassId.Slayer);

    [Callable]
    public void SetDemoWizard() => SetDemoPlay((int)ePlayerClassId.Wizard);

    [Callable]
    public void SetDemoBerserker() => SetDemoPlay((int)ePlayerClassId.Berserker);

    [Callable]
    public void SetDemoRanger() => SetDemoPlay((int)ePlayerClassId.Ranger);

    /// <summary>Switches between the best equipment of the class and the starting equipment. When the hero is dressed again, he wears the
    /// best.</summary>
    public void ChangeClothes()
    {
        if (_model.mAniModel == null)
            return;
        if (_clothes == null)
            LayOut(_model.mAniModel.Owner);
        _clothes.ChangeEquipTest();
        Part.SetShader(_clothes.Owner, Shaders.Old, Shaders.New);
        // Weapons are set on the model, which knows how the hands hold them.
        var (look, weapon) = (_clothes.bIsChanged ? _first : _best, new PartFullSet());
        foreach (var hand in (ReadOnlySpan<PartType>)[PartType.Weapon_L, PartType.Weapon_R])
            weapon[hand] = look[hand];
        _model.ApplyCharFullSet(weapon);
    }

    void LayOut(SceneObject skeleton)
    {
        _wardrobe = new SceneObject("wardrobe", Transform);
        _wardrobe.SetActive(false);
        SceneObject Piece(PartFullSet look, PartType part) =>
            GUtilCore.NewPrefabGameObj(look[part]._meshBundle, look[part]._meshPrefab, _wardrobe, part.ToString());
        _clothes = skeleton.Add<SwitchEquipment>();
        (_clothes.Helmet, _clothes.Helmet2) = (Piece(_best, PartType.Head), Piece(_first, PartType.Head));
        (_clothes.body, _clothes.body2) = (Piece(_best, PartType.Body), Piece(_first, PartType.Body));
        (_clothes.Gloves, _clothes.Gloves2) = (Piece(_best, PartType.Hand), Piece(_first, PartType.Hand));
        (_clothes.shoes, _clothes.shoes2) = (Piece(_best, PartType.Feet), Piece(_first, PartType.Feet));
    }

    void PutAway()
    {
        Objects.Destroy(_clothes);
        GUtilCore.SafeDestroy(_wardrobe);
        (_clothes, _wardrobe) = (null, null);
    }

    void Wear(int classId, PartFullSet look)
    {
        PutAway();
        _model.LoadUICharModel(classId, look);
        GUtilCore.SetLayer(Owner, Layers.Player);
        FaceFront();
        Owner.GetOrAdd<DemoCharObj>().Watch(_model, classId);
    }

    /// <summary>Undoes the turns by which the player has looked at the hero from other sides.</summary>
    public void FaceFront() => Transform.LocalEuler = new Vector3(0, 180, 0);

    public void Clear()
    {
        PutAway();
        _model.ReleaseModel();
    }

    public void Play(string state, float blend)
    {
        var animator = _model.mAniModel;
        if (animator == null || !animator.HasState(state) || animator.Current().Is(state))
            return;
        animator.CrossFade(state, blend);
    }

    protected override void OnUpdate()
    {
        if (_model.mAniModel == null)
            return;
        var state = _model.mAniModel.Current();
        if (!state.Is("SelectIdle") && state.Time > 0.9f && !_model.mAniModel.Fading())
            Play("SelectIdle", 0.2f);
        if (Input.Down(Key.Mouse0))
            (_dragging, _dragged, _mouse) = (!Events.OverInterface, false, Input.Mouse);
        if (_dragging && Input.Held(Key.Mouse0))
        {
            var moved = Input.Mouse.X - _mouse.X;
            _dragged |= MathF.Abs(moved) > 2;
            Transform.LocalEuler += new Vector3(0, moved * TurnPerPixel, 0);
            _mouse = Input.Mouse;
        }
        if (!_dragging || !Input.Up(Key.Mouse0))
            return;
        _dragging = false;
        // While a hero is created, his skills are shown on their buttons, and a click must not interrupt them.
        if (!_dragged && !_ChangeCharShotShader)
            Play("SelectAction", 0.2f);
    }
}
