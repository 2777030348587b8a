namespace Vandor.Client;

/// <summary>What all rows that name somebody have in common.</summary>
static class SocialRows
{
    public static void ShowWho(Sprite spr, Label level, Label name, int classId, int charLevel, string charName)
    {
        if (GExcelTableMgr.ClassTable.TryGetData(classId) is { } row)
            GUtil.SetUISpriteAtlasSpr(spr, "MainUI_Atlas2", row.IconSprite);
        level.Text = GUtilCore.GetShowLevel(charLevel).ToString();
        name.Text = GUtilCore.Literal(charName ?? "");
    }

    /// <summary>The same, where the row calls its parts so and has room for the word.</summary>
    public static void ShowWho(SceneObject row, int classId, int charLevel, string charName)
    {
        var level = GUtilCore.GetChild<Label>(row, "txt_level");
        ShowWho(
            GUtilCore.GetChild<Sprite>(row, "spr_class"),
            level,
            GUtilCore.GetChild<Label>(row, "txt_name"),
            classId,
            charLevel,
            charName
        );
        level.Text = StringFormatKey("UI_Char_Level", charLevel);
    }

    /// <summary>A button of the menu about somebody.</summary>
    public static void Show(Grid menu, string name, bool isShown, bool isEnabled = true)
    {
        var button = GUtilCore.GetChild<Button>(menu.Owner, name);
        button.Owner.SetActive(isShown);
        button.Interactable = isEnabled;
    }

    /// <summary>In the lists of guilds and ranks, which have marks of their own for the classes.</summary>
    public static void ShowWho(Sprite spr, Label level, Label name, CHAR_BASIC_INFO who)
    {
        GUtil.SetUISprite(spr, GetCharClassIcon(who?.char_class ?? 0, true));
        level.Text = $"Lv.{GUtilCore.GetShowLevel(who?.char_level ?? 0)}";
        name.Text = GUtilCore.Literal(who?.char_name ?? "");
    }
}
