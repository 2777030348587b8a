namespace Vandor.Client;

// The rows of slots, of which one is in use.
public static partial class ConstSkill
{
    /// <summary>The next row, or the one before.</summary>
    public static void ChangeGroup(int by)
    {
        if (_skillInfoMgr._groupSize < 2)
            GameMsgCore.instance.Show_GameMsgNotice(GetLanguageText("UI_Skill_OneGroup"));
        else if (by < 0)
            BattleUIWnd.instance.OnClick_Group_Left();
        else
            BattleUIWnd.instance.OnClick_Group_Right();
    }
}
