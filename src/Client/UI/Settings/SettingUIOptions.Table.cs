/*
 * Ties the key of an option to a live static field by means of the table All: an entry has the
 * key, a getter that reads the field and a setter that casts a value and writes it. Switches pass
 * through as 1 or 0, other options as whole numbers, floats or text. Entries that share a row of
 * the settings window also name that row and their place in it, as the skill switches and chat
 * filters do. A new option that is to be applied and kept with the others needs a constant, a
 * field and an entry in All.
 */
namespace Vandor.Client;

/// <summary>
/// The player's options. Everybody reads the live values; the device keeps them under their keys. A row of the settings table gives
/// each its default.
/// </summary>
public static partial class SettingUIOptions
{
    /// <summary>
    /// No entry in All uses this key, so code that goes through All doesn't meet it.
    /// </summary>
    public const string GAMEOPTION_VERSION = "set_gameoption_version";
    /// <summary>
    /// The string is what counts, not the constant's name: kept values and the rows of the settings
    /// table are found by it. Changing the string of an option cuts it off from both, while
    /// renaming the constant is harmless to them.
    /// </summary>
    public const string GAMEPLAY_AUTO_POWERSAVE = "Setting_AutoPowerSave";
    /// <summary>
    /// Has its own entry beside the switch, so the time keeps its number while automatic power
    /// saving is off.
    /// </summary>
    public const string GAMEPLAY_AUTO_POWERSAVETIME = "Setting_AutoPowerSaveTime";
    /// <summary>
    /// The two rates are cast to float in All, the two register types after them to int. Getter,
    /// setter and field of an entry have to agree on the kind of value.
    /// </summary>
    public const string GAMEPLAY_HP_POTION_RATE = "Setting_HPPotionAutoUseRate";
    public const string GAMEPLAY_MANA_POTION_RATE = "Setting_MPPotionAutoUseRate";
    public const string GAMEPLAY_HP_POTION_REGISTER = "Setting_HPPotionAutoRegisterType";
    public const string GAMEPLAY_MANA_POTION_REGISTER = "Setting_MPPotionAutoRegisterType";
    public const string GAMEPLAY_AUTO_SUB_QUEST = "Setting_AutoQuestProgress";
    public const string GAMEPLAY_BATTLE_RANGE_AUTO = "Setting_DetectRange";
    public const string GAMEPLAY_HOLD_POSITION_AUTO = "Setting_IsMovableRadiusLimitable";
    /// <summary>
    /// The eight skill switches share one row of the window: their entries name
    /// GAMEPLAY_AUTO_USE_SKILL and the places 0 to 7. The numbers in the keys start at 1, so
    /// skill01 has place 0 and skill08 has place 7.
    /// </summary>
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
    /// <summary>
    /// Mouse and touch are two switches, not one choice; their setters don't affect each other, so
    /// both can be on or off together.
    /// </summary>
    public const string GAMEPLAY_AUTO_MOVE_MOUSE = "Setting_MoveStyle_PC_Mouse";
    public const string GAMEPLAY_AUTO_MOVE_TOUCH = "Setting_MoveStyle_PC_Touch";
    /// <summary>
    /// Shake, animation and skill camera are kept apart from GRAPHIC_BATTLE_CAMERA_USE. The setter
    /// of that switch leaves these three as they are, so their values are still there when it is
    /// turned on again.
    /// </summary>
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
    /// <summary>
    /// This and the four effect switches after it have entries of their own. The setter for
    /// GRAPHIC_QUALITY writes just its own field and doesn't change them.
    /// </summary>
    public const string GRAPHIC_HDR = "Setting_CheckHDR";
    public const string GRAPHIC_BLOOM = "Setting_CheckBloom";
    public const string GRAPHIC_COLORGRADING = "Setting_CheckColorGrading";
    public const string GRAPHIC_ANTIALIASING = "Setting_CheckAntiAliasing";
    public const string GRAPHIC_DISTORTION = "Setting_CheckDistortion";
    /// <summary>
    /// Kept as a whole number and not as a name, so a number must go on meaning the same language,
    /// or players would find another one after an update.
    /// </summary>
    public const string DEVICE_SET_LANGUAGE = "Setting_LanguageType";
    /// <summary>
    /// The four volumes are kept as separate numbers. With main at 0.5 and music at 0.8, just these
    /// two are stored, not their product 0.4.
    /// </summary>
    public const string DEVICE_VOLUME_MAIN = "Setting_MasterVolume";
    public const string DEVICE_VOLUME_BGM = "Setting_BGMVolume";
    public const string DEVICE_VOLUME_EFFECT = "Setting_EffectVolume";
    public const string DEVICE_VOLUME_VOICE = "Setting_VoiceVolume";
    public const string DEVICE_POWER_SAVING_MODE = "Setting_IsPowerSaveMode";
    /// <summary>
    /// The string must stay as it is spelled, letter for letter, since the kept value is found by
    /// it. The same goes for the chat filter keys below.
    /// </summary>
    public const string DEVICE_IS_RECEIVE_PUSH_MESSAGE = "Setting_IsAlramMessageReceivable";
    public const string DEVICE_IS_RECEIVE_PERIOD_PUSH_MESSAGE = "Setting_IsExtendItem_Notice";
    /// <summary>
    /// The six slots are the options in All whose value is text; their setters cast to string where
    /// the others cast to a number.
    /// </summary>
    public const string SHORTKEY_SLOT_00 = "set_shortkey_slot_00";
    public const string SHORTKEY_SLOT_01 = "set_shortkey_slot_01";
    public const string SHORTKEY_SLOT_02 = "set_shortkey_slot_02";
    public const string SHORTKEY_SLOT_03 = "set_shortkey_slot_03";
    public const string SHORTKEY_SLOT_04 = "set_shortkey_slot_04";
    public const string SHORTKEY_SLOT_05 = "set_shortkey_slot_05";
    public const string UI_TELEPORT_ONOFF = "Setting_Teleport";
    public const string UI_CHATTING_ONOFF = "Setting_ChattingUI";
    /// <summary>
    /// The five filters share the row UI_CHATTING_FILTER, at the places 0 to 4.
    /// SettingUIElement_RadioBtnEach lists the same keys in the same order, so a new filter has to
    /// be added in both.
    /// </summary>
    public const string UI_CHATTING_FILTER_WORLD = "Setting_ChattingUIFileter_World";
    public const string UI_CHATTING_FILTER_LOCAL = "Setting_ChattingUIFileter_Local";
    public const string UI_CHATTING_FILTER_WHISPER = "Setting_ChattingUIFileter_Whisper";
    public const string UI_CHATTING_FILTER_PARTY = "Setting_ChattingUIFileter_Party";
    public const string UI_CHATTING_FILTER_GUILD = "Setting_ChattingUIFileter_Guild";
    public const string UI_REAL_RESOURCE_VALUE = "Setting_GaugeResourceValue";
    /// <summary>
    /// Upper and lower notices are switched separately, so a message can be allowed in both places,
    /// one or neither.
    /// </summary>
    public const string UI_SHOW_WORLD_MSG_TOP = "Setting_WorldMsgNotification_Upper";
    public const string UI_SHOW_WORLD_MSG_BOTTOM = "Setting_WorldMsgNotification_Lower";
    /// <summary>
    /// The four request blocks have live fields but no entry in All, so applying and keeping by way
    /// of All doesn't cover them.
    /// </summary>
    public const string SOCIAL_BLOCK_REQUEST_FRIEND = "Setting_FriendRequestBlock";
    public const string SOCIAL_BLOCK_REQUEST_WHISPER = "Setting_ChatRequestBlock";
    public const string SOCIAL_BLOCK_REQUEST_PARTY = "Setting_PartyRequestBlock";
    public const string SOCIAL_BLOCK_REQUEST_DUEL = "Setting_DuelRequestBlock";

