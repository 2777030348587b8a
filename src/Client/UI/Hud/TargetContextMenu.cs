namespace Vandor.Client;

/// <summary>What one can do with another player: opens when he is clicked, and goes with him.</summary>
public sealed class TargetContextMenu : Component
{
    public SceneObject root;
    public Label txt_name,
        txt_friend,
        txt_party;
    public Button btn_block,
        btn_duel;
    public SceneObject duel_lock;

    const float ComesIn = 0.14f;

    static TargetContextMenu _instance;

    static void ResetStatics() => _instance = null;

    BasePlayer mTargetEntity;

    public static bool IsOpen => _instance != null && _instance.mTargetEntity != null;

    long TargetId => mTargetEntity._netPlayerInfo._charId;
    int TargetParty => (int)mTargetEntity._netPlayerInfo._partyId;

    protected override void OnCreated() => _instance = this;

    /// <summary>Anything but another player closes it. In the arena there's nothing to ask of anybody.</summary>
    public static void SetActiveContextMenu(BaseEntity entity)
    {
        if (_instance == null)
            return;
        _instance.mTargetEntity =
            entity.Is(out BasePlayer player)
            && player != GetCurrentPlayer()
            && ConstDungeon.GetDungeonInstanceType(GetMyCharInfo()._zoneId) != eInstanceType.Arena
                ? player
                : null;
        _instance.Refresh();
    }

    protected override void OnUpdate()
    {
        // A destroyed target equals null: whoever leaves takes the menu along.
        if (mTargetEntity == null)
        {
            if (root.Active)
                root.SetActive(false);
        }
        else if (Clock.Frame % 30 == 0)
            Refresh();
    }

    public void Refresh()
    {
        if (mTargetEntity != null && !root.Active)
        {
            Get<Panel>().Alpha = 0;
            TweenAlpha.Begin(Owner, ComesIn, 1);
        }
        root.SetActive(mTargetEntity != null);
        if (mTargetEntity == null)
            return;
        txt_name.Text =
            $"{StringFormatKey("UI_Char_Level", mTargetEntity._netObjectInfo._level)}  {GUtilCore.Literal(mTargetEntity._objectName)}";
        txt_friend.Text = GetLanguageText(GetMyCharInfo().IsMyFriendCharId(TargetId) ? "UI_Friend_Remove" : "UI_Friend_List_Request");
        txt_party.Text = GetLanguageText(!ConstParty.IsParty() && TargetParty > 0 ? "UI_UserInfo_PartyJoin" : "UI_UserInfo_PartyInvite");
        WhyNot.Set(
            btn_duel,
            GExcelTableMgr.ZoneTable.GetData(GetMyCharInfo()._zoneId) is { IsInstanceZone: 0 }
                ? null
                : GetLanguageText("UI_UserInfo_NoDuelHere")
        );
        duel_lock.SetActive(!btn_duel.Interactable);
        WhyNot.Set(btn_block, !GetMyCharInfo().IsTargetExistBlockList(TargetId), "UI_UserInfo_BlockedAlready");
    }

    [Callable]
    public void OnClick_Whisper()
    {
        if (mTargetEntity != null)
            ChatBoard.ShowWhisperTab(
                TargetId,
                mTargetEntity._objectName,
                mTargetEntity._netObjectInfo._level,
                mTargetEntity._netObjectInfo._classId
            );
    }

    [Callable]
    public void OnClick_Friend()
    {
        if (mTargetEntity == null)
            return;
        var known = GetMyCharInfo()._allFriendInfoList.Find(friend => friend.char_id == TargetId);
        if (known?.friend_state == FRIEND_INFO.FRIEND_STATE.FRIEND)
            GamePacket.instance.SendReq_DeleteFriend(TargetId);
        else
            ConstSocial.AskFriend(TargetId, mTargetEntity._objectName);
    }

    [Callable]
    public void OnClick_Party()
    {
        if (mTargetEntity == null)
            return;
        if (!ConstParty.IsParty() && TargetParty > 0)
            GamePacket.instance.SendReq_JoinSearchParty(TargetParty);
        else if (TargetParty > 0)
            GameMsgCore.Notice("GameMsgNotice_Party_AlreadyParty");
        else
            ConstSocial.InviteToParty(mTargetEntity._objectName);
    }

    [Callable]
    public void OnClick_BlockPlayer()
    {
        if (mTargetEntity != null)
            ConstSocial.AskToBlock(TargetId, mTargetEntity._objectName);
    }

    [Callable]
    public void OnClick_Look()
    {
        if (mTargetEntity == null)
            return;
        GamePacket.instance.SendReq_ReferenceChar(TargetId);
        Unanswered.ShowWait();
    }

    [Callable]
    public void OnClick_InviteDuel()
    {
        if (mTargetEntity != null)
            ConstSocial.InviteDuel(TargetId, mTargetEntity._objectName);
    }

    [Callable]
    public void OnClick_Close() => SetActiveContextMenu(null);
}
