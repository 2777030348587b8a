/*
 * Turns levels, class ids, stats and message types into sprite names and colours, and holds fixed
 * colour tags, colours and bundle keys. The lookups keep no state. Both level sprites take their
 * number from LevelBand, and both chat methods read one half of the pair from ChatLook, so a tag
 * and its colour stay together. MyPlayerRefreshCharModel is the exception: it returns nothing and
 * acts on my hero.
 */
namespace Vandor.Client;

// Colours, icons and asset names shared by windows and entities.
public static partial class ConstUtil
{
    // Colour tags for texts in labels.
    public const string BBC_COLOR_WHITE = "[ffffff]",
        BBC_COLOR_LIGHTGRAY = "[adb0b4]",
        BBC_COLOR_GRAY = "[51545b]",
        // For inactive entries that must stay readable on a dark background.
        BBC_COLOR_IDLE = "[8a909a]",
        BBC_COLOR_YELLOW = "[ffc100]",
        BBC_COLOR_RED = "[d80504]",
        BBC_COLOR_LIGHTRED = "[d05546]",
        BBC_COLOR_BLUE = "[01c8ff]",
        BBC_COLOR_GREEN = "[70f38d]",
        BBC_COLOR_PURPLE = "[cc2af5]",
        BBC_COLOR_ORANGE = "[dd7b03]",
        BBC_COLOR_SKY = "[73d1f7]",
        BBC_PVP_RED = "[d05546]",
        BBC_PVP_BLUE = "[42a3fe]",
        BBC_CHAT_SYSTEM = "[ff8639]",
        BBC_CHAT_GM = "[ff8639]",
        BBC_CHAT_PARTY = "[01c4f0]",
        BBC_CHAT_GUILD = "[3be94a]",
        BBC_CHAT_WORLD = "[e3c714]",
        BBC_CHAT_ZONE = "[ffffff]",
        BBC_CHAT_PERSON = "[b488ff]",
        BBC_BATTLE_POWER = "[efc29b]",
        BBC_COLOR_REAL_RED = "[ff0000]",
        BBC_COLOR_DIFFICULTY_0 = "[979797]",
        BBC_COLOR_DIFFICULTY_1 = "[ffffff]",
        BBC_COLOR_DIFFICULTY_2 = "[64f077]",
        BBC_COLOR_DIFFICULTY_3 = "[38cbfb]",
        BBC_COLOR_DIFFICULTY_4 = "[ed65fa]",
        BBC_COLOR_DIFFICULTY_5 = "[dd7b03]",
        BBC_COLOR_DIFFICULTY_6 = "[ffc529]",
        BBC_COLOR_DIFFICULTY_6_PLUS = "[f10303]",
        BBC_COLOR_DARK_YELLOW = "[e8d90e]";

    /// <summary>
    /// The chat colours equal their BBC_CHAT tags, for example [01c4f0] and (1, 196, 240). Other
    /// pairs with the same name can differ: BBC_COLOR_YELLOW is (255, 193, 0), but COLOR_YELLOW is
    /// (237, 216, 41). Changing one of a pair doesn't change the other.
    /// </summary>
    public static readonly Color COLOR_WHITE = Color.FromBytes(255, 255, 255),
        COLOR_LIGHTGRAY = Color.FromBytes(173, 176, 180),
        COLOR_GRAY = Color.FromBytes(81, 84, 90),
        COLOR_YELLOW = Color.FromBytes(237, 216, 41),
        COLOR_ORANGE = Color.FromBytes(255, 120, 0),
        COLOR_RED = Color.FromBytes(255, 0, 42),
        COLOR_LIGHTRED = Color.FromBytes(208, 85, 70),
        COLOR_BLUE = Color.FromBytes(0, 187, 255),
        COLOR_GREEN = Color.FromBytes(112, 243, 141),
        COLOR_PURPLE = Color.FromBytes(204, 42, 245),
        COLOR_BLACK = Color.FromBytes(0, 0, 0),
        COLOR_LIGHTGREEN = Color.FromBytes(4, 211, 18),
        COLOR_CHAT_GM = Color.FromBytes(255, 134, 57),
        COLOR_CHAT_PARTY = Color.FromBytes(1, 196, 240),
        COLOR_CHAT_GUILD = Color.FromBytes(59, 233, 74),
        COLOR_CHAT_WORLD = Color.FromBytes(227, 199, 20),
        COLOR_CHAT_ZONE = Color.FromBytes(255, 255, 255),
        COLOR_CHAT_PERSON = Color.FromBytes(180, 136, 255);

