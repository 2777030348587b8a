/*
 * Names the numbers by which the client tells kinds, states, slots, tabs and modes apart. A member
 * without a number of its own gets one more than the member before it, so inserting, deleting or
 * sorting members renumbers those that follow, up to the next explicit number. Where None is 0, an
 * unset field reads as None; where None is missing, or is -1 or 255, check what zero stands for
 * before relying on a default. Enums that share member names may number them differently, so a
 * cast between two of them holds only for members whose numbers agree.
 */
namespace Vandor.Client;

// What several features share; whatever belongs to one stands in its file. The numbers are those of the tables and the servers.

public enum eActionType
{
    None,
    Rolling_Normal,
    Rolling_WorldNotify,
}

public enum eActiveSkillCategoryType
{
    None,
    BasicAttack,
    Primary,
    Secondary,
    Defensive,
    Trait,
    Ultimate,
    Pet,
    PotionAction,
}

/// <summary>
/// Being hit or controlled is a state of its own here. eCCType has other numbers for the same
/// words, such as 6 for Freeze against 10 here, so convert by name and not by cast.
/// </summary>
public enum eAIEntityState
{
    None,
    Born,
    Spawn,
    Idle,
    Move,
    Die,
    Damaged,
    Falldown,
    CC_Stun,
    CC_Paralyze,
    Freeze,
    Drama,
    Attack,
    Gather,
    CommonAction,
    ChangeChannel,
    Flying,
}

/// <summary>
/// Plain choices that exclude each other, not bits: CENTER_LEFT is 1 here but 8 in eMainUIPartFlag.
/// </summary>
public enum eAnchorType
{
    None,
    CENTER_LEFT,
    CENTER_RIGHT,
    BOTTOM_CENTER,
}

/// <summary>
/// GameTypeConverter looks for the names Player, NPC, Pet and Vehicle in text, so renaming one of
/// them changes which text is recognised.
/// </summary>
public enum eAnimEntityType
{
    None,
    Player,
    NPC,
    Pet,
    Vehicle,
    BossMob,
    NormalMob,
    ChangeformBoss,
    ChangeformNormal,
    ETC,
}

public enum eAutoCommandType
{
    None,
    Move,
    Action,
    Battle,
    GoToAllKill,
}

public enum eAutoMode
{
    None,
    Quest,
    DungeonQuest,
    War,
    Journey,
    AttackOnece,
    RepeatNormalAttack,
}

public enum eAutoTargetType
{
    None,
    TouchFocus,
    Search,
}

public enum eBannerVoteType
{
    None,
    Dungeon,
    GuildRaid,
    InviteParty,
    InviteGuild,
    InviteDuel,
}

public enum eBlacksmithTabType2
{
    None,
    Enchant,
    ChangeStatus,
    Gem,
    Upgrade,
    Craft,
    UnBelong,
    EquipmentExchange,
    /// <summary>
    /// Starts a second run, from 10 to Tab_EnchantMagic at 21. The run above stops at 7, so two
    /// members can be added there without touching the Tab_ numbers.
    /// </summary>
    Tab_LevelUp = 10,
    Tab_Enchant,
    Tab_OptionReroll,
    Tab_Repair,
    Tab_GemAddSocket,
    Tab_GemSocketChange,
    Tab_GemLeveUp,
    Tab_GemCompose,
    Tab_EquipmentUpgrade,
    Tab_EquipmentCompose,
    Tab_EquipmentExchange,
    Tab_EnchantMagic,
}

/// <summary>
/// Max is a member like the others here and not an end mark. As the first one it is 0, the value of
/// an unset field.
/// </summary>
public enum eBtnType
{
    Max,
    Min,
    Clear,
    Delete,
}

public enum eBuildingState
{
    None,
    BuildNotPossible,
    BuildPossible,
    Build,
    Fix,
    BuildAndFix,
    MaxLevel,
}

