/*
 * Builds requests from live client state, such as the current zone, the player's position and
 * skill data, or the settings, and leaves out optional fields that have no meaning for the call.
 * Methods that need the current player send nothing if there is none. The hide options for helmet,
 * wings and costume are the one part with memory: SendLook stores its last request and counts the
 * unanswered ones, the Hides properties read that request while any is open, and LookAnswered
 * counts down. ForgetSession clears the count, after which the saved settings apply again.
 */
namespace Vandor.Client;

// Requests that need more than their arguments: they read the hero's state, or are sent only under a condition.
public sealed partial class GamePacket
{
    public void SendReq_AuthGame(string account, string token) =>
        Send(
            new PACKET_REQ_AUTH_GAME
            {
                account = account,
                access_token = token,
                client_os = Deployment.ClientOS,
                client_version = GUtilCore.GetAppVersion(),
                client_locale = SettingUIOptions.GetLanguageCode(),
                protocol_version = PROTOCOL_VERSION,
            }
        );

    /// <summary>
    /// The place is read at the moment of the call, so call this while the client still holds the
    /// zone it wants to return to. GetMyCharInfo must already have a result, as its zone parameter
    /// is read directly.
    /// </summary>
    public void SendReq_Reconnect() =>
        Send(
            new PACKET_REQ_RECONNECT
            {
                zone_id = GetCurrentZoneID(),
                zone_instance_id = GetCurrentChannelId(),
                zone_parameter = GetMyCharInfo()._zoneParameter,
            }
        );

    public void SendReq_CharList()
    {
        // Without a network nothing is sent and the caller isn't told, so don't wait for a
        // character list on the strength of this call alone.
        if (ZekoSessionMgr.instance.mGameSession.getNetwork != null)
            Send(new PACKET_REQ_CHAR_LIST());
    }

    public void SendReq_CastMoveInstance(
        CAST_INSTANCE_MOVE_TYPE moveType,
        long channelId,
        int zoneId,
        int difficulty,
        long target_player_id
    )
    {
        // Zero means "not given". Difficulty and target player are tied to the zone: with zoneId 0
        // both are dropped, whatever their values. For example, channelId 7 and zoneId 0 send only
        // the type and the channel.
        var request = new PACKET_REQ_CAST_MOVE_INSTANCE { type = moveType };
        if (channelId != 0)
            request.channel_id = channelId;
        if (zoneId != 0)
            (request.zone_id, request.zone_parameter, request.target_player_id) = (zoneId, difficulty, target_player_id);
        Send(request);
    }

    public void SendReq_ExecuteMoveInstance(CAST_INSTANCE_MOVE_TYPE moveType, long channelId)
    {
        var request = new PACKET_REQ_EXECUTE_MOVE_INSTANCE { type = moveType };
        if (channelId != 0)
            request.channel_id = channelId;
        Send(request);
    }

    /// <summary>
    /// Negative channel ids become 0, so -1 and 0 give the same request. Here channel_id is set
    /// even when it is 0.
    /// </summary>
    public void SendReq_MoveInstanceZone(int zoneId, long channelId) =>
        Send(new PACKET_REQ_MOVE_INSTANCE_ZONE { zone_id = zoneId, channel_id = Math.Max(0, channelId) });

    public void SendReq_MoveToGoalPos(Vector3 posCur, Vector3 posGoal, bool isSkillMove)
    {
        // Without a current player there is no controller to take the move mode from, so the
        // request is dropped. The choice below goes in order: a skill move wins over a rush run,
        // and a plain run is what remains, also when _simpleFSM is null.
        if (!GetCurrentPlayer().Is(out var me))
            return;
        Send(
            new PACKET_REQ_MOVE_TO_GOAL_COORDINATE
            {
                current_coordinate_info = Convert_CoordinateInfo(posCur),
                goal_coordinate_info = Convert_CoordinateInfo(posGoal),
                move_mode =
                    isSkillMove ? MOVE_MODE.MOVE_WITH_SKILL
                    : me.MyPlayerController._simpleFSM is { _isRushRun: true } ? MOVE_MODE.MOVE_FAST_RUN
                    : MOVE_MODE.MOVE_RUN,
            }
        );
    }

    public void SendReq_MoveStop(Vector3 posCur) =>
        Send(new PACKET_REQ_MOVE_STOP { current_coordinate_info = Convert_CoordinateInfo(posCur) });

    /// <summary>
    /// The enum's number itself is sent, so renumbering eCommonActionType would change what the
    /// server receives.
    /// </summary>
    public void SendReq_CommonAction(eCommonActionType actionType, long targetObjectId) =>
        Send(new PACKET_REQ_COMMON_ACTION { common_action_id = (int)actionType, target_object_id = targetObjectId });