    // Rows of the settings window that hold no value of their own.
    public const string GAMEPLAY_TITLE_POWERSAVE = "SettingSubCategoryType_PowerSave";
    public const string GAMEPLAY_TITLE_AUTO_POTION = "SettingSubCategoryType_AutoPotion";
    public const string GAMEPLAY_TITLE_AUTO_BATTLE = "SettingSubCategoryType_AutoBattle";
    /// <summary>
    /// Names a row, not an option: its values are the eight skill switches, whose entries in All
    /// refer to this key. Changing it in one place only would separate the row from its switches,
    /// so use the constant.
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
    /// Names the row for the five chat filters in the same way. UI_CHATTING_ONOFF isn't part of it
    /// and has its own entry and field.
    /// </summary>
    public const string UI_CHATTING_FILTER = "Setting_ChattingDetail";
    public const string SOCIAL_TITLE_BLOCK_REQUEST = "SettingSubCategoryType_RequestBlock";
    public const string SOCIAL_TITLE_BLOCK_SETTING = "SettingSubCategoryType_BlockList";
    public const string SOCIAL_BLOCK_LIST = "Setting_BlockList";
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
    /// <summary>
    /// SettingUIElement_GameGrade compares a row's key with this one. On a match it shows the
    /// platform and the client's version; for another key it shows the text in the row's
    /// description.
    /// </summary>
    public const string ACCOUNT_VERSION = "Setting_Version";
    public const string ACCOUNT_DELETE = "Setting_AccountDelete";

