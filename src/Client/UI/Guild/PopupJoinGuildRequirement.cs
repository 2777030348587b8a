/*
 * Edits the conditions for joining the guild, in a full popup and through a single switch on the
 * social window. Both work on a copy made by ConstGuild.CopyJoinGuildRequirement and send the
 * whole set of conditions to the server. In the popup, SetPopupJoinGuildRequirement loads the
 * copy, the change handlers correct and store the numbers, and OnClick_Ok adds the join type and
 * sends. The switch copies the current conditions afresh at each click and changes only auto_join.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Popup for the guild's requirements: minimum level and battle power, and whether applicants need approval.</summary>
public sealed class PopupJoinGuildRequirement : GuildRightPopup<PopupJoinGuildRequirement>
{
    protected override GUILD_MEMBER_GRADE_AUTHORIZE_TYPE Right =>
        GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_JOIN_REQUIREMENT;

    public TextInput input_level,
        input_power;
    public DropDown btn_join_type;

    /// <summary>
    /// One working copy, overwritten each time the popup is opened, so edits that were not sent are
    /// dropped.
    /// </summary>
    readonly GUILD_JOIN_REQUIREMENT_INFO mJoinInfo = new();

    public void SetPopupJoinGuildRequirement()
    {
        Show();
        ConstGuild.CopyJoinGuildRequirement(mJoinInfo);
        // The order matters: index 0 means approval and index 1 free entry, and OnClick_Ok reads
        // the index back the same way.
        btn_join_type.Items = [GetLanguageText("UI_Guild_JoinType_NeedApproval"), GetLanguageText("UI_Guild_JoinType_Free")];
        btn_join_type.Index = mJoinInfo.auto_join ? 1 : 0;
        input_level.Text = Plain(mJoinInfo.min_level);
        input_power.Text = Plain(mJoinInfo.min_power);
    }

    /// <summary>
    /// Writes digits without separators or local signs, so that Read can parse the text again and
    /// compare it with what was typed.
    /// </summary>
    static string Plain(int value) => value.ToString(CultureInfo.InvariantCulture);

    /// <summary>Reads a number, and corrects the text field if it is invalid or out of range.</summary>
    static int Read(TextInput input, int most)
    {
        // With a limit of 100, "250" becomes 100 and "-5" becomes 0. Text that isn't a number, is
        // empty or doesn't fit an int also becomes 0.
        var value = int.TryParse(input.Text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var read)
            ? Math.Clamp(read, 0, most)
            : 0;
        // The field is written only if its text differs: "007" turns into "7", while "7" is left
        // alone.
        if (input.Text != Plain(value))
            input.Text = Plain(value);
        return value;
    }

    [Callable]
    public void OnChange_Level() => mJoinInfo.min_level = Read(input_level, (int)ConstDataMgr.GetDesignerConfigValue("MaxLevel", 100f));

    [Callable]
    public void OnChange_Power() => mJoinInfo.min_power = Read(input_power, int.MaxValue);

    [Callable]
    public void OnClick_Ok()
    {
        // Read lets 0 through, for instance while the field is empty, so the lowest level of 1 is
        // enforced only when sending.
        mJoinInfo.min_level = Math.Max(1, mJoinInfo.min_level);
        mJoinInfo.auto_join = btn_join_type.Index == 1;
        GamePacket.instance.SendReq_ChangeJoinRequirementGuild(mJoinInfo);
        CloseSelf();
    }
}

/// <summary>Component of the social window's guild page, which only has a switch to accept all applicants.</summary>
public sealed class SocialGuildController : Component
{
    public SceneObject NoGuild,
        HasGuild;
    public Button btn_auto_accept;

    bool mIsAutoJoin;

    /// <summary>
    /// Takes the switch's state from the guild's record, replacing what an earlier click has set.
    /// Without a guild it stops after swapping the two panels.
    /// </summary>
    public void ShowGuildBoard()
    {
        NoGuild.SetActive(!ConstGuild.IsGuild());
        HasGuild.SetActive(ConstGuild.IsGuild());
        if (!ConstGuild.IsGuild())
            return;
        mIsAutoJoin = ConstGuild.GetGuildJoinRequirementInfo().auto_join;
        btn_auto_accept.NormalSprite = mIsAutoJoin ? "10_btn_on" : "10_btn_off";
        WhyNot.Set(
            btn_auto_accept,
            ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_JOIN_REQUIREMENT),
            "UI_Guild_NoRight"
        );
    }

    /// <summary>Sends a changed copy; the guild's record itself changes when the server confirms.</summary>
    [Callable]
    public void OnClick_AutoAccept()
    {
        // The switch turns at once, without waiting for the server's answer.
        mIsAutoJoin = !mIsAutoJoin;
        btn_auto_accept.NormalSprite = mIsAutoJoin ? "10_btn_on" : "10_btn_off";
        var terms = new GUILD_JOIN_REQUIREMENT_INFO();
        // The request carries all conditions, so the minimum level and power must be copied too or
        // they would be sent blank.
        ConstGuild.CopyJoinGuildRequirement(terms);
        terms.auto_join = mIsAutoJoin;
        GamePacket.instance.SendReq_ChangeJoinRequirementGuild(terms);
    }
}
