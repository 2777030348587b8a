using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class Monster : Creature
{
    public required TData_EntityMonster Row;
    public required TData_DisposeMob Spawn;
    public int Skill;

    /// <summary>Special attacks of the monster, and when each skill is ready again.</summary>
    public TData_EntityMonsterSkill[] Feats = [];
    public readonly Dictionary<int, double> ReadyAt = [];

    /// <summary>End of the special attack in progress.</summary>
    public double FeatUntil;
    public Player? Target;
    public Vector3 Home,
        Goal;

    /// <summary>Remaining corners of the monster's path.</summary>
    public readonly Queue<Vector3> Way = [];
    public bool Walking => Way.Count > 0;
    public float Speed;
    protected override (Vector3 Goal, MOVE_MODE Mode) Course =>
        Walking ? (Way.Last(), Speed > Row.WalkSpeed ? MOVE_MODE.MOVE_RUN : MOVE_MODE.MOVE_WALK) : (Position, MOVE_MODE.MOVE_STOP);
    public double ThinkAt,
        WandersAt,
        AttackAt,
        BackAt,
        HeldUntil;

    /// <summary>When a monster that gave up its target is back home. Until then it attacks nobody.</summary>
    public double HomeBy;

    /// <summary>Damage done to the monster, by hero id. The reward goes to the hero with the most, even if he has signed in again
    /// since.</summary>
    public readonly Dictionary<long, float> Hurt = [];

    public float HurtBy(Player player) => Hurt.GetValueOrDefault(player.Character!.Id);

    /// <summary>Whether the monster is in a fight with this hero. Buildings and training posts don't fight.</summary>
    public bool Fights(Player player) =>
        this is { Dead: false, Building: null, Row.MaxDamage: > 0 } && (Target == player || HurtBy(player) > 0);
}
