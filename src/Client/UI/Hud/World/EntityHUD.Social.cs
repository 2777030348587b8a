/*
 * Fills the social parts of a name plate: guild line, speech bubble, bounty and the place of the
 * dialogue icon. SetGuildInfo remembers in _isGuild whether there is a guild, and
 * SetGuildInfoVisible and RefreshBountyCoinPosition rely on that later. Changes to guild, chat or
 * bounty visibility end by placing the bounty again. SetChat shows the bubble and schedules
 * HideChat to close it.
 */
using System.Globalization;

namespace Vandor.Client;

// Guild, speech bubble, bounty and quest mark of a name plate.
public sealed partial class EntityHUD
{
    const int LongestChat = 25;
    const float ChatTime = 10;
    static readonly Color OwnGuild = new(0, 1, 0);
    static readonly Vector3 LargeFlag = new(1.5f, 1.5f, 1.5f);

    public SceneObject guild,
        GuildMark,
        chat;
    public Label txt_guild,
        txt_chat,
        txt_coin;
    public Table bounty;

    Vector3 mGuildPos,
        mPKPos;

    // ---- Guild

    public override void SetGuildInfo(long charId, long guildId, string guildName, GUILD_MARK_INFO mark)
    {
        var my = GetMyCharInfo();
        guild.SetActive(guildId != 0 && IsNameShown);
        if (guildId != 0)
        {
            txt_guild.Text = guildName;
            txt_guild.Color = charId != my._charId && GetCurrentGuildID() > 0 && guildId == GetCurrentGuildID() ? OwnGuild : Color.White;
            GuildMark.SetActive(mark != null);
            if (mark != null)
            {
                ConstGuild.SetGuildMark(GuildMark, mark);
                GUtilCore.GetChild(GuildMark, "spr_guild_mark").Transform.LocalScale = mark.nationalflag_id > 0 ? LargeFlag : Vector3.One;
            }
            // Puts the mark left of the centred name, so the text must be set before its width is
            // read. A printed width of 90 gives (45 + 15) / 60 = 1 unit.
            GuildMark.Transform.LocalPosition = new(-(txt_guild.PrintedSize.X / 2 + 15) / 60, 0, 0);
        }
        // Must be set before RefreshBountyCoinPosition, which chooses the place by it.
        _isGuild = guildId != 0;
        RefreshSprIconPos();
        RefreshBountyCoinPosition();
    }

    public override void SetGuildInfoVisible(bool visible)
    {
        guild.SetActive(visible && _isGuild);
        RefreshSprIconPos();
        RefreshBountyCoinPosition();
    }

    // ---- Chat

    public override void SetChat(int messageType, string message)
    {
        // Stops the timer of the previous message. Otherwise a message that comes 8 seconds after
        // another would vanish after 2 seconds instead of 10.
        Cancel(HideChat);
        SetChatVisible(true);
        // Shortening comes before Literal, so that the limit counts the characters of the message
        // itself. The closing tag ends the colour of the message type.
        txt_chat.Text = $"{GetChatBBCCode((MESSAGE_TYPE)messageType)}{GUtilCore.Literal(Shorten(message ?? ""))}[-]";
        Delay(HideChat, ChatTime);
    }

    /// <summary>Cuts between whole characters, because one character can consist of several code points.</summary>
    static string Shorten(string message)
    {
        var letters = new StringInfo(message);
        // 25 characters stay whole, while 26 become the first 25 and three dots.
        return letters.LengthInTextElements <= LongestChat ? message : letters.SubstringByTextElements(0, LongestChat) + "...";
    }

    public void HideChat() => SetChatVisible(false);

    public override void SetChatVisible(bool visible)
    {
        chat.SetActive(visible);
        // The bubble sits lowest without a name, higher above a name and highest above name and
        // guild.
        if (visible)
            chat.Transform.LocalPosition = new(
                0,
                !IsNameShown ? 0.35f
                    : guild.Active ? 0.85f
                    : 0.609f,
                0
            );
        RefreshBountyCoinPosition();
    }

    // ---- Bounty

    static float LeastBounty => ConstDataMgr.GetDesignerConfigValue("PK_BountyGold_ToNotice", 0f);

    public override void SetBountyCoin(int coin)
    {
        // Stored before the early return, because SetBountyCoinVisible checks this amount later.
        mBountyCoin = coin;
        if (mIsMyAvatar && !SettingUIOptions._displayNickName)
            return;
        txt_coin.Text = GUtilCore.NumberToCommaText(coin);
        SetBountyCoinVisible(LeastBounty <= coin);
        if (bounty.Owner.Active)
            bounty.Reposition();
    }

    public void SetBountyCoinVisible(bool visible)
    {
        // The caller's wish is not enough: the amount must also reach the limit, and 0 stays
        // hidden even when the limit is 0.
        bounty.Owner.SetActive(visible && mBountyCoin > 0 && LeastBounty <= mBountyCoin);
        RefreshBountyCoinPosition();
    }

    /// <summary>Places the bounty above the guild name, or in its place if there is none.</summary>
    public void RefreshBountyCoinPosition() => bounty.Transform.LocalPosition = _isGuild ? mPKPos : mGuildPos;

    // ---- Quest marks

    bool _marked;

    /// <summary>Moves the dialogue icon aside while a quest mark is shown.</summary>
    void RefreshQuestMark()
    {
        var mark = mEntityType == eEntityType.NPC ? QuestMarks.GetQuestMark(mEntityID) : null;
        var marked = mark != null && mark.IsShown;
        // The icon is moved only when the state changes, so repeated calls cost little.
        if (_marked == marked)
            return;
        _marked = marked;
        spr_dialog.Transform.LocalPosition = marked ? DialogIconPos with { X = -0.6f } : DialogIconPos;
    }
}
