namespace Vandor.Client;

/// <summary>My company: who they are and how they fare.</summary>
public sealed class MainUI_PartyController : Component
{
    public SceneObject list,
        btn_leave,
        none;

    public static MainUI_PartyController instance { get; private set; }

    static void ResetStatics() => instance = null;

    readonly List<PARTY_MEMBER_INFO> _others = [];

    protected override void OnCreated() => instance = this;

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    // What befalls my companions comes with many messages.
    protected override void OnEnabled() => Repeat(RefreshPartyInfo, 0, 0.5f);

    protected override void OnDisabled() => Cancel(RefreshPartyInfo);

    public void RefreshPartyInfo()
    {
        _others.Clear();
        foreach (var member in ConstParty.GetPartyInfo().member_list)
            if (member.char_id != ConstUtil.GetMyCharInfo()._charId)
                _others.Add(member);
        GUtil.FillRows(list, _others, Show);
        btn_leave.SetActive(ConstParty.IsParty());
        none.SetActive(!ConstParty.IsParty());
        btn_leave.Transform.LocalPosition = btn_leave.Transform.LocalPosition with { Y = -56 * _others.Count - 22 };
    }

    static void Show(SceneObject card, PARTY_MEMBER_INFO member)
    {
        GUtil.SetUILabelText(card, "txt_name", GUtilCore.Literal(member.name));
        GUtil.SetUILabelText(card, "txt_level", member.level.ToString());
        GUtil.SetUISpriteAtlasSpr(card, "spr_class", "MainUI_Atlas2", "00_spr_class_" + member.class_id);
        card.Find("spr_leader").SetActive(ConstParty.IsMyPartyLeader(member.char_id));
        ShowHealth(card, member);
    }

    static void ShowHealth(SceneObject card, PARTY_MEMBER_INFO member)
    {
        var (hp, most, shield) = (
            ConstParty.GetPartyMemberStatValue(member, STAT_TYPE.HP),
            ConstParty.GetPartyMemberStatValue(member, STAT_TYPE.MaxHP),
            ConstParty.GetPartyMemberStatValue(member, STAT_TYPE.Shield)
        );
        card.Find("gauge/fill").Get<Sprite>().Fill = most < 1 ? 0 : hp / Math.Max(most, hp + shield);
        card.Find("txt_name").Get<Label>().Alpha = hp > 0 || most < 1 ? 1 : 0.5f;
    }

    public void SetPartyMemberHP(long charID, float curHP) => ShowHealthOf(charID);

    public void SetPartyMemberShield(long charID, float shield) => ShowHealthOf(charID);

    void ShowHealthOf(long charId)
    {
        var card = _others.FindIndex(member => member.char_id == charId);
        if (card >= 0 && card < list.Transform.ChildCount)
            ShowHealth(list.Transform.GetChild(card).Owner, _others[card]);
    }

    [Callable]
    public void OnClick_Leave() =>
        GameMsgCore.instance.Show_GameMsgBox(
            ConstUtil.GetLanguageText("UI_System_Notice"),
            ConstUtil.GetLanguageText("UI_Party_Leave_Confirm"),
            eMsgBoxType.YesNo,
            (_, yes) =>
            {
                if (yes)
                    GamePacket.instance.SendReq_LeaveParty();
            }
        );
}