public enum eCCType
{
    None,
    Hold,
    Paralyze,
    Stun,
    Damaged,
    Falldown,
    Freeze,
}

/// <summary>
/// NonBattle is 0 and so takes the place of None in an unset field.
/// </summary>
public enum eChangeformAttackRangeType
{
    NonBattle,
    Melee,
    Range,
}

public enum eChangeformMarketCategory
{
    None,
    HeroChange,
    Monster,
    NPC,
    /// <summary>
    /// Takes 4, which is Max in eChangeformType. The members before it have the same numbers in
    /// both enums, so a cast holds only for 0 to 3.
    /// </summary>
    GrownMaterial,
    Max,
}

public enum eChangeformType
{
    None,
    HeroChange,
    Monster,
    NPC,
    Max,
}

public enum eChangeStatusType
{
    None,
    OptionReroll,
    Repair,
    MagicEnhance,
}

public enum eCollectionType
{
    None,
    Wing,
    Costume,
    Mount,
    Pet,
    Changeform,
}

public enum eCommonActionType
{
    None,
    GatherBegin,
    GatherEnd,
    /// <summary>
    /// The social actions run from 100 to SocialFirework at 109. Gather actions can be added from 3
    /// on without moving them, and a test for &gt;= SocialHello picks out the social ones.
    /// </summary>
    SocialHello = 100,
    SocialFun,
    SocialVictory,
    SocialFrustration,
    SocialBeg,
    SocialCompliment,
    SocialAnger,
    SocialSneer,
    SocialDance,
    SocialFirework,
}

public enum eCompletedEventType
{
    None,
    RemoveBlock,
    ContinueMission,
    CutScene,
    DungeonClear,
    CustomEvent,
}

public enum eConsumableType
{
    None,
    Experence,
    RankUp,
    ItemSlot,
    SkillSlot,
    AlignmentPoint,
    Reputation,
    GuildExperence,
    InitialSkillLevel,
    PotionSlot,
    SkillSwitchGroupSlot,
    RenameCharacter,
}

/// <summary>
/// Weapon to Boots have the numbers 1 to 5 as in eEquipmentType, but 6 is Wing here and Necklace
/// there. Max is 7, so an array of that length can be indexed by slot, with index 0 for None.
/// </summary>
public enum eCostumeEquipSlotType
{
    None,
    Weapon,
    Helm,
    BodyArmor,
    Gloves,
    Boots,
    Wing,
    Max,
}

public enum eCraftCategoryType
{
    None,
    Orb,
    Consumable,
    Material,
    Exchange,
    Guild,
    Equipment,
    Collection,
    Max,
}

public enum eCraftType
{
    None,
    Craft,
    QualityUp,
    TierUp,
    Guild,
}

public enum eCreateType
{
    None,
    MainMenu,
    SubTab,
    Objective,
    /// <summary>
    /// The dungeon tabs run from 800 to 803, apart from the kinds 1 to 3 above, which can grow
    /// without moving them.
    /// </summary>
    DungeonTab_Scenario = 800,
    DungeonTab_Daily,
    DungeonTab_Infinity,
    DungeonTab_Raid,
}

/// <summary>
/// Holds protections and a penalty beside the control effects, so it doesn't line up with eCCType:
/// Stun is 7 here and 3 there, Freeze 8 here and 6 there.
/// </summary>
public enum eCrowdControlType
{
    None,
    BountyPenalty,
    RobPrevent,
    PKDefense,
    NoDeath,
    Hold,
    Paralyze,
    Stun,
    Freeze,
    Untouchable,
}

/// <summary>
/// Ordered from near to far, with NoCull last. GTags has a tag for each step except Near.
/// </summary>
public enum eCullDistanceType
{
    Near,
    Mid,
    Far,
    Far2,
    NoCull,
}

/// <summary>
/// Counts 0, 1, 2 and is no set of bits, so members can't be combined: Renderer | Collider would
/// just be Collider.
/// </summary>
public enum eCullType
{
    Renderer,
    Collider,
    Particle,
}

