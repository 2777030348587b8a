/*
 * Computes the hash of each animation state once, when the class is initialised, and answers
 * questions about it from lookup tables. Known hashes a state and enters it into the tables for
 * names, blend times and attacks, while Plain only hashes. The query methods then translate a name
 * to a hash, or a hash to its name, blend time or attack flag. Unknown input gives 0 or an empty
 * string and an entry in the log, except in the attack check, which just answers false. The class
 * also holds the keys and error texts with which EffectParam reads its texts.
 */
namespace Vandor.Client;

/// <summary>Hashes of the animation states that models can have. Animators know their states by these hashes.</summary>
[Lasting("Filled before the first question.")]
public static class EntityAnimHash
{
    /// <summary>
    /// EffectParam.Read searches options for some of these keys and ignores the camera and socket
    /// ones. It cuts the bone key by its length, but the x, y and z keys by a fixed two characters,
    /// so those three must stay two characters long.
    /// </summary>
    public const string KEY_MECANIM_BONE = "bone=",
        KEY_MECANIM_NO_ATTACH = "no_attach",
        KEY_MECANIM_NO_CAMERA_PIVOT = "no_camera_pivot=",
        KEY_MECANIM_X = "x=",
        KEY_MECANIM_Y = "y=",
        KEY_MECANIM_Z = "z=",
        KEY_MECANIM_CAMERA = "camera=",
        KEY_MECANIM_SOCKET_ENTITY = "socket_entity",
        KEY_MECANIM_SOCKET_MODEL = "socket_model",
        KEY_MECANIM_SOCKET_HEAD = "socket_head",
        KEY_MECANIM_PETRACE = "pet_race",
        KEY_MECANIM_DISTORTION = "disto";
    public const string ERR_TEXT_NO_MECANIM_PARAM = "ParseEffectParam(text(null))",
        ERR_TEXT_NO_MECANIM_X = "ParseEffectParam(x=null)",
        ERR_TEXT_NO_MECANIM_Y = "ParseEffectParam(y=null)",
        ERR_TEXT_NO_MECANIM_Z = "ParseEffectParam(z=null)";
    /// <summary>
    /// These values don't feed the blend table below: Idle, for example, is registered there with
    /// 0.2, not with BLEND_IDLE_TIME.
    /// </summary>
    public const float BLEND_ANI_TIME = 0.1f,
        BLEND_IDLE_TIME = 0.1f,
        BLEND_RUN_TIME = 0.1f,
        BLEND_VEHICLE_TIME = 0.1f;

    /// <summary>
    /// Static fields are initialised from top to bottom, and Known writes to these four
    /// collections. They must therefore stay above the first hash field, or the class would fail to
    /// initialise with a null reference.
    /// </summary>
    static readonly Dictionary<string, int> mAnimHashNameList = [];
    static readonly Dictionary<int, string> _names = [];
    /// <summary>
    /// Hash 0 is what a failed name lookup returns. Its entry here lets that result pass through
    /// GetAnimHashBlendTime as 0 without a second error.
    /// </summary>
    static readonly Dictionary<int, float> mAnimHashBlendTimeList = new() { [0] = 0 };
    static readonly HashSet<int> mDicAttackAnim = [];

    /// <summary>
    /// The name is the key for lookups, and the state is what the animator calls it. They differ
    /// only where a state is given: "IdleBattle" is found by that name, but its hash comes from
    /// "Base Layer.Idle_Battle".
    /// </summary>
    static int Known(string name, float blend, string state = null, bool attack = false)
    {
        var hash = Animator.HashOf("Base Layer." + (state ?? name));
        // Add throws on a repeated name, which would make the whole class unusable, so each name
        // may be registered only once.
        mAnimHashNameList.Add(name, hash);
        // If two names lead to the same state, the first one registered keeps the hash's name and
        // blend time.
        _names.TryAdd(hash, name);
        mAnimHashBlendTimeList.TryAdd(hash, blend);
        if (attack)
            mDicAttackAnim.Add(hash);
        return hash;
    }

    /// <summary>
    /// Leaves the tables alone, so GetAnimHashName and GetAnimHashBlendTime know such a hash only
    /// if Known registered the same state. UI_GateIdle equals Idle and is answered as "Idle" with
    /// 0.2, but Win ends in an error.
    /// </summary>
    static int Plain(string state) => Animator.HashOf("Base Layer." + state);

