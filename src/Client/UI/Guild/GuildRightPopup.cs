namespace Vandor.Client;

/// <summary>A popup for those who hold a right in the guild. It closes at once when they lose it.</summary>
public abstract class GuildRightPopup<T> : ZonePopup<T>
    where T : GuildRightPopup<T>
{
    protected abstract GUILD_MEMBER_GRADE_AUTHORIZE_TYPE Right { get; }

    public override bool Lasts => ConstGuild.GetMyAuthorizeByType(Right);
}