public enum eCurrencyType
{
    None,
    Currency_Gold,
    Currency_BlueTolen,
    Currency_GoldTolen,
    Currency_Aether,
    Currency_Shop_Mileage,
    Currency_Friend_Point,
    Currency_Bounty_Coin,
    Currency_Guild_Coin,
    /// <summary>
    /// Skips 9, which is DarkAether in eGoodsType. There 10 and 11 are called BountyHunter and
    /// Renegade.
    /// </summary>
    Currency_Lawful_Coin = 10,
    Currency_Chaotic_Coin,
    /// <summary>
    /// Skips 12, which is GuildGold in eGoodsType. With this gap, 13 to 16 carry the same names in
    /// both enums.
    /// </summary>
    Currency_MysticShard = 13,
    Currency_MysticDust,
    Currency_ContentsCoin,
    Currency_MagicCoin,
}

public enum eDamageHUDType
{
    /// <summary>
    /// At -1 it leaves 0 to Normal, so MAX, 6, is the number of real kinds and the length of a
    /// table indexed by them.
    /// </summary>
    None = -1,
    Normal,
    Miss,
    Critical,
    Hp,
    Mp,
    PKDefense,
    MAX,
}

public enum eDevicePlatformType
{
    AndroidDevice,
    IPhoneDevice,
    PC,
}

/// <summary>
/// Pet is 1 here and 4 in eCollectionType, ChangeForm 2 here and 5 there. Of the real targets only
/// Mount, 3, has the same number in both.
/// </summary>
public enum eDispatchTargetType
{
    None,
    Pet,
    ChangeForm,
    Mount,
}

public enum eDungeonCategoryType
{
    None,
    Dungeon,
    DailyDungeon,
    InfinityTower,
    Raid,
    EliteDungeon,
    SpecialDungeon,
}

public enum eEffectResourceType
{
    None,
    VFX,
    SFX,
    Shader,
    Camera,
    UI,
}

public enum eEnchantType
{
    None,
    LevelUp,
    Enchant,
}

/// <summary>
/// The ten real types run from Weapon, 1, to Belt, 10, and Max is 11. Slots are numbered
/// differently: Weapon is 9 in eEquipSlotID.
/// </summary>
public enum eEquipmentType
{
    None,
    Weapon,
    Helm,
    Armor,
    Gloves,
    Boots,
    Necklace,
    Ring,
    Bracelet,
    Earring,
    Belt,
    Max,
}

public enum eEquipSlotID
{
    /// <summary>
    /// An unset slot field reads as Head, 0, so None has to be assigned explicitly. MaxCount is 13,
    /// the number of slots from Head to Pet.
    /// </summary>
    None = -1,
    Head,
    Body,
    Hand,
    Feet,
    Necklace,
    Ring,
    Quick0,
    Quick1,
    Costume,
    Weapon,
    Wing,
    Ride,
    Pet,
    MaxCount,
}

public enum eEquipSortType
{
    None,
    Quality,
    BattlePower,
    Level,
}

public enum eErrorType
{
    None,
    Already_Created_Thread,
    Invalid_File_Size,
    Exception,
}

public enum eFadePivotMode
{
    None,
    ToZero,
    ToOne,
}

public enum eGameGradeSlotType
{
    None,
    Grade00,
    Grade01,
}

public enum eGoodsDiscountType
{
    LimitedDiscount,
    MonthlyDiscount,
    WeeklyDiscount,
}

/// <summary>
/// The numbers 1 to 8 and 13 to 16 match eCurrencyType, which has no names for 9 and 12. New goods
/// go just before MAX, now 17, which then moves up by one.
/// </summary>
public enum eGoodsType
{
    None,
    Gold,
    BlueTolen,
    GoldTolen,
    Aether,
    Mileage,
    FriendPoint,
    BountyCoin,
    GuildCoin,
    DarkAether,
    BountyHunter,
    Renegade,
    GuildGold,
    MysticShard,
    MysticDust,
    ContentsCoin,
    MagicCoin,
    MAX,
}

