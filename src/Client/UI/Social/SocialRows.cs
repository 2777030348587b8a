namespace Vandor.Client;

/// <summary>Helpers for list rows about a player.</summary>
static class SocialRows
{
    public static void ShowWho(RankBadge badge, Label name, int classId, int charLevel, string charName)
    {
        badge.Show(classId, charLevel);
        name.Text = GUtilCore.Literal(charName ?? "");
    }

    public static void ShowWho(RankBadge badge, Label name, CHAR_BASIC_INFO who) =>
        ShowWho(badge, name, who?.char_class ?? 0, who?.char_level ?? 0, who?.char_name);

    /// <summary>Like the other overloads, for rows that contain a "badge" and a "txt_name".</summary>
    public static void ShowWho(SceneObject row, int classId, int charLevel, string charName) =>
        ShowWho(GUtilCore.GetChild<RankBadge>(row, "badge"), GUtilCore.GetChild<Label>(row, "txt_name"), classId, charLevel, charName);

    /// <summary>Sets up a button in a menu about a player.</summary>
    public static void Show(Grid menu, string name, bool isShown, string why = null)
    {
        var button = GUtilCore.GetChild<Button>(menu.Owner, name);
        button.Owner.SetActive(isShown);
        WhyNot.Set(button, why);
    }
}

/// <summary>Component with a player's class, rank and level in small: the class icon on a shield in the rank's colour.</summary>
public sealed class RankBadge : Component
{
    public Sprite spr_rank,
        spr_label,
        spr_class;
    public Label txt_level;

    public void Show(int classId, int charLevel) =>
        GameUtil.SetCharacterRankAndClassAndLevel(spr_rank, spr_label, spr_class, txt_level, charLevel, classId);
}