    public static readonly int Idle = Known("Idle", 0.2f);
    public static readonly int Idle01 = Known("Idle01", 0.1f);
    public static readonly int IdleBattle = Known("IdleBattle", 0.2f, "Idle_Battle");
    public static readonly int Walk = Known("Walk", 0.1f),
        Run = Known("Run", 0.1f),
        BattleRun = Known("BattleRun", 0.1f),
        NFastRun = Known("NFastRun", 0.1f),
        FastRun = Known("FastRun", 0.1f);
    /// <summary>
    /// Hits and deaths blend in 0.01, far shorter than the 0.1 or 0.2 of most states, so that the
    /// reaction shows almost at once.
    /// </summary>
    public static readonly int Damage00 = Known("Damage00", 0.01f),
        Damage01 = Known("Damage01", 0.01f),
        Damage_Down = Known("Damage_Down", 0.01f),
        Death00 = Known("Death00", 0.01f),
        Death01 = Known("Death01", 0.01f),
        Death02 = Known("Death02", 0.01f),
        Death03 = Known("Death03", 0.01f),
        Death04 = Known("Death04", 0.01f);
    public static readonly int CC_Stun = Known("CC_Stun", 0.1f),
        CC_Paralyze = Known("CC_Paralyze", 0.1f, "CC_Paralysis");
    public static readonly int IdleAction = Known("IdleAction", 0.2f),
        Talk = Known("Talk", 0.2f),
        Gather = Known("Gather", 0.2f),
        Channel_Change = Known("Channel_Change", 0.2f);
    public static readonly int Jump = Known("Jump", 0.05f),
        BattleJump = Known("BattleJump", 0.05f);
    /// <summary>
    /// A blend time of 0 is a valid entry here. GetAnimHashBlendTime returns the same number for an
    /// unknown hash, and only the log tells the two apart.
    /// </summary>
    public static readonly int Spawn = Known("Spawn", 0);
    public static readonly int SelectChar = Known("SelectChar", 0.1f),
        SelectIdle = Known("SelectIdle", 0.1f),
        SelectAction = Known("SelectAction", 0.1f),
        StartAction = Known("StartAction", 0.1f),
        TurnLeft = Known("TurnLeft", 0.1f, "Turn_Left"),
        TurnRight = Known("TurnRight", 0.1f, "Turn_Right"),
        VehicleIdle = Known("VehicleIdle", 0.1f, "Vehicle_Idle"),
        VehicleRun = Known("VehicleRun", 0.1f, "Vehicle_Run"),
        VehicleFly = Known("VehicleFly", 0.1f, "Vehicle_Fly"),
        VehicleIdleAction = Known("VehicleIdleAction", 0.1f, "Vehicle_IdleAction");
    public static readonly int Attack00 = Known("Attack00", 0.2f, attack: true),
        Attack01 = Known("Attack01", 0.2f, attack: true),
        Attack02 = Known("Attack02", 0.2f, attack: true),
        Attack03 = Known("Attack03", 0.2f, attack: true),
        Attack04 = Known("Attack04", 0.2f, attack: true);
    /// <summary>
    /// The numbers have gaps, and a motion name must match an entry exactly. "Skill12" is found,
    /// but "Skill13" gives 0 and an error, so a new motion needs its own entry here, with the
    /// attack flag if it is to count as an attack.
    /// </summary>
    public static readonly int Skill00 = Known("Skill00", 0.1f, attack: true),
        Skill01 = Known("Skill01", 0.1f, attack: true),
        Skill02 = Known("Skill02", 0.1f, attack: true),
        Skill03 = Known("Skill03", 0.1f, attack: true),
        Skill04 = Known("Skill04", 0.1f, attack: true),
        Skill05 = Known("Skill05", 0.1f, attack: true),
        Skill06 = Known("Skill06", 0.1f, attack: true),
        Skill07 = Known("Skill07", 0.1f, attack: true),
        Skill08 = Known("Skill08", 0.1f, attack: true),
        Skill09 = Known("Skill09", 0.1f, attack: true),
        Skill10 = Known("Skill10", 0.1f, attack: true),
        Skill11 = Known("Skill11", 0.1f, attack: true),
        Skill12 = Known("Skill12", 0.1f, attack: true),
        Skill20 = Known("Skill20", 0.1f, attack: true),
        Skill21 = Known("Skill21", 0.1f, attack: true),
        Skill22 = Known("Skill22", 0.1f, attack: true),
        Skill30 = Known("Skill30", 0.1f, attack: true),
        Skill31 = Known("Skill31", 0.1f, attack: true),
        Skill32 = Known("Skill32", 0.1f, attack: true),
        Skill40 = Known("Skill40", 0.1f, attack: true),
        Skill41 = Known("Skill41", 0.1f, attack: true),
        Skill42 = Known("Skill42", 0.1f, attack: true),
        Skill90 = Known("Skill90", 0.1f, attack: true),
        Skill91 = Known("Skill91", 0.1f, attack: true),
        Skill92 = Known("Skill92", 0.1f, attack: true),
        Skill93 = Known("Skill93", 0.1f, attack: true),
        Skill94 = Known("Skill94", 0.1f, attack: true),
        Skill95 = Known("Skill95", 0.1f, attack: true),
        Skill00_01 = Known("Skill00_01", 0.1f, attack: true),
        Skill01_01 = Known("Skill01_01", 0.1f, attack: true),
        Skill02_01 = Known("Skill02_01", 0.1f, attack: true),
        Skill10_01 = Known("Skill10_01", 0.1f, attack: true),
        Skill11_01 = Known("Skill11_01", 0.1f, attack: true),
        Skill12_01 = Known("Skill12_01", 0.1f, attack: true),
        Skill20_01 = Known("Skill20_01", 0.1f, attack: true),
        Skill21_01 = Known("Skill21_01", 0.1f, attack: true),
        Skill22_01 = Known("Skill22_01", 0.1f, attack: true),
        Skill30_01 = Known("Skill30_01", 0.1f, attack: true),
        Skill31_01 = Known("Skill31_01", 0.1f, attack: true),
        Skill32_01 = Known("Skill32_01", 0.1f, attack: true),
        Skill40_01 = Known("Skill40_01", 0.1f, attack: true),
        Skill41_01 = Known("Skill41_01", 0.1f, attack: true),
        Skill42_01 = Known("Skill42_01", 0.1f, attack: true),
        Skill90_01 = Known("Skill90_01", 0.1f, attack: true),
        Skill91_01 = Known("Skill91_01", 0.1f, attack: true),
        Skill92_01 = Known("Skill92_01", 0.1f, attack: true),
        Skill93_01 = Known("Skill93_01", 0.1f, attack: true),
        Skill94_01 = Known("Skill94_01", 0.1f, attack: true),
        Skill95_01 = Known("Skill95_01", 0.1f, attack: true),
        Evade = Known("Evade", 0.1f, attack: true);
    /// <summary>
    /// Evade above carries the attack flag, but Evade_Back doesn't, so IsAttackAnimHash answers
    /// differently for the two.
    /// </summary>
    public static readonly int Evade_Back = Known("Evade_Back", 0.1f),
        Flight_Climb = Known("Flight_Climb", 0.1f),
        Flight_Descent = Known("Flight_Descent", 0.1f),
        Flight_Idle = Known("Flight_Idle", 0.1f),
        Flight_Landing = Known("Flight_Landing", 0.1f),
        Flight_Move = Known("Flight_Move", 0.1f),
        Flight_TakeOff = Known("Flight_TakeOff", 0.1f);
    public static readonly int SocialHello = Known("SocialHello", 0.2f),
        SocialFun = Known("SocialFun", 0.2f),
        SocialVictory = Known("SocialVictory", 0.2f),
        SocialFrustration = Known("SocialFrustration", 0.2f),
        SocialBeg = Known("SocialBeg", 0.2f),
        SocialCompliment = Known("SocialCompliment", 0.2f),
        SocialAnger = Known("SocialAnger", 0.2f),
        SocialSneer = Known("SocialSneer", 0.2f),
        SocialDance = Known("SocialDance", 0.2f),
        SocialFirework = Known("SocialFirework", 0.2f);