/// <summary>
/// Has no None: an unset condition reads as GuildLevel.
/// </summary>
public enum eGuildBuildUpConditionType
{
    GuildLevel,
    GuildHallLevel,
    GuildGuardianTowerLevel,
    GuildBarrackLevel,
    GuildBankLevel,
    GuildGoldFoundryLevel,
    GuildAetherRefineryLevel,
    GuildWorkshopLevel,
    GuildTradingPostLevel,
}

public enum eGuildHaildomCategory
{
    None,
    Attack,
    Defence,
    Survive,
    Skill,
}

public enum eGuildHaildomType
{
    None,
    Ancient,
    Enhance,
}

public enum eGuildMarkType
{
    None,
    MainMark,
    Pattern,
    Decoration,
    NationalFlag,
}

public enum eGuildUnlockContentsType
{
    None,
    GuildPersonalMission,
    GuildCooperativeMission,
    GuildCraft,
}

public enum eHasStateType
{
    None,
    HasState,
    NonState,
}

public enum eIconType
{
    None,
    Hero,
    Unbeatable,
}

public enum eInstanceType
{
    None,
    Dungeon,
    DailyDungeon,
    InfinityTower,
    Raid,
    Arena,
    BattleField,
    Raid_Guild,
    Duel,
    /// <summary>
    /// Skips 9. Dungeon to Raid above are 1 to 4 as in eDungeonCategoryType, but EliteDungeon is 12
    /// here and 5 there, so a cast between the two stops working after Raid.
    /// </summary>
    GuildFort = 10,
    GuildFort_Pillage,
    EliteDungeon,
    EliteCrystalMine,
    BossWave,
    BattleField_Dominion,
    BattleField_Siege,
}

public enum eInvenTabType
{
    None,
    Equipment,
    Gem,
    Orb,
    Consumable,
    Other,
    Duration,
    Max,
}

public enum eInvitePool
{
    Friend,
    Guild,
}

public enum eItemChangeType
{
    None,
    Collection_LevelUp,
    Equip_LevelUp,
    Equip_Enchant,
    Equip_OptionChange,
    Equip_Repair,
    Equip_AddGemSlot,
    Equip_ChangeGemSlot,
    Equip_EquipGem,
    Costume_Magic,
}

/// <summary>
/// Ordered from worst to best, so qualities can be compared with &lt; and &gt;. An unset field
/// reads as Poor, 0, and Max, 7, is the number of qualities.
/// </summary>
public enum eItemQualityType
{
    Poor,
    Common,
    Uncommon,
    Rare,
    Epic,
    Legendary,
    Mythic,
    Max,
}

public enum eItemType
{
    None,
    Currency,
    Token,
    Consumable,
    AntiqueEquipment,
    CollectionItem,
    Orb,
    Potion,
    Elixir,
    SkillBook,
    QuestStarter,
    Material,
    LootBox,
    Costume,
    Equipment,
    Gem,
    Mount,
    Pet,
    Changeform,
    Wing,
}

/// <summary>
/// The digits in a name are not its value: Skill03 is 2 here and 3 in eJoyBtnAct. Go from one enum
/// to the other by name; Skill00 to Skill02 and Skill05 have no axis.
/// </summary>
public enum eJoyAxisAct
{
    CamRotX,
    CamRotY,
    Skill03,
    Skill04,
    Skill06,
    Skill07,
    Skill08,
    Skill09,
}

/// <summary>
/// Here the digits and the values agree: Skill00 to Skill09 are 0 to 9.
/// </summary>
public enum eJoyBtnAct
{
    Skill00,
    Skill01,
    Skill02,
    Skill03,
    Skill04,
    Skill05,
    Skill06,
    Skill07,
    Skill08,
    Skill09,
    SkillEvade,
    Jump,
    Mount,
    Minimap,
    ESC,
}

