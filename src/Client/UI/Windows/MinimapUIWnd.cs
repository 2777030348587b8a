namespace Vandor.Client;

/// <summary>The whole zone. A click sends the hero there.</summary>
public sealed class MinimapUIWnd : BaseUIWnd
{
    const float Size = 560;

    public Picture map;
    public SceneObject me, marks;
    public Label txt_zone, txt_desc;

    readonly List<FieldObjData> _shown = [];

    static TData_Zone Zone => ConstUtil.GetMyCharInfo().mZoneData;
    static float Scale => Size / Math.Max(1, Zone.SizeX);

    protected override void OnEnabled() => WndRefresh();

    public override void WndRefresh()
    {
        if (!Owner.ActiveInHierarchy || ConstMinimap.GetZoneInfo(Zone.ZoneID) is not { } info) return;
        txt_zone.Text = ConstUtil.GetLanguageText(Zone.Name);
        txt_desc.Text = ConstUtil.GetLanguageText(Zone.Descriptions);
        GUtil.SetUITexture(map, Zone.MiniMapSprite);
        info.GetCurrentFieldObjList(_shown);
        var wanted = QuestMgr.CurrentObjective()?.ParameterValue2 ?? 0;
        GUtil.FillRows(marks, _shown, (mark, thing) =>
        {
            mark.Transform.LocalPosition = Place(thing.posWorld);
            var sprite = mark.Get<Sprite>();
            var aimed = thing.entityId == wanted;
            sprite.SpriteName = aimed ? "map_quest" : thing.iconType switch
            {
                eMinimapIconType.NPC => "map_npc", eMinimapIconType.Portal => "map_portal", eMinimapIconType.Gather => "map_gather", _ => thing.subType >= 3 ? "map_boss" : "map_monster",
            };
            sprite.Width = sprite.Height = aimed ? 34 : thing.iconType == eMinimapIconType.Gather ? 18 : 26;
            GUtil.SetUILabelText(mark, "txt", thing.iconType is eMinimapIconType.NPC or eMinimapIconType.Portal or eMinimapIconType.Monster ? ConstUtil.GetLanguageText(thing.keyName) : "");
        });
    }

    static Vector3 Place(Vector3 world) => new((world.X - Zone.MiniMapCenterX) * Scale, (world.Z - Zone.MiniMapCenterZ) * Scale, 0);

    protected override void OnUpdate()
    {
        if (ConstUtil.GetCurrentPlayer() == null) return;
        me.Transform.LocalPosition = Place(ConstUtil.GetCurrentPlayer().Pos);
        me.Transform.LocalEuler = new(0, 0, -ConstUtil.GetCurrentPlayer().RotationAngle);
    }

    [Callable] public void OnClick_Map()
    {
        if (!ConstMinimap.GetUIHitLocalPos(out _, out var local) || ConstUtil.GetCurrentPlayer() == null) return;
        var goal = new Vector3(local.X / Scale + Zone.MiniMapCenterX, ConstUtil.GetCurrentPlayer().Pos.Y, local.Y / Scale + Zone.MiniMapCenterZ);
        AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, ConstUtil.GetCurrentZoneID(), 0, ConstUtil.GetNavPos(goal));
    }
}
