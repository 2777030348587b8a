namespace Vandor.Client;

/// <summary>Menu with actions for another player, such as whisper or duel. It opens when he is selected and closes when he
/// leaves.</summary>
public sealed class TargetContextMenu : Component
{
    public SceneObject root;
    public Label txt_name;
    public Button btn_whisper,
        btn_friend,
        btn_party,
        btn_look,
        btn_block,
        btn_duel;
    public SceneObject duel_lock;

    const float SlidesIn = 0.14f;
    static readonly Vector3 Aside = new(80, 0, 0);

    static TargetContextMenu _instance;

    static void ResetStatics() => _instance = null;

    BasePlayer mTargetEntity;

    public static bool IsOpen => _instance != null && _instance.mTargetEntity != null;

    long TargetId => mTargetEntity._netPlayerInfo._charId;
    int TargetParty => (int)mTargetEntity._netPlayerInfo._partyId;

    bool IsFriend => GetMyCharInfo().IsMyFriendCharId(TargetId);
    bool IsJoinable => !ConstParty.IsParty() && TargetParty > 0;

    protected override void OnCreated()
    {
        _instance = this;
        Explain(btn_whisper, static () => "UI_Chat_Channel_Whisper_Title");
        Explain(btn_friend, () => IsFriend ? "UI_Friend_Remove" : "UI_Friend_List_Request");
        Explain(btn_party, () => IsJoinable ? "UI_UserInfo_PartyJoin" : "UI_UserInfo_PartyInvite");
        Explain(btn_look, static () => "UI_Target_Look");
        Explain(btn_block, static () => "UI_UserInfo_UserBlock");
        Explain(btn_duel, static () => "UI_UserInfo_DuelRequest");
    }

    /// <summary>Sets the tip of a button. The icons have no captions, so the tip names the action or says why it is disabled.</summary>
    void Explain(Button button, Func<string> key) =>
        HoverTip.Set(
            button.Owner,
            () =>
                mTargetEntity == null ? ""
                : button.Get<WhyNot>().Is(out var grey) && grey.Words is { } why ? why
                : GetLanguageText(key())
        );

    /// <summary>Opens the menu for another player; any other entity closes it. The arena has no such menu.</summary>
    public static void SetActiveContextMenu(BaseEntity entity)
    {
        if (_instance == null)
            return;
        var before = _instance.mTargetEntity;
        _instance.mTargetEntity =
            entity.Is(out BasePlayer player)
            && player != GetCurrentPlayer()
            && ConstDungeon.GetDungeonInstanceType(GetMyCharInfo()._zoneId) != eInstanceType.Arena
                ? player
                : null;
        // When the box appears, it measures its place from the screen's edge. So an earlier slide must be over.
        if (_instance.mTargetEntity != before)
            _instance.Transform.LocalPosition = default;
        _instance.Refresh();
        if (_instance.mTargetEntity == null || _instance.mTargetEntity == before)
            return;
        _instance.Transform.LocalPosition = Aside;
        TweenPosition.Begin(_instance.Owner, SlidesIn, default);
    }

    protected override void OnUpdate()
    {
        // A destroyed entity equals null, so the menu closes when the player has left.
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
        root.SetActive(mTargetEntity != null);
        if (mTargetEntity == null)
            return;
        txt_name.Text =
            $"{StringFormatKey("UI_Char_Level", mTargetEntity._netObjectInfo._level)}  {GUtilCore.Literal(mTargetEntity._objectName)}";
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
        // The button soon means the opposite, so ignore the second click of a double click.
        btn_friend.Get<TouchArea>().ShowAnew();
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
        if (IsJoinable)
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