public enum eKeyslotType
{
    None,
    Key1,
}

/// <summary>
/// The numbers have wide gaps, so go through the members with Enum.GetValues and not by counting
/// up.
/// </summary>
public enum eLanguage
{
    ko,
    en,
    ar = 4,
    de = 37,
    es = 61,
    et = 82,
    fa = 86,
    /// <summary>
    /// This is 87, one above fa. The next member, fi, has no number of its own and gets 88 from
    /// here, so moving or deleting End changes fi.
    /// </summary>
    End,
    fi,
    fr = 92,
    hi = 105,
    id = 114,
    it = 118,
    ja = 121,
    ms = 146,
    pt = 165,
    ru = 174,
    sv = 198,
    th = 209,
    tl = 211,
    tr = 215,
    vi = 227,
    zh_cn = 232,
    zh_tw = 236,
    km = 238,
}

public enum eLOADING_TYPE
{
    GAMEZONE_SCENE,
    INGAME_SUBMAP,
    MOVIE_SCENE,
    CHANGE_SCENE,
}

public enum eLoadType
{
    Normal,
    PreLoad,
    End,
}

public enum eLoopType
{
    One,
    InLoop,
}

public enum eMainUI_BtnGridType
{
    None,
    GM_Note,
    FieldBoss,
    Search_Dungeon,
    Wanted,
    Guild_Raid,
    Guild_War,
    Elite_Crystal,
    RewardableMission,
    Advertise,
    PetRace,
    Party,
}

public enum eMainUICloseType
{
    Init,
    Menu,
    CutScene,
    Dialog,
    ScreenShot,
}

/// <summary>
/// Each part is one bit, so parts combine with |: TOP_LEFT | TOP_RIGHT is 1 + 4 = 5. As there is no
/// Flags attribute, ToString writes such a mix as a number.
/// </summary>
public enum eMainUIPartFlag
{
    NONE,
    TOP_LEFT,
    TOP_CENTER,
    TOP_RIGHT = 4,
    CENTER_LEFT = 8,
    CENTER = 16,
    CENTER_RIGHT = 32,
    BOTTOM_LEFT = 64,
    BOTTOM_CENTER = 128,
    BOTTOM_RIGHT = 256,
    /// <summary>
    /// The sum of the nine bits from 1 to 256. A tenth part would take 512 and raise this to 1023.
    /// </summary>
    ALL = 511,
}

public enum eMasteryStatCategodyType
{
    None,
    BasicBattle,
    CriticalHit,
    SkillnPvP,
}

public enum eMaterialType
{
    Main,
    Sub,
}

public enum eMenuType
{
    None,
    Character,
    Skill,
    Inventory,
    Blacksmith,
    Collection,
    Quest,
    Market,
    Dungeon,
    PvP,
    Guild,
    Event,
    Ranking,
    Setting,
    Shop,
    MiniMap,
    WyvernMap,
    GuildRaid,
    GuildHalidom,
    GuildCraft,
    GuildWar,
    PetRace,
    Storage,
    TCoinShop,
}

public enum eMinimapIconType
{
    None,
    Region,
    Zone,
    Channel,
    Me,
    Party,
    PK,
    NPC,
    Monster,
    Gather,
    Portal,
    Quest,
    QuestTrigger,
    GuildWar_User,
    GuildWar_Building,
}

public enum eMissionCategoryType
{
    None,
    Achievement,
    DailyMission,
    CommonReward,
    Miscellaneous,
    GuildPersonalMission,
    GuildCooperativeMission,
    RankingCalculation,
    PurchasedMission,
}

public enum eMissionMobSpawnType
{
    None,
    EachSpawn,
    AfterPhaseDeath,
}

public enum eMissionObjectiveType
{
    None,
    Daily,
    Weekly,
    Period,
    Complete,
    Fail,
}

