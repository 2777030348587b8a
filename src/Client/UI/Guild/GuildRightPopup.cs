namespace Vandor.Client;

/// <summary>Base class of popups that need a guild permission. They close as soon as the player loses it.</summary>
public abstract class GuildRightPopup<T> : ZonePopup<T>
    where T : GuildRightPopup<T>
{
    protected abstract GUILD_MEMBER_GRADE_AUTHORIZE_TYPE Right { get; }

    public override bool Lasts => ConstGuild.GetMyAuthorizeByType(Right);
}
