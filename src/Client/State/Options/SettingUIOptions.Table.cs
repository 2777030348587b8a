/*
 * Holds the player's settings in static fields that other code can read directly, while All wraps
 * the same fields by reflection so that loops can load, save and reset them. LoadOptionInfo takes
 * each default, puts a valid stored value over it, applies the result with SetValue and writes it
 * to the field. SaveOptionInfo later writes back just the options that loading has registered, so
 * loading must come first. A new option needs a unique key, a public field marked with that key
 * and placed above All, and normally a row of the same name in the settings table.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>The player's options, each a public field with the key under which it is stored. A row of the settings table gives the default,
/// and <see cref="SettingUIWnd_Base.SetInfo_Option"/> shows the option in the settings window.</summary>
public static partial class SettingUIOptions
{
    /// <summary>
    /// Has no option field: LoadOptionInfo compares the number stored here with _gameOptionVer. If
    /// they differ, it ignores the stored options and starts from the defaults, so raising
    /// _gameOptionVer discards what players have chosen.
    /// </summary>
    public const string GAMEOPTION_VERSION = "set_gameoption_version";
    /// <summary>
    /// A key has two uses: it names the stored value and it finds the row with the default, by
    /// exact text. Changing the text loses the player's choice and, unless the row is renamed too,
    /// the default. Two fields with the same key would make ByKey throw.
    /// </summary>
    public const string GAMEPLAY_AUTO_POWERSAVE = "Setting_AutoPowerSave";
    public const string GAMEPLAY_AUTO_POWERSAVETIME = "Setting_AutoPowerSaveTime";
    public const string GAMEPLAY_HP_POTION_RATE = "Setting_HPPotionAutoUseRate";
    public const string GAMEPLAY_MANA_POTION_RATE = "Setting_MPPotionAutoUseRate";
    public const string GAMEPLAY_HP_POTION_REGISTER = "Setting_HPPotionAutoRegisterType";
    public const string GAMEPLAY_MANA_POTION_REGISTER = "Setting_MPPotionAutoRegisterType";
    public const string GAMEPLAY_AUTO_SUB_QUEST = "Setting_AutoQuestProgress";
    public const string GAMEPLAY_BATTLE_RANGE_AUTO = "Setting_DetectRange";
    public const string GAMEPLAY_HOLD_POSITION_AUTO = "Setting_IsMovableRadiusLimitable";
    public const string GAMEPLAY_AUTO_USE_SKILL_01 = "set_gameplay_auto_use_skill01";
    public const string GAMEPLAY_AUTO_USE_SKILL_02 = "set_gameplay_auto_use_skill02";
    public const string GAMEPLAY_AUTO_USE_SKILL_03 = "set_gameplay_auto_use_skill03";
    public const string GAMEPLAY_AUTO_USE_SKILL_04 = "set_gameplay_auto_use_skill04";
    public const string GAMEPLAY_AUTO_USE_SKILL_05 = "set_gameplay_auto_use_skill05";
    public const string GAMEPLAY_AUTO_USE_SKILL_06 = "set_gameplay_auto_use_skill06";
    public const string GAMEPLAY_AUTO_USE_SKILL_07 = "set_gameplay_auto_use_skill07";
    public const string GAMEPLAY_AUTO_USE_SKILL_08 = "set_gameplay_auto_use_skill08";
    public const string GAMEPLAY_AUTO_BATTLE_BTN_SWAP = "Setting_IsAutoBattleToSkillButtonSwap";
    public const string GAMEPLAY_HIT_ME_AUTO_FIGHT = "Setting_IsAutoBattleOnAttacked";
    public const string GAMEPLAY_AUTO_MOVE_MOUSE = "Setting_MoveStyle_PC_Mouse";
    public const string GAMEPLAY_AUTO_MOVE_TOUCH = "Setting_MoveStyle_PC_Touch";
    public const string GRAPHIC_BATTLE_CAMERA_SHAKE = "Setting_IsBattleCameraShake";
    public const string GRAPHIC_BATTLE_CAMERA_ANI = "Setting_IsBattleCameraAnimation";
    public const string GRAPHIC_BATTLE_CAMERA_SKILL = "Setting_IsBattleCameraSkill";
    public const string GRAPHIC_QUALITY = "Setting_GraphicQualityType";
    public const string GRAPHIC_RESOLUTION = "Setting_ResolutionType";
    public const string GRAPHIC_WINDOW = "Setting_DisplayMode_PC";
    public const string GRAPHIC_SHOW_VIEW_EFFECT = "Setting_EffectDrawType";
    public const string GRAPHIC_LIMIT_PER_SECOND = "Setting_FpsLimitType";
    public const string GRAPHIC_LIMIT_VIEW_OTHER = "Setting_PcDrawAmount";
    public const string GRAPHIC_BATTLE_CAMERA_USE = "Setting_IsBattleCameraUse";
    public const string GRAPHIC_FOCUSVIEW_BOSS = "Setting_IsFocusViewOnBoss";
    public const string GRAPHIC_CAMERA_SENSITIVITY = "Setting_CameraSensitivity";
    public const string GRAPHIC_DISPLAY_NICKNAME = "Setting_DisplayNickName";
    public const string GRAPHIC_HDR = "Setting_CheckHDR";
    /// <summary>
    /// Stored like a choice of the player, so that in the next session a higher quality level still
    /// knows that HDR has to come back on.
    /// </summary>
    public const string GRAPHIC_HDR_PAUSED = "Setting_IsHDRPaused";
    public const string GRAPHIC_BLOOM = "Setting_CheckBloom";
    public const string GRAPHIC_COLORGRADING = "Setting_CheckColorGrading";
    public const string GRAPHIC_ANTIALIASING = "Setting_CheckAntiAliasing";
    public const string GRAPHIC_DISTORTION = "Setting_CheckDistortion";
    public const string DEVICE_SET_LANGUAGE = "Setting_LanguageType";
    public const string DEVICE_VOLUME_MAIN = "Setting_MasterVolume";
    public const string DEVICE_VOLUME_BGM = "Setting_BGMVolume";
    public const string DEVICE_VOLUME_EFFECT = "Setting_EffectVolume";
    public const string DEVICE_VOLUME_VOICE = "Setting_VoiceVolume";
    public const string DEVICE_POWER_SAVING_MODE = "Setting_IsPowerSaveMode";
    public const string DEVICE_IS_RECEIVE_PUSH_MESSAGE = "Setting_IsAlramMessageReceivable";
    public const string DEVICE_IS_RECEIVE_PERIOD_PUSH_MESSAGE = "Setting_IsExtendItem_Notice";
    public const string SHORTKEY_SLOT_00 = "set_shortkey_slot_00";
    public const string SHORTKEY_SLOT_01 = "set_shortkey_slot_01";
    public const string SHORTKEY_SLOT_02 = "set_shortkey_slot_02";
    public const string SHORTKEY_SLOT_03 = "set_shortkey_slot_03";
    public const string SHORTKEY_SLOT_04 = "set_shortkey_slot_04";
    public const string SHORTKEY_SLOT_05 = "set_shortkey_slot_05";
    public const string UI_TELEPORT_ONOFF = "Setting_Teleport";
    public const string UI_CHATTING_ONOFF = "Setting_ChattingUI";
    /// <summary>
    /// The spelling of these keys is part of the match with the table and with stored values, so it
    /// can't be changed here alone.
    /// </summary>
    public const string UI_CHATTING_FILTER_WORLD = "Setting_ChattingUIFileter_World";
    public const string UI_CHATTING_FILTER_LOCAL = "Setting_ChattingUIFileter_Local";
    public const string UI_CHATTING_FILTER_WHISPER = "Setting_ChattingUIFileter_Whisper";
    public const string UI_CHATTING_FILTER_PARTY = "Setting_ChattingUIFileter_Party";
    public const string UI_CHATTING_FILTER_GUILD = "Setting_ChattingUIFileter_Guild";
    public const string UI_REAL_RESOURCE_VALUE = "Setting_GaugeResourceValue";
    public const string UI_SHOW_WORLD_MSG_TOP = "Setting_WorldMsgNotification_Upper";
    public const string UI_SHOW_WORLD_MSG_BOTTOM = "Setting_WorldMsgNotification_Lower";
    public const string SOCIAL_BLOCK_REQUEST_FRIEND = "Setting_FriendRequestBlock";
    public const string SOCIAL_BLOCK_REQUEST_WHISPER = "Setting_ChatRequestBlock";
    public const string SOCIAL_BLOCK_REQUEST_PARTY = "Setting_PartyRequestBlock";
    public const string SOCIAL_BLOCK_REQUEST_DUEL = "Setting_DuelRequestBlock";

    // Titles in the settings window, without a value.
    public const string GAMEPLAY_TITLE_POWERSAVE = "SettingSubCategoryType_PowerSave";
    public const string GAMEPLAY_TITLE_AUTO_POTION = "SettingSubCategoryType_AutoPotion";
    public const string GAMEPLAY_TITLE_AUTO_BATTLE = "SettingSubCategoryType_AutoBattle";
    /// <summary>
    /// More than a title: the default value of this row is the list from which the eight skill
    /// switches take theirs. They name it in DefaultIn and pick their place in the list with Item.
    /// </summary>
    public const string GAMEPLAY_AUTO_USE_SKILL = "Setting_IsAiUseSkill";
    public const string GRAPHIC_TITLE_GRAPHIC = "SettingSubCategoryType_GraphicQuality";
    public const string GRAPHIC_TITLE_CAMERA = "SettingSubCategoryType_Camera";
    public const string DEVICE_TITLE_LANGUAGE = "SettingSubCategoryType_Language";
    public const string DEVICE_TITLE_VOLUME = "SettingSubCategoryType_Volume";
    public const string DEVICE_TITLE_BATTERY = "SettingSubCategoryType_Battery";
    public const string DEVICE_TITLE_MESSAGE = "SettingSubCategoryType_Message";
    public const string UI_TITLE_UI = "SettingSubCategoryType_UISetting";
    /// <summary>
    /// Like GAMEPLAY_AUTO_USE_SKILL, this row also carries a list of defaults, here for the five
    /// chat filters.
    /// </summary>
    public const string UI_CHATTING_FILTER = "Setting_ChattingDetail";
    public const string SOCIAL_TITLE_BLOCK_REQUEST = "SettingSubCategoryType_RequestBlock";
    public const string SOCIAL_TITLE_BLOCK_SETTING = "SettingSubCategoryType_BlockList";
    public const string SOCIAL_BLOCK_LIST = "Setting_BlockList";
    /// <summary>
    /// No field is marked with the account keys, so Find returns null for them, GetData returns 0
    /// and SetData does nothing. GetSettingData can still find their rows.
    /// </summary>
    public const string ACCOUNT_TITLE_QUIT = "SettingSubCategoryType_Leave";
    public const string ACCOUNT_GO_TO_LOGIN = "Setting_ToTitleScreen";
    public const string ACCOUNT_TITLE_ACCOUNT_LINK = "SettingSubCategoryType_AccountLink";
    public const string ACCOUNT_GOOGLE = "Setting_AccountLink_GooglePlay";
    public const string ACCOUNT_GAMECENTER = "Setting_AccountLink_GameCenter";
    public const string ACCOUNT_APPLE = "Setting_AccountLink_Apple";
    public const string ACCOUNT_FACEBOOK = "Setting_AccountLink_Facebook";
    public const string ACCOUNT_TOLEN = "Setting_AccountLink_Tolen";
    public const string ACCOUNT_TITLE_ETC = "SettingSubCategoryType_Miscellaneous";
    public const string ACCOUNT_OFFICIAL_CAFE = "Setting_OfficialCafe";
    public const string ACCOUNT_OFFICIAL_FACEBOOK = "Setting_OfficialFacebook";
    public const string ACCOUNT_MOVIE = "Setting_Movie";
    public const string ACCOUNT_COUPON = "Setting_Coupon";
    public const string ACCOUNT_TERMofSERVICE = "Setting_TermofService";
    public const string ACCOUNT_PRIVACY_POLICY = "Setting_Privacy_Policy";
    public const string ACCOUNT_ACCOUNTID = "Setting_AccountID";
    public const string ACCOUNT_VERSION = "Setting_Version";
    public const string ACCOUNT_DELETE = "Setting_AccountDelete";

    /// <summary>
    /// Switches are bool here but 1 or 0 everywhere else: in the table, in storage and in GetData.
    /// Option.Set turns a number above 0 into true. A table default such as "true" doesn't parse as
    /// a number, so the initial value of the field would be used instead.
    /// </summary>
    [Option(GAMEPLAY_AUTO_POWERSAVE)]
    public static bool _autoPowerSave;

    /// <summary>
    /// An int is the number of a choice. If the option's row has a list of choices, Allowed keeps a
    /// stored number only when it is in the list: with choices 0 to 4, a stored 7 gives way to the
    /// table's default. Without a list, any stored number is kept.
    /// </summary>
    [Option(GAMEPLAY_AUTO_POWERSAVETIME)]
    public static int _autoPowerSaveTime = 3;

    /// <summary>
    /// Sliders hold a share from 0 to 1, and Allowed clamps stored values to that range. With 20
    /// steps, one step is 0.05. Stored text that isn't a finite number gives the initial value
    /// written here, not the table's default.
    /// </summary>
    [Option(GAMEPLAY_HP_POTION_RATE, Steps = 20)]
    public static float _hpPotionAutoRate = 0.5f;

    [Option(GAMEPLAY_MANA_POTION_RATE, Steps = 20)]
    public static float _manaPotionAutoRate = 0.5f;

    [Option(GAMEPLAY_HP_POTION_REGISTER)]
    public static int _hpPotionAutoRegister = 1;

    [Option(GAMEPLAY_MANA_POTION_REGISTER)]
    public static int _manaPotionAutoRegister = 1;

    [Option(GAMEPLAY_AUTO_SUB_QUEST)]
    public static bool _autoSubQuest;

    /// <summary>
    /// A position on the slider, not a distance. GetDetectRange turns it into whole metres from 10
    /// to 20, so 0.5 gives 15, and each of the 10 steps is one metre.
    /// </summary>
    [Option(GAMEPLAY_BATTLE_RANGE_AUTO, Steps = 10)]
    public static float _battleRange_InAuto = 0.5f;

    [Option(GAMEPLAY_HOLD_POSITION_AUTO)]
    public static bool _holdPosition_InAuto;

    /// <summary>
    /// Item is the place in the list of the shared row, split at "|". With "1|0|0|0|0|0|0|1" the
    /// first and the eighth skill are on. The list must have as many items as there are fields with
    /// this DefaultIn; otherwise Default returns null, and the whole group is neither loaded nor
    /// saved.
    /// </summary>
    [Option(GAMEPLAY_AUTO_USE_SKILL_01, DefaultIn = GAMEPLAY_AUTO_USE_SKILL, Item = 0)]
    public static bool _autoUse_Skill01;

    [Option(GAMEPLAY_AUTO_USE_SKILL_02, DefaultIn = GAMEPLAY_AUTO_USE_SKILL, Item = 1)]
    public static bool _autoUse_Skill02;

    [Option(GAMEPLAY_AUTO_USE_SKILL_03, DefaultIn = GAMEPLAY_AUTO_USE_SKILL, Item = 2)]
    public static bool _autoUse_Skill03;

    [Option(GAMEPLAY_AUTO_USE_SKILL_04, DefaultIn = GAMEPLAY_AUTO_USE_SKILL, Item = 3)]
    public static bool _autoUse_Skill04;

    [Option(GAMEPLAY_AUTO_USE_SKILL_05, DefaultIn = GAMEPLAY_AUTO_USE_SKILL, Item = 4)]
    public static bool _autoUse_Skill05;

    [Option(GAMEPLAY_AUTO_USE_SKILL_06, DefaultIn = GAMEPLAY_AUTO_USE_SKILL, Item = 5)]
    public static bool _autoUse_Skill06;

    [Option(GAMEPLAY_AUTO_USE_SKILL_07, DefaultIn = GAMEPLAY_AUTO_USE_SKILL, Item = 6)]
    public static bool _autoUse_Skill07;

    /// <summary>
    /// A ninth skill would need Item 8 and a ninth entry in the table row at the same time, because
    /// the count is compared for the group as a whole.
    /// </summary>
    [Option(GAMEPLAY_AUTO_USE_SKILL_08, DefaultIn = GAMEPLAY_AUTO_USE_SKILL, Item = 7)]
    public static bool _autoUse_Skill08;

    [Option(GAMEPLAY_AUTO_BATTLE_BTN_SWAP)]
    public static bool _autoBattleToSkillButtonSwap;

    [Option(GAMEPLAY_HIT_ME_AUTO_FIGHT)]
    public static bool _hitMeAutoBattle;

    [Option(GAMEPLAY_AUTO_MOVE_MOUSE)]
    public static bool _autoMove_Mouse = true;

    [Option(GAMEPLAY_AUTO_MOVE_TOUCH)]
    public static bool _autoMove_Touch = true;

    [Option(GRAPHIC_BATTLE_CAMERA_SHAKE)]
    public static bool _camera_Shake;

    [Option(GRAPHIC_BATTLE_CAMERA_ANI)]
    public static bool _camera_Ani;

    [Option(GRAPHIC_BATTLE_CAMERA_SKILL)]
    public static bool _camera_Skill;

    /// <summary>
    /// SetValue passes this to ApplyQuality during loading. As the field stands before HDR, bloom
    /// and the other effects, their own values are loaded after that and win. If no quality is
    /// stored, or the version differs, LoadOptionInfo calls SetGraphicPreset after the loop with
    /// the measured performance of the device.
    /// </summary>
    [Option(GRAPHIC_QUALITY)]
    public static int _graphicQuality = 3;

    /// <summary>
    /// The default comes from ResolutionManager, which looks up the index for its usual width, and
    /// not from the table. The row still matters for checking a stored index against the choices.
    /// </summary>
    [Option(GRAPHIC_RESOLUTION)]
    public static int _graphicResolution = 3;

    /// <summary>
    /// When full screen was requested at the start, that replaces both the default and the stored
    /// mode, and the next save stores it.
    /// </summary>
    [Option(GRAPHIC_WINDOW)]
    public static int _windowMode = 2;

    [Option(GRAPHIC_SHOW_VIEW_EFFECT)]
    public static int _showViewEffect = 2;

    /// <summary>
    /// An index into LIMIT_FRAME_PER_SECONDS, not a frame rate: 1 means 24 and 3 means 60. SetValue
    /// clamps it, so a larger number also gives 60.
    /// </summary>
    [Option(GRAPHIC_LIMIT_PER_SECOND)]
    public static int _limitFramePerSecond = 1;

    [Option(GRAPHIC_LIMIT_VIEW_OTHER)]
    public static int _limitViewOther = 4;

    [Option(GRAPHIC_BATTLE_CAMERA_USE)]
    public static bool _BattleCameraUse;

    [Option(GRAPHIC_FOCUSVIEW_BOSS)]
    public static bool _focusView_ToBoss;

    [Option(GRAPHIC_CAMERA_SENSITIVITY, Steps = 10)]
    public static float _cameraSensitivity = 0.5f;

    [Option(GRAPHIC_DISPLAY_NICKNAME)]
    public static bool _displayNickName = true;

    [Option(GRAPHIC_HDR)]
    public static bool _isGraphicHDR = true;

    /// <summary>Whether the lowest quality level has switched HDR off. The next higher level switches it on again.</summary>
    [Option(GRAPHIC_HDR_PAUSED)]
    public static bool _isHDRPaused;

    [Option(GRAPHIC_BLOOM)]
    public static bool _isBloom = true;

    [Option(GRAPHIC_COLORGRADING)]
    public static bool _isColorGrading = true;

    [Option(GRAPHIC_ANTIALIASING)]
    public static bool _isAntialiasing;

    [Option(GRAPHIC_DISTORTION)]
    public static bool _isDistortion;

    /// <summary>
    /// The number of an eLanguage member. GetLanguageCode returns the member's name as the code, so
    /// renaming a member changes the code.
    /// </summary>
    [Option(DEVICE_SET_LANGUAGE)]
    public static int _setLanguage;

    /// <summary>
    /// The volumes must stay float although they start at a whole number. The type of the initial
    /// value decides how Option.Parse reads the text, and SetValue unboxes the value as float,
    /// which would throw for an int. Without Steps, the slider has 100 steps of 0.01.
    /// </summary>
    [Option(DEVICE_VOLUME_MAIN)]
    public static float _volume_Main = 1;

    [Option(DEVICE_VOLUME_BGM)]
    public static float _volume_BGM = 1;

    [Option(DEVICE_VOLUME_EFFECT)]
    public static float _volume_Effect = 1;

    [Option(DEVICE_VOLUME_VOICE)]
    public static float _volume_Voice = 1;

    [Option(DEVICE_POWER_SAVING_MODE)]
    public static bool _powerSavingMode = true;

    [Option(DEVICE_IS_RECEIVE_PUSH_MESSAGE)]
    public static bool _isReceivePushMessage = true;

    [Option(DEVICE_IS_RECEIVE_PERIOD_PUSH_MESSAGE)]
    public static bool _isReceivePeriodPushMessage = true;

    /// <summary>
    /// LoadOptionInfo puts the inventory key in this slot when the stored version differs. It does
    /// so before the loop, because the default of a text option is whatever its field holds at that
    /// moment.
    /// </summary>
    [Option(SHORTKEY_SLOT_00)]
    public static string _shortkeySlot_00 = "";

    /// <summary>
    /// Text options need no table row. As their default is the current content, loading again
    /// without ResetStatics keeps a slot's earlier text if nothing is stored for it.
    /// </summary>
    [Option(SHORTKEY_SLOT_01)]
    public static string _shortkeySlot_01 = "";

    [Option(SHORTKEY_SLOT_02)]
    public static string _shortkeySlot_02 = "";

    [Option(SHORTKEY_SLOT_03)]
    public static string _shortkeySlot_03 = "";

    [Option(SHORTKEY_SLOT_04)]
    public static string _shortkeySlot_04 = "";

    [Option(SHORTKEY_SLOT_05)]
    public static string _shortkeySlot_05 = "";

    [Option(UI_TELEPORT_ONOFF)]
    public static bool _isUITeleportBtnOnOff = true;

    [Option(UI_CHATTING_ONOFF)]
    public static bool _isUIChattingOnOff = true;

    /// <summary>
    /// The filters share one row as the skills do: "1|1|0|1|1" turns off Item 2, the whisper
    /// filter. Here the list must have exactly five items.
    /// </summary>
    [Option(UI_CHATTING_FILTER_WORLD, DefaultIn = UI_CHATTING_FILTER, Item = 0)]
    public static bool _isOnChatWorld = true;

    [Option(UI_CHATTING_FILTER_LOCAL, DefaultIn = UI_CHATTING_FILTER, Item = 1)]
    public static bool _isOnChatLocal = true;

    [Option(UI_CHATTING_FILTER_WHISPER, DefaultIn = UI_CHATTING_FILTER, Item = 2)]
    public static bool _isOnChatWhisper = true;

    [Option(UI_CHATTING_FILTER_PARTY, DefaultIn = UI_CHATTING_FILTER, Item = 3)]
    public static bool _isOnChatParty = true;

    [Option(UI_CHATTING_FILTER_GUILD, DefaultIn = UI_CHATTING_FILTER, Item = 4)]
    public static bool _isOnChatGuild = true;

    [Option(UI_REAL_RESOURCE_VALUE)]
    public static bool _isUIRealResourceValue;

    [Option(UI_SHOW_WORLD_MSG_TOP)]
    public static bool _isShowWorldMsgTop = true;

    [Option(UI_SHOW_WORLD_MSG_BOTTOM)]
    public static bool _isShowWorldMsgBottom = true;

    /// <summary>
    /// The server stores the four block options, so Default returns null for them, and they are
    /// neither loaded from the device nor saved to it. SetData ignores them as well, while GetData
    /// can read them. Code that receives the server's answer has to set the fields itself, and
    /// ResetStatics returns them to false.
    /// </summary>
    [Option(SOCIAL_BLOCK_REQUEST_FRIEND, IsKeptHere = false)]
    public static bool _isBlockInviteFriend;

    [Option(SOCIAL_BLOCK_REQUEST_WHISPER, IsKeptHere = false)]
    public static bool _isBlockInviteWhisper;

    [Option(SOCIAL_BLOCK_REQUEST_PARTY, IsKeptHere = false)]
    public static bool _isBlockInviteParty;

    [Option(SOCIAL_BLOCK_REQUEST_DUEL, IsKeptHere = false)]
    public static bool _isBlockDuelRequest;

    // Options are applied and saved in the order of their declaration. This field must stay last, because its initializer reads the initial
    // values of the others.
    static readonly Option[] All =
    [
        .. typeof(SettingUIOptions)
            .GetFields()
            .Where(static field => field.IsDefined(typeof(OptionAttribute), false))
            .OrderBy(static field => field.MetadataToken)
            .Select(static field => new Option(field)),
    ];
}