    /// <summary>
    /// The three bundle keys hold the same name, so renaming that bundle means changing all three.
    /// </summary>
    public const string KEY_BUNDLE_VFX_COMMON = "vfx_common",
        KEY_BUNDLE_ATTACK_COLLISION = "vfx_common",
        KEY_VFX_GUILDBUILDING_BUNDLE = "vfx_common",
        KEY_ASSET_ATTACK_COLLISION_BOX = "Common_Box",
        KEY_ASSET_ATTACK_COLLISION_CIRCLE_60 = "Common_Circle_60",
        KEY_ASSET_ATTACK_COLLISION_CIRCLE_90 = "Common_Circle_90",
        KEY_ASSET_ATTACK_COLLISION_CIRCLE_120 = "Common_Circle_120",
        KEY_ASSET_ATTACK_COLLISION_CIRCLE_150 = "Common_Circle_150",
        KEY_ASSET_ATTACK_COLLISION_CIRCLE_180 = "Common_Circle_180",
        KEY_ASSET_ATTACK_COLLISION_CIRCLE_240 = "Common_Circle_240",
        KEY_ASSET_ATTACK_COLLISION_CIRCLE_360 = "Common_Circle_360",
        KEY_VFX_COMMON_E_RETURN = "Common_E_Return",
        KEY_VFX_GUILDBUILDING_ALIVE = "Common_GuildBuilding_Alive01",
        ICON_GOLDBLUE_TOLEN_ATLAS = "ItemEquipMisc_Atlas",
        ICON_GOLDBLUE_TOLEN_SPRITE = "currency_goldbluetolen",
        NetObj_MarkRoot = "NetObj_MarkRoot";

    /// <summary>Seconds for which the marked area of a skill is shown.</summary>
    public const float KEY_BUNDLE_ATTACK_COLLISION_TIME = 2;
    public const float POLISH_AMPLIFICATION = 0.02f;

    /// <summary>Position outside of every zone.</summary>
    public static readonly Vector3 TEMP_SPAWN_POS = new(9999);

    // Sprite names by class id, rank, rank level and monster grade.
    public static readonly string[] lstSpriteClassName = [null, "00_spr_class_1", "00_spr_class_2", "00_spr_class_3", "00_spr_class_4"];
    /// <summary>
    /// The index is the rank itself, from 1 to 10; index 0 is null because no rank uses it. Rank 3
    /// gives "00_spr_rank_03_bg".
    /// </summary>
    public static readonly string[] lstRankClassBgName = [null, .. Enumerable.Range(1, 10).Select(rank => $"00_spr_rank_{rank:00}_bg")];
    /// <summary>
    /// Levels 0 to 3 share background 0, then each three levels share the next one: 4 to 6 give 1,
    /// 7 to 9 give 2, and 10 gives 3. Integer division does the grouping, as in (6 - 1) / 3 = 1.
    /// </summary>
    public static readonly string[] lstRankLevelBgName =
    [
        .. Enumerable.Range(0, 11).Select(level => "00_rank_level_bg_" + (level < 4 ? 0 : (level - 1) / 3)),
    ];
    /// <summary>
    /// Grade 0 has its own sprite and then pairs share one: grades 1 and 2 give 1, 3 and 4 give 2,
    /// and 5 gives 3.
    /// </summary>
    public static readonly string[] lstSprMonsterGrade = [.. Enumerable.Range(0, 6).Select(grade => "00_monster_grade_" + (grade + 1) / 2)];
    /// <summary>
    /// Large icons by class id. The order must match lstSpriteClassName, because GetCharClassIcon
    /// uses the same index for both.
    /// </summary>
    static readonly string[] ClassIcons = ["", "01_icon_slayer", "01_icon_wizard", "01_icon_berserker", "01_icon_ranger"];