    // These states are never looked up by name, so they aren't registered.
    public static readonly int Empty = Animator.HashOf("Empty"),
        Win = Plain("Win"),
        Lose = Plain("Lose"),
        Falldown = Plain("Falldown"),
        FalldownIdle = Plain("Falldown_Idle"),
        UI_GateIdle = Plain("Idle"),
        UI_GateTalk = Plain("Talk01"),
        UI_Landing = Plain("Landing"),
        UI_Fly = Plain("Fly"),
        UI_Open = Plain("Open");

    /// <summary>
    /// A roll of 1 picks Damage01 and any other result Damage00. Damage_Down is never picked here.
    /// </summary>
    public static int GetRandomDamageAnimHash() => GUtilCore.Rand(0, 2) == 1 ? Damage01 : Damage00;

    public static string GetAnimHashName(int animHash)
    {
        // 0 stands for no animation, so it gets a readable name instead of an error.
        if (animHash == 0)
            return "0";
        if (_names.TryGetValue(animHash, out var name))
            return name;
        GUtilCore.Err_NoObj($"GetAnimHashName: 모르는 AnimHash(???):{animHash}");
        return "";
    }

    /// <summary>
    /// Searches all registered names, not just skills, so "Talk" works too. It expects the
    /// registered name, not the animator's state: "TurnLeft" is found, "Turn_Left" isn't.
    /// </summary>
    public static int GetSkillAnimHashByMotionName(string name)
    {
        // The check for null comes first because a dictionary throws on a null key.
        if (!string.IsNullOrEmpty(name) && mAnimHashNameList.TryGetValue(name, out var hash))
            return hash;
        GUtilCore.Err_NoObj($"GetSkillAnimHashByName : 모르는 애니이름(???):{name}");
        return 0;
    }

    public static float GetAnimHashBlendTime(int animHash)
    {
        if (mAnimHashBlendTimeList.TryGetValue(animHash, out var time))
            return time;
        // A hash missing here is missing among the names too, as Known fills both tables together.
        // The nested GetAnimHashName therefore logs its own error first and adds nothing to this
        // text.
        GUtilCore.Err_NoObj($"GetAnimHashBlendTime: 모르는 애니블렌딩시간(???):{animHash}{GetAnimHashName(animHash)}");
        return 0;
    }

    public static bool IsAttackAnimHash(int animHash) => mDicAttackAnim.Contains(animHash);
}
