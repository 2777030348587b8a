namespace Vandor.Client;

// The rows of slots, of which one is in use.
public static partial class ConstSkill
{
    /// <summary>The next row, or the one before; from the last one the first follows.</summary>
    public static void ChangeGroup(int by)
    {
        var groups = _skillInfoMgr._groupSize;
        if (groups < 2)
            GameMsgCore.instance.Show_GameMsgNotice(ConstUtil.GetLanguageText("UI_Skill_OneGroup"));
        else
            GamePacket.instance.SendReq_SwitchSkillGroup((GetCurrentSkillGroupNo() + by + groups) % groups);
    }
}