/// <summary>
/// Has the same names and numbers as eMissionObjectiveType, but to the compiler they are different
/// types, so passing one for the other needs a cast.
/// </summary>
public enum eMissionResetType
{
    None,
    Daily,
    Weekly,
    Period,
    Complete,
    Fail,
}

/// <summary>
/// Complete is 3 and Fail is 4, one lower than in eMissionObjectiveType and eMissionResetType.
/// </summary>
public enum eMissionState
{
    NONE,
    Ready,
    Playing,
    Complete,
    Fail,
}

public enum eMissionSubCategoryType
{
    None,
    General,
    Craft,
    Collection,
    Quest,
    Zone,
    PVP,
    Other,
}

public enum eMissionType
{
    None,
    KillAll,
    KillLimit,
    KillTarget,
    TimeOut,
}

public enum eMonsterGradeType
{
    /// <summary>
    /// Starts at 1, so an unset grade, 0, has no name and equals no member.
    /// </summary>
    Normal = 1,
    Elite,
    Rare,
    Boss,
    EliteBoss,
    UberBoss,
}

public enum eMotionMoveType
{
    None,
    Target,
    Fixed,
    Input,
}

public enum eMotionRotationType
{
    None,
    Target,
    Camera,
}

/// <summary>
/// None is 255 as in eNetObjectType, though this enum is an int. An unset field reads as Monster.
/// </summary>
public enum eNetObjectMonsterType
{
    Monster,
    BuldingMonster,
    None = 255,
}

/// <summary>
/// Fits in one byte, whose highest value, 255, is None. New kinds go after GuildBulding, 10. An
/// unset field reads as MyPlayerCharacter, so None has to be assigned explicitly.
/// </summary>
public enum eNetObjectType : byte
{
    MyPlayerCharacter,
    OtherPlayerCharacter,
    NPC,
    Monster,
    Bot,
    Portal,
    Gathering,
    Pet,
    DynamicVolume,
    QuestTrigger,
    GuildBulding,
    None = 255,
}

public enum eNotifyType
{
    None,
    QUEST_COMPLETE,
    RANK_UP,
    LEVEL_UP,
    MASTERY_LEVEL_UP,
    NEW_COLLECTION,
    NEW_SKILL,
    NEW_UI,
    ACHIEVEMENT,
    FRIEND_POINT,
    NOTIFY_MSG,
    MISSION_MSG,
    ROLLING_MSG,
    SYSTEM_MSG,
    HUD_EXP,
    HUD_GOLD,
    HUD_ITEM,
    BANNER_MONEY_CANCEL_OK,
    BANNER_CANCEL_OK,
    BANNER_OK,
    BANNER_NOT_BTN,
    BATTLE_MSG,
    PK_MSG,
    ZONE,
    /// <summary>
    /// Takes 24. Placed beside ROLLING_MSG, 12, it would shift each number from SYSTEM_MSG on.
    /// </summary>
    ROLLING_MSG_BOTTOM,
}

public enum ePartyPosition
{
    None,
    PartyLeader,
    Participant,
}

public enum ePCControlType
{
    Normal,
    Expert,
}

/// <summary>
/// Up to Min_60 the values are the seconds that the names tell: Min_5 is 5 * 60 = 300. Sec_1 to
/// Sec_5 get 1 to 5 merely by counting on from None, so nothing may be inserted among them.
/// </summary>
public enum ePetRaceNotice
{
    None,
    Sec_1,
    Sec_2,
    Sec_3,
    Sec_4,
    Sec_5,
    Min_1 = 60,
    Min_2 = 120,
    Min_5 = 300,
    Min_10 = 600,
    Min_30 = 1800,
    Min_60 = 3600,
    /// <summary>
    /// Its name gives no time. It lies above the 3600 of Min_60, so code that treats the values as
    /// seconds has to leave it out.
    /// </summary>
    START = 10000,
}

public enum ePetStatSubType
{
    None,
    Exp,
    Gold,
}