    /// <summary>
    /// Bands of 300 levels, counted from 1: level 300 gives (300 - 1) / 300 + 1 = 1, and level 301
    /// gives 2. There is no upper limit, so each new band needs its own sprites.
    /// </summary>
    static int LevelBand(int iLevel) => (iLevel - 1) / 300 + 1;

    /// <summary>
    /// Builds the same names as lstRankClassBgName, with the band in place of the rank.
    /// </summary>
    public static string GetLevelIconSpriteName(int iLevel) => $"00_spr_rank_{LevelBand(iLevel):00}_bg";

    public static string GetLevelBarSpriteName(int iLevel) => $"00_spr_lvlabel_{LevelBand(iLevel):00}";

    /// <summary>
    /// The range check comes first, so an unknown class gives an empty name instead of the null at
    /// index 0 or an index error.
    /// </summary>
    public static string GetCharClassIcon(int classtype, bool bSmallIcon) =>
        classtype is < 1 or > 4 ? ""
        : bSmallIcon ? lstSpriteClassName[classtype]
        : ClassIcons[classtype];

    /// <summary>
    /// The three movement stats share one icon. A stat without an icon gives an empty name, which
    /// the caller must be ready for.
    /// </summary>
    public static string StatTypeToSpriteName(STAT_TYPE statType) =>
        statType switch
        {
            STAT_TYPE.Damage => "01_icon_damage",
            STAT_TYPE.AttackDelay => "01_icon_duration",
            STAT_TYPE.Armor => "01_icon_armor",
            STAT_TYPE.MaxHP => "01_icon_life",
            STAT_TYPE.MaxMP => "01_icon_mana",
            STAT_TYPE.MoveSpeed or STAT_TYPE.FixedMoveSpeed or STAT_TYPE.MoveSpeedRate => "01_icon_speed",
            STAT_TYPE.AttackSpeedRate => "01_icon_range",
            STAT_TYPE.ExpRate => "01_icon_exp_02",
            STAT_TYPE.GoldRate => "01_icon_gold_02",
            _ => "",
        };

    public static string GetChatBBCCode(MESSAGE_TYPE type) => ChatLook(type).Tag;

    public static Color GetChatColorByMessageType(MESSAGE_TYPE type) => ChatLook(type).Color;

    /// <summary>
    /// Each case returns a tag and a colour with the same RGB value. System messages use
    /// COLOR_CHAT_GM, which equals their tag [ff8639]. A new message type needs a case here, and
    /// then both public methods know it.
    /// </summary>
    static (string Tag, Color Color) ChatLook(MESSAGE_TYPE type)
    {
        switch (type)
        {
            case MESSAGE_TYPE.MESSAGE_SYSTEM:
                return (BBC_CHAT_SYSTEM, COLOR_CHAT_GM);
            case MESSAGE_TYPE.MESSAGE_WORLD:
                return (BBC_CHAT_WORLD, COLOR_CHAT_WORLD);
            case MESSAGE_TYPE.MESSAGE_ZONE:
                return (BBC_CHAT_ZONE, COLOR_CHAT_ZONE);
            case MESSAGE_TYPE.MESSAGE_PARTY:
                return (BBC_CHAT_PARTY, COLOR_CHAT_PARTY);
            case MESSAGE_TYPE.MESSAGE_GUILD:
                return (BBC_CHAT_GUILD, COLOR_CHAT_GUILD);
            case MESSAGE_TYPE.MESSAGE_PERSONAL:
                return (BBC_CHAT_PERSON, COLOR_CHAT_PERSON);
        }
        // Reached only by a type without a case. The message is still shown, in white, and the log
        // names the type on each lookup.
        GLog.LogWarning("등록되지 않은 메세지타입 - " + type);
        return (BBC_COLOR_WHITE, COLOR_WHITE);
    }

    /// <summary>Updates my hero's model after a change of equipment or costume.</summary>
    public static void MyPlayerRefreshCharModel()
    {
        // Does nothing while the test finds no current player.
        if (GetCurrentPlayer().Is(out var me))
            me.RefreshPlayerModelParts();
    }
}
