/*
 * Slides the zone picture under the player every frame, so that the player stays at the centre,
 * and turns the player's arrow. A change of zone first swaps the name, the picture and its size.
 * Ten times a second the nearby entities are marked, using sprites from _marks, a pool that grows
 * on demand and is reused from its start on each pass.
 */
namespace Vandor.Client;

/// <summary>The land around me, north up.</summary>
public sealed class MinimapUI : Component
{
    /// <summary>
    /// World distance times Scale gives map distance: an entity 10 units east of the player is
    /// drawn 21 to the right.
    /// </summary>
    const float Scale = 2.1f, Reach = 46;

    public Picture map;
    public SceneObject me, mark;
    public Label txt_zone;

    readonly List<Sprite> _marks = [];
    int _zone;
    float _showAt;

    protected override void OnUpdate()
    {
        var player = ConstUtil.GetCurrentPlayer();
        if (player == null) return;
        var zone = ConstUtil.GetMyCharInfo().mZoneData;
        if (_zone != zone.ZoneID)
        {
            _zone = zone.ZoneID;
            txt_zone.Text = ConstUtil.GetLanguageText(zone.Name);
            GUtil.SetUITexture(map, zone.MiniMapSprite);
            (map.Width, map.Height) = ((int)(zone.SizeX * Scale), (int)(zone.SizeZ * Scale));
        }
        // The picture moves against the player: 10 units east of the zone's centre puts it at -21.
        map.Transform.LocalPosition = new((zone.MiniMapCenterX - player.Pos.X) * Scale, (zone.MiniMapCenterZ - player.Pos.Z) * Scale, 0);
        me.Transform.LocalEuler = new(0, 0, -player.RotationAngle);
        if (Clock.Time < _showAt) return;
        _showAt = Clock.Time + 0.1f;
        var used = 0;
        var objective = QuestMgr.CurrentObjective();
        foreach (var entity in NetObjectMgr.instance.objectCaching.Concat(LocalObjectMgr.instance._allEntityGroup))
        {
            if (entity == null || entity == player || entity.IsDead() || !ConstUtil.IsInnerDistance(entity.Pos, player.Pos, Reach)) continue;
            // Clones the template only when this pass needs more marks than any earlier one did.
            if (used == _marks.Count) _marks.Add(GUtilCore.NewPrefabGameObj(mark, mark.Transform.Parent.Owner, "mark").Get<Sprite>());
            var shown = _marks[used++];
            shown.Owner.SetActive(true);
            shown.Transform.LocalPosition = new((entity.Pos.X - player.Pos.X) * Scale, (entity.Pos.Z - player.Pos.Z) * Scale, 0);
            // The arm for monsters comes first, so a wanted monster stays a disc and only turns
            // golden, while other wanted NPCs get the quest icon.
            var wanted = objective != null && objective.ParameterValue2 == entity._entityId;
            (shown.SpriteName, shown.Color, shown.Width, shown.Height) = entity switch
            {
                BaseNPC { _entityType: eEntityType.Monster } => ("disc", wanted ? new Color(1, 0.82f, 0.35f) : new Color(1, 0.4f, 0.34f), 8, 8),
                BaseNPC when wanted => ("map_quest", Color.White, 24, 24),
                BaseNPC => ("map_npc", Color.White, 18, 18),
                BasePortal => ("map_portal", Color.White, 22, 22),
                BaseGather => ("map_gather", wanted ? new Color(1, 0.95f, 0.5f) : Color.White, 16, 16),
                _ => ("disc", new Color(0.5f, 0.8f, 1), 9, 9),
            };
        }
        // Hides the marks left over from a pass that had more entities in reach.
        for (; used < _marks.Count; used++) _marks[used].Owner.SetActive(false);
    }
}