public enum ePetType
{
    None,
    Offensive,
    Defensive,
    Support,
}

public enum ePKRuleType
{
    Safety,
    Common,
    Contest,
    Instance,
    FreePK,
}

/// <summary>
/// GameTypeConverter casts the index in its Classes array plus 1 to this enum, so Slayer to Ranger
/// must keep the order of that array.
/// </summary>
public enum ePlayerClassId
{
    Unknown,
    Slayer,
    Wizard,
    Berserker,
    Ranger,
    Max,
}

public enum ePotionType
{
    None,
    HP,
    MP,
}

public enum eQuestObjectiveType
{
    None,
    KillMonster,
    TalkToNPC,
    GatherObject,
    GoToPosition,
    GetItem,
    UseItem,
    EnterDugeon,
    ClearDugeon,
    ChainRedov,
    Movie,
    EnchantItem,
    OptionEnchantItem,
    OptionReassingn,
    RegisterSkill,
    BoardWyvern,
    Changeform,
}

public enum eRaceEventType
{
    None,
    Run,
    Falldown,
}

public enum eScreenMaskVisualType
{
    None,
    DarkScreen,
}

public enum eScrollType
{
    Down,
    Up,
}

public enum eShoopGoodsBuildType
{
    Global,
    RIR,
    DUD,
}

public enum eShoopIdType
{
    None,
    Home,
    Equipment,
    Collection,
    Consumable,
    Material,
    Special,
    Costume,
    Max,
}

public enum eShowWebview
{
    None,
    ShowShopItem,
    End,
}

public enum eSkillSlotButtonType
{
    None,
    Attack,
    Skill,
}

public enum eSpawnPoolType
{
    UI_EntityHUD,
    UI_DamageHUD,
    UI_SliderHUD,
    UI_TargetMark,
    UI_QuestMark,
    UI_GatherMark,
    UI_DialogMark,
    UI_BufferHUD,
    UI_HuntItemNotify,
    UI_UIItemNotify,
    UI_PetRaceRankHUD,
}

public enum eStatKind
{
    None,
    Title,
    Stat,
    GemStat,
    Descriptions,
}

public enum eStorageInventoryCategoryDepth
{
    Root,
    MainTab,
    SubTab,
    DropBox,
    /// <summary>
    /// Is no level below DropBox, 3; at 99 it stays out of a walk that counts the depths up from
    /// Root.
    /// </summary>
    Filter = 99,
}

public enum eSubQuestCategoryType
{
    None,
    RankUp,
    Important,
    Elite,
    Daily,
    Repeat,
}

public enum eSubQuestTabType
{
    None,
    Ongoing,
    Acceptability,
}

public enum eTestBroadCastType
{
    None,
    Mount,
    ChangeForm,
}

public enum eTutorialType
{
    None,
    Common,
    Help,
}

public enum eUpgradeType
{
    None,
    Upgrade,
    Compose,
}

public enum eVFXObjType
{
    None,
    VFXObj_Visual,
    VFXObj_Buff,
    VFXObj_Ability,
    VFXObj_Enchant,
    VFXObj_Collection,
    VFXObj_HPState,
}

public enum eVolumeType
{
    Box,
    Sphere,
}

/// <summary>
/// Shares names with eInstanceType but hardly the numbers: Raid is 7 here and 4 there, BossWave 17
/// here and 14 there.
/// </summary>
public enum eZoneUIType
{
    None,
    Dungeon,
    GoldenMauntain,
    Training,
    Abyss,
    BaturanGather,
    InfinityTower,
    Raid,
    Arena,
    BattleField,
    GuildFort,
    EliteDungeon,
    /// <summary>
    /// Skips 12, so one member can follow EliteDungeon without moving Duel.
    /// </summary>
    Duel = 13,
    GuildWar,
    EliteCrystalMine,
    EliteDesertIsland,
    BossWave,
    EliteMountainsInWinter,
    EliteChristmas,
    PetRace,
}