    /// <summary>Sends the use of a skill. Pet skills have no direction, and skills that don't move the hero have no destination.</summary>
    public void SendReq_SkillCast(int skillId, List<long> lstTarget, bool bIsPetSkill, int skillFlag)
    {
        if (!GetCurrentPlayer().Is(out var me))
            return;
        // Ways reads the skill data held by the player's controller, not skillId, so that data
        // must already belong to this skill when the request is built.
        var (direction, goal) = Ways(me, bIsPetSkill);
        Send(
            new PACKET_REQ_SKILL_CAST
            {
                skill_id = skillId,
                target_list = { lstTarget ?? [] },
                direction_coordinate = direction,
                move_coordinate = goal,
            }
        );
    }

    public void SendReq_SkillMotion(int skillId, int skillMotionIndex, List<long> lstTarget, bool bIsPetSkill, int skillFlag)
    {
        if (!GetCurrentPlayer().Is(out var me))
            return;
        var (direction, goal) = Ways(me, bIsPetSkill);
        Send(
            new PACKET_REQ_SKILL_MOTION
            {
                skill_id = skillId,
                skill_motion_index = skillMotionIndex,
                target_list = { lstTarget ?? [] },
                direction_coordinate = direction,
                move_coordinate = goal,
            }
        );
    }

    /// <summary>
    /// Works out both coordinates for SendReq_SkillCast and SendReq_SkillMotion. For a pet the
    /// default tuple gives null for both. For the hero the direction is the way he faces, and the
    /// goal is null unless the skill has a move type other than None.
    /// </summary>
    static (COORDINATE_INFO Direction, COORDINATE_INFO Goal) Ways(BasePlayer me, bool isPet)
    {
        if (isPet)
            return default;
        var skill = me.MyPlayerController._netSkillInfo;
        return (
            Convert_CoordinateInfo(me.Forward),
            skill.moveMotionType == eMotionMoveType.None ? null : Convert_CoordinateInfo(skill.moveToPos)
        );
    }

    public void SendReq_SkillFire(int skillId, Vector3 pos, List<long> lstTarget) =>
        Send(
            new PACKET_REQ_SKILL_FIRE
            {
                skill_id = skillId,
                direction_coordinate = Convert_CoordinateInfo(pos),
                target_list = { lstTarget },
            }
        );

    /// <summary>Switches the skill group. Returns false if there is no such group.</summary>
    public bool SendReq_SwitchSkillGroup(int index)
    {
        // Valid indexes run from 0 to MAX_SKILLGROUP - 1. True means only that the request was
        // sent, not that the group has changed.
        if (index is < 0 or >= GConsts.MAX_SKILLGROUP)
            return false;
        Send(new PACKET_REQ_SWITCH_SKILL_GROUP { index = index });
        return true;
    }

    /// <summary>
    /// The last look request sent. It counts only while _looksAsked is above 0; after that it is
    /// out of date and must not be read.
    /// </summary>
    PACKET_REQ_CHAR_LOOK _askedLook;
    int _looksAsked;

    // The server expects all four options each time. Start from the last unanswered request, or the next one would undo it.
    void SendLook(bool? helmet = null, bool? wing = null, bool? costume = null, bool? costumeBack = null)
    {
        // Must be read before the count goes up, or an old request would pass for an open one. Say
        // nothing is hidden and the player hides the helmet, then the wings before an answer
        // comes: the second request takes helmet true from the first and adds wing true. From the
        // settings alone it would send helmet false.
        var asked = _looksAsked > 0 ? _askedLook : null;
        _looksAsked++;
        Send(
            _askedLook = new PACKET_REQ_CHAR_LOOK
            {
                option_hide_helm = helmet ?? asked?.option_hide_helm ?? IsHideHelmet(),
                option_hide_wing = wing ?? asked?.option_hide_wing ?? IsHideWing(),
                option_hide_costume = costume ?? asked?.option_hide_costume ?? IsHideCostume(),
                option_hide_costume_back = costumeBack ?? asked?.option_hide_costume_back ?? IsHideCostumeBack(),
            }
        );
    }

    // The player's last choice, answered or not. The switches use it, so that a second click takes effect at once.
    public bool HidesHelmet => _looksAsked > 0 ? _askedLook.option_hide_helm : IsHideHelmet();
    public bool HidesWing => _looksAsked > 0 ? _askedLook.option_hide_wing : IsHideWing();
    public bool HidesCostume => _looksAsked > 0 ? _askedLook.option_hide_costume : IsHideCostume();
    public bool HidesCostumeBack => _looksAsked > 0 ? _askedLook.option_hide_costume_back : IsHideCostumeBack();

