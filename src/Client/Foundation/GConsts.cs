/*
 * Holds fixed ids, limits and cooldowns, and turns text into enum values. Apart from
 * GetEntityTypeByString, which reads a number, the converters from text search it for names, with
 * upper and lower case as written. The first hit wins, so the order of the checks decides when a
 * text contains several names. Unknown names end as Unknown, None or ETC and not as an error.
 */
namespace Vandor.Client;

public static class GConsts
{
    public const string AgeAgreeKey = "AgeAgreeKey",
        TermsKey = "TermsKey";
    public const int SERVERGROUP_RECOMMEND_ID = 999;
    public const int MAX_SKILLGROUP = 5,
        MAX_SKILL_SLOT_BUTTON = 9;
    public const int SPECIAL_ITEM_ENCHANT_LEVEL = 30;
    public const float GLOBAL_POTION_COOLTIME = 5,
        GLOBAL_SKILL_COOLTIME = 1,
        GLOBAL_SKILLGROUPSWITCH_COOLTIME = 17;
    public const float GLOBAL_EVADE_COOLTIME = 5,
        GLOBAL_CHANGE_BATTLEIDLE_COOLTIME = 5;
    public const int ID_Zone_CrystalMine = 290,
        ID_Zone_PetRace = 300;
    public const int GOODS_ID_EXCLUDE_PCSTYLE = 120000180;
    /// <summary>
    /// The ids are the number in ePlayerClassId times 100: Wizard, 2, has 200 here and 200 + 99 =
    /// 299 for evading.
    /// </summary>
    public const int SKILL_ID_NORMALATTACK_SLAYER = 100,
        SKILL_ID_NORMALATTACK_WIZARD = 200,
        SKILL_ID_NORMALATTACK_BERSERKER = 300,
        SKILL_ID_NORMALATTACK_RANGER = 400;
    public const int SKILL_ID_EVADE_SLAYER = 199,
        SKILL_ID_EVADE_WIZARD = 299,
        SKILL_ID_EVADE_BERSERKER = 399,
        SKILL_ID_EVADE_RANGER = 499;
    public const int ITEM_ID_QUEST_PASS_TICKET = 135;
    /// <summary>
    /// The last digit is the number in ePlayerClassId, here and in the siege wings below.
    /// </summary>
    public const int ITEM_ID_HERO_WING_SLAYER = 1300271,
        ITEM_ID_HERO_WING_WIZARD = 1300272,
        ITEM_ID_HERO_WING_BERSERKER = 1300273,
        ITEM_ID_HERO_WING_RANGER = 1300274;
    public const int ITEM_ID_SIEGE_WING_SLAYER = 1300371,
        ITEM_ID_SIEGE_WING_WIZARD = 1300372,
        ITEM_ID_SIEGE_WING_BERSERKER = 1300373,
        ITEM_ID_SIEGE_WING_RANGER = 1300374;
    public const int UISUBCATEGORY_ID_DAILY = 100,
        UISUBCATEGORY_ID_WEEKLY = 101,
        UISUBCATEGORY_ID_MONTHLY = 102;
}

/// <summary>Converts names from data files to enum values.</summary>
public static class GameTypeConverter
{
    static readonly string[] Classes = ["Slayer", "Wizard", "Berserker", "Ranger"];

    public static ePlayerClassId GetPlayerClassIdByString(string classType) => (ePlayerClassId)GetPlayerEntityIdByString(classType);

    /// <summary>
    /// FindIndex returns -1 without a match, which the + 1 turns into 0, Unknown. "Wizard" is at
    /// index 1 and gives 2.
    /// </summary>
    public static int GetPlayerEntityIdByString(string classType) => Array.FindIndex(Classes, classType.Contains) + 1;

    /// <summary>
    /// Text that is not a number makes int.Parse throw. Numbers outside the range from NPC to
    /// FieldBox, both included, become None.
    /// </summary>
    public static eEntityType GetEntityTypeByString(string type) =>
        (eEntityType)int.Parse(type) is var kind and >= eEntityType.NPC and <= eEntityType.FieldBox ? kind : eEntityType.None;

    /// <summary>
    /// ToString would write an undefined value as a number, so 42 is caught first and gives "None".
    /// </summary>
    public static string GetAnimEntityType(eAnimEntityType type) => Enum.IsDefined(type) ? type.ToString() : "None";

    public static MecanimEventParamTypes GetMecanimEventParamTypesByString(string typeString)
    {
        foreach (
            var type in (ReadOnlySpan<MecanimEventParamTypes>)
                [MecanimEventParamTypes.Int32, MecanimEventParamTypes.Float, MecanimEventParamTypes.String, MecanimEventParamTypes.Boolean]
        )
            if (typeString.Contains(type.ToString()))
                return type;
        return MecanimEventParamTypes.None;
    }

    public static eAnimEntityType GetAnimEntityTypeByString(string typeString)
    {
        if (string.IsNullOrEmpty(typeString))
            return eAnimEntityType.None;
        // These names win over the checks below, so a text with both "NPC" and "Boss" gives NPC.
        foreach (
            var plain in (ReadOnlySpan<eAnimEntityType>)
                [eAnimEntityType.Player, eAnimEntityType.NPC, eAnimEntityType.Pet, eAnimEntityType.Vehicle]
        )
            if (typeString.Contains(plain.ToString()))
                return plain;
        // Chooses the family first and the rank after it, so "BossMob" gives BossMob. "Mob" alone
        // has no rank and "Boss" alone no family, so both give ETC.
        var (boss, normal) =
            typeString.Contains("Changeform") ? (eAnimEntityType.ChangeformBoss, eAnimEntityType.ChangeformNormal)
            : typeString.Contains("Mob") ? (eAnimEntityType.BossMob, eAnimEntityType.NormalMob)
            : (eAnimEntityType.ETC, eAnimEntityType.ETC);
        return typeString.Contains("Boss") ? boss
            : typeString.Contains("Normal") ? normal
            : eAnimEntityType.ETC;
    }
}
