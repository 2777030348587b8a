/*
 * Shows a volume on the ground for the skills listed in Marks, by telling the zone of a new object
 * shortly after the cast.
 */
namespace Vandor.LocalServer;

// Some skills leave their mark on the ground for a while.
public sealed partial class GameServer
{
    const double Lands = 0.5;

    static readonly Dictionary<int, (int Volume, bool AtTarget)> Marks = new() { [202] = (3701, false), [402] = (3702, true) };

    void LeaveMark(Zone zone, Player player, PACKET_REQ_SKILL_CAST request)
    {
        if (!Marks.TryGetValue(request.skill_id, out var mark))
            return;
        // The place is fixed at the cast, not when the mark appears, so later steps don't move it.
        // Without a target that is found in the zone, skill 402 marks the caster's place.
        var place =
            mark.AtTarget && request.target_list.Count > 0 && zone.Find(request.target_list[0]) is { } target
                ? target.Position
                : player.Position;
        var volume = new VOLUME_SYNC_INFO
        {
            object_sync_info = new() { object_id = NewObject(), coordinate_info = place.ToRecord() },
            volume_id = mark.Volume,
            owner_object_id = player.ObjectId,
        };
        _game.Loop.After(
            Lands,
            () => zone.Tell(new PACKET_NTF_OBJECT_SPAWN { sync_object_list_info = new() { volume_sync_info = { volume } } })
        );
    }
}