    /// <summary>
    /// A switch is read as 1 for true and 0 for false, and written as true for a number above 0: a
    /// kept 2 switches it on, 0 and -1 switch it off.
    /// </summary>
    public static bool _autoPowerSave;
    /// <summary>
    /// The getters in All are lambdas, so they read the field at the time of the call. Code may
    /// therefore assign a field directly, and the next read through All returns the new value.
    /// </summary>
    public static int _autoPowerSaveTime = 3;
    /// <summary>
    /// The starting values here are what readers see until something assigns the field. They are
    /// separate from the defaults in the settings table, so changing one doesn't change the other.
    /// </summary>
    public static float _hpPotionAutoRate = 0.5f;
    public static float _manaPotionAutoRate = 0.5f;
    public static int _hpPotionAutoRegister = 1;
    public static int _manaPotionAutoRegister = 1;
    public static bool _autoSubQuest;
    /// <summary>
    /// A fraction, like the potion rates. The usual slider text would show this starting value as
    /// 50%, from 0.5 * 100.
    /// </summary>
    public static float _battleRange_InAuto = 0.5f;
    public static bool _holdPosition_InAuto;
    /// <summary>
    /// The eight skill switches start as false, so before any value is applied no skill is marked
    /// for automatic use.
    /// </summary>
    public static bool _autoUse_Skill01;
    public static bool _autoUse_Skill02;
    public static bool _autoUse_Skill03;
    public static bool _autoUse_Skill04;
    public static bool _autoUse_Skill05;
    public static bool _autoUse_Skill06;
    public static bool _autoUse_Skill07;
    public static bool _autoUse_Skill08;
    public static bool _autoBattleToSkillButtonSwap;
    public static bool _hitMeAutoBattle;
    public static bool _autoMove_Mouse = true;
    public static bool _autoMove_Touch = true;
    public static bool _camera_Shake;
    public static bool _camera_Ani;
    public static bool _camera_Skill;
    /// <summary>
    /// The setters for this and the other whole-number choices store what they are given without
    /// checking the range, so a reader that uses the number as an index can't count on its being
    /// valid.
    /// </summary>
    public static int _graphicQuality = 3;
    public static int _graphicResolution = 3;
    public static int _windowMode = 2;
    public static int _showViewEffect = 2;
    public static int _limitFramePerSecond = 1;
    public static int _limitViewOther = 4;
    public static bool _BattleCameraUse;
    public static bool _focusView_ToBoss;
    /// <summary>
    /// Written with a cast to float, unlike the graphics choices above, which are whole numbers.
    /// </summary>
    public static float _cameraSensitivity = 0.5f;
    public static bool _displayNickName = true;
    public static bool _isGraphicHDR = true;
    public static bool _isBloom = true;
    public static bool _isColorGrading = true;
    public static bool _isAntialiasing;
    public static bool _isDistortion;
    /// <summary>
    /// Starts as 0, which is a number like the others and not a mark for "not chosen"; this class
    /// has no such mark.
    /// </summary>
    public static int _setLanguage;
    /// <summary>
    /// The volumes start at 1, which the usual slider text shows as 100%. Their setters don't limit
    /// them to the range from 0 to 1.
    /// </summary>
    public static float _volume_Main = 1;
    public static float _volume_BGM = 1;
    public static float _volume_Effect = 1;
    public static float _volume_Voice = 1;
    /// <summary>
    /// Not the same as _autoPowerSave: this one starts as true, has its own key and is written by
    /// its own setter.
    /// </summary>
    public static bool _powerSavingMode = true;
    public static bool _isReceivePushMessage = true;
    public static bool _isReceivePeriodPushMessage = true;
    /// <summary>
    /// The setter stores the text as it comes, without looking into it, so whoever reads a slot has
    /// to make sense of its content.
    /// </summary>
    public static string _shortkeySlot_00 = "";
    public static string _shortkeySlot_01 = "";
    public static string _shortkeySlot_02 = "";
    public static string _shortkeySlot_03 = "";
    public static string _shortkeySlot_04 = "";
    public static string _shortkeySlot_05 = "";
    /// <summary>
    /// Independent of the chat switch after it, though both start as true; each has its own key and
    /// entry.
    /// </summary>
    public static bool _isUITeleportBtnOnOff = true;
    public static bool _isUIChattingOnOff = true;
    /// <summary>
    /// The filters keep their states while _isUIChattingOnOff is false, since no setter touches
    /// another option's field. Turning the chat on again therefore restores the former selection.
    /// </summary>
    public static bool _isOnChatWorld = true;
    public static bool _isOnChatLocal = true;
    public static bool _isOnChatWhisper = true;
    public static bool _isOnChatParty = true;
    public static bool _isOnChatGuild = true;
    /// <summary>
    /// Starts as false, in contrast to the switches around it that show something.
    /// </summary>
    public static bool _isUIRealResourceValue;
    public static bool _isShowWorldMsgTop = true;
    public static bool _isShowWorldMsgBottom = true;
    /// <summary>
    /// True means that requests are blocked, the reverse of the switches above that allow
    /// something. The four start as false, so nothing is blocked until one is set.
    /// </summary>
    public static bool _isBlockInviteFriend;
    public static bool _isBlockInviteWhisper;
    public static bool _isBlockInviteParty;
    public static bool _isBlockDuelRequest;