    /// <summary>
    /// Call once for each answer. With two requests open, the first answer leaves 1, so the later
    /// choice still holds. The floor of 0 keeps an answer that comes after ForgetSession from
    /// making the count negative.
    /// </summary>
    public void LookAnswered() => _looksAsked = Math.Max(0, _looksAsked - 1);

    // The answers were lost with the session, so don't wait for them.
    static void ForgetSession() => instance._looksAsked = 0;

    public void SendReq_CharLookHideHelmet(bool hideHelmet) => SendLook(helmet: hideHelmet);

    public void SendReq_CharLookHideWing(bool hideWing) => SendLook(wing: hideWing);

    public void SendReq_CharLookHideCostume(bool hideCostume) => SendLook(costume: hideCostume);

    public void SendReq_CharLookHideCostumeBack(bool hideCostumeBack) => SendLook(costumeBack: hideCostumeBack);

    public void SendReq_BuyGoods(int goodsID, int shopID, bool isDiscount, int amount)
    {
        var goods = new GOODS_AMOUNT
        {
            shop_id = shopID,
            goods_id = goodsID,
            buy_discount = isDiscount,
        };
        // An amount of 1 or less is left unset: 3 is written to the packet, 1 is not.
        if (amount >= 2)
            goods.amount = amount;
        SendReq_BuyGoods([goods]);
    }

    public void SendReq_BuyGoods(List<GOODS_AMOUNT> goodsList) => Send(new PACKET_REQ_BUY_GOODS { goods_list = { goodsList } });

    public void SendReq_EndGather(long objectId, bool cancel)
    {
        var request = new PACKET_REQ_END_GATHER { object_id = objectId };
        // The field is written only for a cancelled gathering; a normal end leaves it unset.
        if (cancel)
            request.cancel = true;
        Send(request);
    }

    public void SendReq_QuickJoinParty(PARTY_OPTION option) => Send(new PACKET_REQ_QUICKJOIN_PARTY { party_option = option });

    public void SendReq_StopQuickJoinParty() => Send(new PACKET_REQ_STOP_QUICKJOIN_PARTY());

    public void SendReq_InviteDuel(long playerId, string charName)
    {
        // The notice appears right after sending, without an answer, so it tells the player that
        // the request went out and not that the duel was accepted.
        Send(new PACKET_REQ_INVITE_DUEL { player_id = playerId });
        GameMsgCore.instance.Show_GameMsgNotice(StringFormatKey("GameMsgNotice_Duel_SendRequest", charName));
    }

    public void SendReq_Chat(MESSAGE_TYPE type, string message, long charID)
    {
        var request = new PACKET_REQ_CHAT { message_type = type, message = message };
        if (charID != 0)
            request.target_char_id = charID;
        Send(request);
    }

    /// <summary>
    /// Sends all four options on every call, read from the settings, so change the setting first
    /// and call this afterwards.
    /// </summary>
    public void SendReq_SocialBlockOption() =>
        Send(
            new PACKET_REQ_SOCIAL_BLOCK_OPTION
            {
                social_block_option_list =
                {
                    new SOCIAL_BLOCK_OPTION
                    {
                        block_option_type = BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_INVITE_FRIEND,
                        is_block = SettingUIOptions._isBlockInviteFriend,
                    },
                    new SOCIAL_BLOCK_OPTION
                    {
                        block_option_type = BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_CHAT_PERSONAL,
                        is_block = SettingUIOptions._isBlockInviteWhisper,
                    },
                    new SOCIAL_BLOCK_OPTION
                    {
                        block_option_type = BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_INVITE_PARTY,
                        is_block = SettingUIOptions._isBlockInviteParty,
                    },
                    new SOCIAL_BLOCK_OPTION
                    {
                        block_option_type = BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_INVITE_DUEL,
                        is_block = SettingUIOptions._isBlockDuelRequest,
                    },
                },
            }
        );

    public void SendReq_AddGuildNotification(string title, string message, bool updateOption)
    {
        var request = new PACKET_REQ_ADD_GUILD_NOTIFICATION { notification_title = title, notification_message = message };
        if (updateOption)
            request.update_option = true;
        Send(request);
    }

    public void SendReq_OpenGuildRaid(long dungeonId, int zoneId, int zoneParameter) =>
        Send(
            new PACKET_REQ_OPEN_GUILD_RAID
            {
                dungeon_option = new INSTANCE_ZONE_OPTION
                {
                    dungeon_id = dungeonId,
                    zone_id = zoneId,
                    zone_parameter = zoneParameter,
                },
            }
        );
}
