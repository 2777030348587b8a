namespace Vandor.Client;

/// <summary>The hero on the stage: he turns when dragged, shows off when touched, and falls back into his stance after every act.</summary>
public sealed class DemoCharUI : Component
{
    const float TurnPerPixel = -0.5f;

    ModelObj _model;
    Vector2 _mouse;
    bool _dragging,
        _dragged;

    protected override void OnCreated() => _model = Owner.GetOrAdd<ModelObj>();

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

    public void SetTopTierChar(int classId, int headType, bool hideHelmet) =>
        Wear(classId, ConstModelObj.GetTopTierPartFullSet(classId, headType, hideHelmet));

    void Wear(int classId, PartFullSet look)
    {
        _model.LoadUICharModel(classId, look);
        GUtilCore.SetLayer(Owner, Layers.Player);
        Transform.LocalEuler = new Vector3(0, 180, 0);
        Owner.GetOrAdd<DemoCharObj>().Watch(_model, classId);
    }

    public void Clear() => _model.ReleaseModel();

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
        if (!_dragged)
            Play("SelectAction", 0.2f);
    }
}