    // In this order they are applied and kept.
    static readonly Option[] All =
    [
        new(GAMEPLAY_AUTO_POWERSAVE, () => _autoPowerSave ? 1 : 0, value => _autoPowerSave = (int)value > 0),
        new(GAMEPLAY_AUTO_POWERSAVETIME, () => _autoPowerSaveTime, value => _autoPowerSaveTime = (int)value),
        new(GAMEPLAY_HP_POTION_RATE, () => _hpPotionAutoRate, value => _hpPotionAutoRate = (float)value),
        new(GAMEPLAY_MANA_POTION_RATE, () => _manaPotionAutoRate, value => _manaPotionAutoRate = (float)value),
        new(GAMEPLAY_HP_POTION_REGISTER, () => _hpPotionAutoRegister, value => _hpPotionAutoRegister = (int)value),
        new(GAMEPLAY_MANA_POTION_REGISTER, () => _manaPotionAutoRegister, value => _manaPotionAutoRegister = (int)value),
        new(GAMEPLAY_AUTO_SUB_QUEST, () => _autoSubQuest ? 1 : 0, value => _autoSubQuest = (int)value > 0),
        new(GAMEPLAY_BATTLE_RANGE_AUTO, () => _battleRange_InAuto, value => _battleRange_InAuto = (float)value),
        new(GAMEPLAY_HOLD_POSITION_AUTO, () => _holdPosition_InAuto ? 1 : 0, value => _holdPosition_InAuto = (int)value > 0),
        new(
            GAMEPLAY_AUTO_USE_SKILL_01,
            () => _autoUse_Skill01 ? 1 : 0,
            value => _autoUse_Skill01 = (int)value > 0,
            (GAMEPLAY_AUTO_USE_SKILL, 0)
        ),
        new(
            GAMEPLAY_AUTO_USE_SKILL_02,
            () => _autoUse_Skill02 ? 1 : 0,
            value => _autoUse_Skill02 = (int)value > 0,
            (GAMEPLAY_AUTO_USE_SKILL, 1)
        ),
        new(
            GAMEPLAY_AUTO_USE_SKILL_03,
            () => _autoUse_Skill03 ? 1 : 0,
            value => _autoUse_Skill03 = (int)value > 0,
            (GAMEPLAY_AUTO_USE_SKILL, 2)
        ),
        new(
            GAMEPLAY_AUTO_USE_SKILL_04,
            () => _autoUse_Skill04 ? 1 : 0,
            value => _autoUse_Skill04 = (int)value > 0,
            (GAMEPLAY_AUTO_USE_SKILL, 3)
        ),
        new(
            GAMEPLAY_AUTO_USE_SKILL_05,
            () => _autoUse_Skill05 ? 1 : 0,
            value => _autoUse_Skill05 = (int)value > 0,
            (GAMEPLAY_AUTO_USE_SKILL, 4)
        ),
        new(
            GAMEPLAY_AUTO_USE_SKILL_06,
            () => _autoUse_Skill06 ? 1 : 0,
            value => _autoUse_Skill06 = (int)value > 0,
            (GAMEPLAY_AUTO_USE_SKILL, 5)
        ),
        new(
            GAMEPLAY_AUTO_USE_SKILL_07,
            () => _autoUse_Skill07 ? 1 : 0,
            value => _autoUse_Skill07 = (int)value > 0,
            (GAMEPLAY_AUTO_USE_SKILL, 6)
        ),
        new(
            GAMEPLAY_AUTO_USE_SKILL_08,
            () => _autoUse_Skill08 ? 1 : 0,
            value => _autoUse_Skill08 = (int)value > 0,
            (GAMEPLAY_AUTO_USE_SKILL, 7)
        ),
        new(
            GAMEPLAY_AUTO_BATTLE_BTN_SWAP,
            () => _autoBattleToSkillButtonSwap ? 1 : 0,
            value => _autoBattleToSkillButtonSwap = (int)value > 0
        ),
        new(GAMEPLAY_HIT_ME_AUTO_FIGHT, () => _hitMeAutoBattle ? 1 : 0, value => _hitMeAutoBattle = (int)value > 0),
        new(GAMEPLAY_AUTO_MOVE_MOUSE, () => _autoMove_Mouse ? 1 : 0, value => _autoMove_Mouse = (int)value > 0),
        new(GAMEPLAY_AUTO_MOVE_TOUCH, () => _autoMove_Touch ? 1 : 0, value => _autoMove_Touch = (int)value > 0),
        new(GRAPHIC_BATTLE_CAMERA_SHAKE, () => _camera_Shake ? 1 : 0, value => _camera_Shake = (int)value > 0),
        new(GRAPHIC_BATTLE_CAMERA_ANI, () => _camera_Ani ? 1 : 0, value => _camera_Ani = (int)value > 0),
        new(GRAPHIC_BATTLE_CAMERA_SKILL, () => _camera_Skill ? 1 : 0, value => _camera_Skill = (int)value > 0),
        new(GRAPHIC_QUALITY, () => _graphicQuality, value => _graphicQuality = (int)value),
        new(GRAPHIC_RESOLUTION, () => _graphicResolution, value => _graphicResolution = (int)value),
        new(GRAPHIC_WINDOW, () => _windowMode, value => _windowMode = (int)value),
        new(GRAPHIC_SHOW_VIEW_EFFECT, () => _showViewEffect, value => _showViewEffect = (int)value),
        new(GRAPHIC_LIMIT_PER_SECOND, () => _limitFramePerSecond, value => _limitFramePerSecond = (int)value),
        new(GRAPHIC_LIMIT_VIEW_OTHER, () => _limitViewOther, value => _limitViewOther = (int)value),
        new(GRAPHIC_BATTLE_CAMERA_USE, () => _BattleCameraUse ? 1 : 0, value => _BattleCameraUse = (int)value > 0),
        new(GRAPHIC_FOCUSVIEW_BOSS, () => _focusView_ToBoss ? 1 : 0, value => _focusView_ToBoss = (int)value > 0),
        new(GRAPHIC_CAMERA_SENSITIVITY, () => _cameraSensitivity, value => _cameraSensitivity = (float)value),
        new(GRAPHIC_DISPLAY_NICKNAME, () => _displayNickName ? 1 : 0, value => _displayNickName = (int)value > 0),
        new(GRAPHIC_HDR, () => _isGraphicHDR ? 1 : 0, value => _isGraphicHDR = (int)value > 0),
        new(GRAPHIC_BLOOM, () => _isBloom ? 1 : 0, value => _isBloom = (int)value > 0),
        new(GRAPHIC_COLORGRADING, () => _isColorGrading ? 1 : 0, value => _isColorGrading = (int)value > 0),
        new(GRAPHIC_ANTIALIASING, () => _isAntialiasing ? 1 : 0, value => _isAntialiasing = (int)value > 0),
        new(GRAPHIC_DISTORTION, () => _isDistortion ? 1 : 0, value => _isDistortion = (int)value > 0),
        new(DEVICE_SET_LANGUAGE, () => _setLanguage, value => _setLanguage = (int)value),
        new(DEVICE_VOLUME_MAIN, () => _volume_Main, value => _volume_Main = (float)value),
        new(DEVICE_VOLUME_BGM, () => _volume_BGM, value => _volume_BGM = (float)value),
        new(DEVICE_VOLUME_EFFECT, () => _volume_Effect, value => _volume_Effect = (float)value),
        new(DEVICE_VOLUME_VOICE, () => _volume_Voice, value => _volume_Voice = (float)value),
        new(DEVICE_POWER_SAVING_MODE, () => _powerSavingMode ? 1 : 0, value => _powerSavingMode = (int)value > 0),
        new(DEVICE_IS_RECEIVE_PUSH_MESSAGE, () => _isReceivePushMessage ? 1 : 0, value => _isReceivePushMessage = (int)value > 0),
        new(
            DEVICE_IS_RECEIVE_PERIOD_PUSH_MESSAGE,
            () => _isReceivePeriodPushMessage ? 1 : 0,
            value => _isReceivePeriodPushMessage = (int)value > 0
        ),
        new(SHORTKEY_SLOT_00, () => _shortkeySlot_00, value => _shortkeySlot_00 = (string)value),
        new(SHORTKEY_SLOT_01, () => _shortkeySlot_01, value => _shortkeySlot_01 = (string)value),
        new(SHORTKEY_SLOT_02, () => _shortkeySlot_02, value => _shortkeySlot_02 = (string)value),
        new(SHORTKEY_SLOT_03, () => _shortkeySlot_03, value => _shortkeySlot_03 = (string)value),
        new(SHORTKEY_SLOT_04, () => _shortkeySlot_04, value => _shortkeySlot_04 = (string)value),
        new(SHORTKEY_SLOT_05, () => _shortkeySlot_05, value => _shortkeySlot_05 = (string)value),
        new(UI_TELEPORT_ONOFF, () => _isUITeleportBtnOnOff ? 1 : 0, value => _isUITeleportBtnOnOff = (int)value > 0),
        new(UI_CHATTING_ONOFF, () => _isUIChattingOnOff ? 1 : 0, value => _isUIChattingOnOff = (int)value > 0),
        new(UI_CHATTING_FILTER_WORLD, () => _isOnChatWorld ? 1 : 0, value => _isOnChatWorld = (int)value > 0, (UI_CHATTING_FILTER, 0)),
        new(UI_CHATTING_FILTER_LOCAL, () => _isOnChatLocal ? 1 : 0, value => _isOnChatLocal = (int)value > 0, (UI_CHATTING_FILTER, 1)),
        new(
            UI_CHATTING_FILTER_WHISPER,
            () => _isOnChatWhisper ? 1 : 0,
            value => _isOnChatWhisper = (int)value > 0,
            (UI_CHATTING_FILTER, 2)
        ),
        new(UI_CHATTING_FILTER_PARTY, () => _isOnChatParty ? 1 : 0, value => _isOnChatParty = (int)value > 0, (UI_CHATTING_FILTER, 3)),
        new(UI_CHATTING_FILTER_GUILD, () => _isOnChatGuild ? 1 : 0, value => _isOnChatGuild = (int)value > 0, (UI_CHATTING_FILTER, 4)),
        new(UI_REAL_RESOURCE_VALUE, () => _isUIRealResourceValue ? 1 : 0, value => _isUIRealResourceValue = (int)value > 0),
        new(UI_SHOW_WORLD_MSG_TOP, () => _isShowWorldMsgTop ? 1 : 0, value => _isShowWorldMsgTop = (int)value > 0),
        new(UI_SHOW_WORLD_MSG_BOTTOM, () => _isShowWorldMsgBottom ? 1 : 0, value => _isShowWorldMsgBottom = (int)value > 0),
    ];
}
