#nullable enable
namespace Vandor.Client;

/// <summary>
/// When a lesson may ask the player, and which he needs no more: nobody is asked about what he has done by himself. That is the player's, not a
/// hero's, so it stays on his machine.
/// </summary>
public static class LessonBook
{
    public const int Bag = 1,
        Find = 2,
        Map = 18;

    const int Skill = 3,
        Achievement = 4,
        Errand = 5,
        Company = 7,
        Enchant = 8,
        Craft = 9,
        Option = 10,
        Shape = 11,
        Dispatch = 12,
        Gem = 13,
        Dungeon = 14,
        Raid = 15;

    /// <summary>Seconds from one question to the next, and how long it has been quiet before it: the server may have more to say after a talk.</summary>
    const float Pause = 600,
        Breath = 2;

    const string KeyKnown = "LessonsKnown";

    static float _askedAt,
        _restsSince;
    static int _restFrame;

    static void ResetStatics() => (_askedAt, _restsSince, _restFrame) = (float.NegativeInfinity, 0, -1);

    static LessonBook() => ResetStatics();

    public static bool MayAsk => GUtilCore.GetRealTime() - _askedAt >= Pause;

    /// <summary>Nobody reads while he walks. To be asked in each frame in which nothing else speaks against a lesson.</summary>
    public static bool IsAtRest
    {
        get
        {
            var stands = GetCurrentPlayer().Is(out var me) && me.MyPlayerController.GetStateID() == eAIEntityState.Idle;
            if (!stands || Clock.Frame > _restFrame + 1)
                _restsSince = Clock.Time;
            _restFrame = Clock.Frame;
            return stands && Clock.Time - _restsSince >= Breath;
        }
    }

    public static void Asked() => _askedAt = GUtilCore.GetRealTime();

    /// <summary>As if the last question had been long ago.</summary>
    public static void Rested() => _askedAt = float.NegativeInfinity;

    /// <summary>Asked before the quest's answer counts: whether a lesson that belongs to what it ends comes now. It is asked for in any case.</summary>
    public static bool TutorialQuestCheck(bool isObjectiveData)
    {
        if (ConstQuest.GetMainQuestProgressInfo() is not { } main)
            return false;
        var lesson = 0;
        if (!isObjectiveData)
            lesson = GExcelTableMgr.QuestTable.TryGetData(main.quest_id)?.TutorialID ?? 0;
        else if (
            GExcelTableMgr.QuestObjectiveTable.TryGetData(main.quest_id, main.quest_objective_index) is { } objective
            && main.quest_objective_value >= objective.ObjectiveValue - 1
        )
            lesson = objective.TutorialID;
        if (lesson < 1)
            return false;
        GamePacket.instance.SendReq_TutorialItem(lesson);
        return MayAsk && !Knows(lesson);
    }

    // ---- What he knows

    static int BitOf(int lesson) => 1 << lesson;

    public static bool Knows(int lesson) => (Preferences.GetInt(KeyKnown) & BitOf(lesson)) != 0;

    public static void Learn(int lesson)
    {
        if (lesson == 0 || Knows(lesson))
            return;
        Preferences.Set(KeyKnown, Preferences.GetInt(KeyKnown) | BitOf(lesson));
        Screen.ForgetLesson(lesson);
    }

    public static void Opened(eMenuType window) =>
        Learn(
            window switch
            {
                eMenuType.Inventory => Bag,
                eMenuType.MiniMap => Map,
                _ => 0,
            }
        );

    /// <summary>He has asked a server for something that a lesson is about.</summary>
    public static void Did(Record request) =>
        Learn(
            request switch
            {
                PACKET_REQ_ATTACH_EQUIPMENT_ITEM => Find,
                PACKET_REQ_SKILL_UP => Skill,
                PACKET_REQ_REWARD_MISSION reward
                    when GExcelTableMgr.MissionTable.TryGetData(reward.mission_id)
                        is { MissionCategoryType: (int)eMissionCategoryType.Achievement } => Achievement,
                PACKET_REQ_ACCEPT_QUEST { quest_info.quest_category: QUEST_CATEGORY.SUB } => Errand,
                PACKET_REQ_ATTACH_COLLECTION_ITEM => Company,
                PACKET_REQ_LEVEL_UP_EQUIPMENT_ITEM or PACKET_REQ_ENCHANT_EQUIPMENT_ITEM => Enchant,
                PACKET_REQ_CRAFT_ITEM => Craft,
                PACKET_REQ_OPTION_REROLL_EQUIPMENT_ITEM => Option,
                PACKET_REQ_CALL_COLLECTION_ITEM call
                    when ConstItem.GetItemInfoBySN(call.serial_number) is { } item
                        && ConstItem.GetItemData(item) is { ItemType: (int)eItemType.Changeform } => Shape,
                PACKET_REQ_START_DISPATCH_MISSION => Dispatch,
                PACKET_REQ_INSERT_GEM_SOCKET_EQUIPMENT_ITEM => Gem,
                PACKET_REQ_QUICK_JOIN_DUNGEON => Dungeon,
                PACKET_REQ_SEARCH_JOIN_DUNGEON => Raid,
                _ => 0,
            }
        );
}

public partial interface IScreen
{
    void OfferLesson(int lesson);

    /// <summary>He needn't be asked any more.</summary>
    void ForgetLesson(int lesson);
}
