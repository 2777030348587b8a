#nullable enable
namespace Vandor.Client;

/// <summary>Time until the field boss of this zone respawns. Valid until the next notice or until the hero leaves the zone.</summary>
public static class FieldBossClock
{
    static double _backAt;
    static int _zone;

    public static int BossId { get; private set; }

    static void ForgetHero() => (_backAt, _zone, BossId) = (0, 0, 0);

    public static bool IsKnown => BossId != 0 && _zone == GetCurrentZoneID();

    /// <summary>Whether the field boss is dead and hasn't respawned yet.</summary>
    public static bool IsAway(int entityId) => IsKnown && entityId == BossId && Remain > 0;

    public static int Remain => (int)Math.Ceiling(Math.Max(0, _backAt - Clock.Real));

    public static void SayAway() =>
        GameMsgCore.Notice(
            "UI_Map_IsAway",
            GetLanguageText(GExcelTableMgr.EntityTable.TryGetData(BossId)?.Name ?? ""),
            ChangeTimeSecToOneString(Remain, -1)
        );

    public static void Tell(PACKET_NTF_FIELD_BOSS_INFO info)
    {
        (BossId, _zone, _backAt) = (info.boss_entity_id, GetCurrentZoneID(), Clock.Real + info.remain_respawn);
        Records.Changed(eRecord.Zone);
    }
}
