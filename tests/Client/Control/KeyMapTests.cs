/*
 * Tests the mapping of keys to actions: its defaults, its saved form, the names shown to the
 * player, the settings popup that changes it, and the gamepad. Input is simulated by setting
 * Platform.Next and then calling Steps, since the client sees new input only in a step. The
 * manager is reached through Keys, and the saved text through Preferences.
 */
namespace Vandor.Client.Tests;

public class KeyMapTests : ClientTest
{
    /// <summary>
    /// Each pair is the number of an action and that of its key: 11.49 puts Skill_1 on the 1 key,
    /// 101.119 puts Move_Forward on W. The saved text ends with a comma.
    /// </summary>
    const string DefaultText =
        "11.49,12.50,13.51,14.52,15.53,16.54,17.55,18.56,27.113,28.101,101.119,102.115,103.97,104.100,19.256,24.102,105.32,25.9,26.114,203.105,202.107,201.112,204.111,205.104,206.106,207.109,29.57,20.122,21.120,22.99,23.118,30.103,208.98,209.291,";

    static KeyboardShortCutManager Keys => KeyboardShortCutManager.instance;

    /// <summary>
    /// Holds the keys together for one frame and releases them for another, so that the next call
    /// counts as a new press.
    /// </summary>
    void Press(params Key[] keys)
    {
        foreach (var key in keys)
            Platform.Next.Held[(int)key] = true;
        Steps();
        foreach (var key in keys)
            Platform.Next.Held[(int)key] = false;
        Steps();
    }

    [Fact]
    public void DefaultKeysAreStoredAndReadBack()
    {
        Assert.Equal(Key.W, Keys.GetMappedKey(eShortcutType.Move_Forward));
        Assert.Equal(DefaultText, Preferences.GetText(KeyboardShortCutManager.strKeyMappingSaveKey));
        Assert.Equal(
            ("1", "Keypad0", ""),
            (Keys.GetKeyString(eShortcutType.Skill_1), Keys.GetKeyString(eShortcutType.BasicAttack), Keys.GetKeyString(eShortcutType.UI))
        );
        // Keys are mapped by position, and shown with the letter that this keyboard has there: here a German one.
        Platform.Next.Letters = "ß´qwertzuiopü+asdfghjklöä^#yxcvbnm,.-";
        Steps();
        // Potion_HP lies on the key that is Z on an English keyboard and Y on a German one. The
        // key at the place of the slash has a minus sign there, which is shown as a word. Digits
        // and Tab keep their names.
        Assert.Equal(
            ("Y", "W", "Ö", "Minus", "1", "Tab"),
            (
                Keys.GetKeyString(eShortcutType.Potion_HP),
                Keys.GetKeyString(eShortcutType.Move_Forward),
                KeyboardShortCutManager.GetKeyString(Key.Semicolon),
                KeyboardShortCutManager.GetKeyString(Key.Slash),
                Keys.GetKeyString(eShortcutType.Skill_1),
                Keys.GetKeyString(eShortcutType.Look_At_Target)
            )
        );
        // An action without a key must not react to the back key, although both are stored as Escape.
        Platform.Next.Held[(int)Key.Escape] = Platform.Next.Held[(int)Key.D] = true;
        Steps();
        Assert.False(Keys.GetKey(eShortcutType.UI));
        // D alone moves along the first axis only. With keyboard play switched off, the same held
        // key gives 0.
        Assert.Equal((1, 0), (Keys.GetAxis(true), Keys.GetAxis(false)));
        KeyboardShortCutManager.IsKeyboardPlay = false;
        Assert.Equal(0, Keys.GetAxis(true));
    }

    [Fact]
    public void TextsNameTheCurrentKeys()
    {
        Keys.ChangeShortcutKey(eShortcutType.Mount, Key.Keypad5);
        Keys.ChangeShortcutKey(eShortcutType.Auto, Key.None);
        // Only names of actions are replaced; {0} must survive for a later formatting.
        Assert.Equal("Num 5, 1 and {0}", Keys.NameKeys("{Mount}, {Skill_1} and {0}"));
        // The Korean particle depends on the final sound of the word before it. The digit 1 is
        // read "il", which ends in a consonant, so 을 is chosen from the pair.
        Assert.Equal("1을 누르세요.", Keys.NameKeys("{Skill_1}을(를) 누르세요."));
        Assert.DoesNotContain("None", Keys.NameKeys("{Auto}"));
    }

    [Fact]
    public void InvalidPartsOfASavedKeyMapAreLoggedAndSkipped()
    {
        // The first part is valid and puts Skill_1 on X, number 120. The key in 12.x isn't a
        // number, so Skill_2 keeps its default, the 2 key. The text has empty parts too, but only
        // three errors are expected.
        Preferences.Set(KeyboardShortCutManager.strKeyMappingSaveKey, "11.120,,12.x,13,14.99999,");
        Assert.Equal((Key.X, Key.Alpha2), (Keys.GetMappedKey(eShortcutType.Skill_1), Keys.GetMappedKey(eShortcutType.Skill_2)));
        Assert.Equal(
            ["Invalid Key Mapping Data : 02", "Invalid Key Mapping Data : 00", "Invalid Key Mapping Data : 02"],
            Lines.Errors.Select(line => line.ToString()[line.ToString().IndexOf("Invalid")..])
        );
    }

    [Fact]
    public void KeysChangeOnlyWhenApplied()
    {
        var popup = Objects.Copy(Resources.Load<SceneObject>("ingame_popupui", "PopupControlPC"));
        popup.SetActive(true);
        var panel = popup.GetInChildren<PC_Settings_ShortCut>();
        SettingUnit Row(eShortcutType type) => popup.GetAllInChildren<SettingUnit>().Single(row => row.Type == type);
        // A click on the row's button makes it wait for a key; the next press is then its choice.
        void Take(eShortcutType type, params Key[] keys)
        {
            Row(type).OnClickButton();
            Press(keys);
        }

        Take(eShortcutType.Skill_1, Key.W);
        Take(eShortcutType.Skill_2, Key.S);
        // W belonged to Move_Forward, so giving it to Skill_1 leaves that row without a key. This
        // happens only in the popup: the map in use still has W for walking, and a cancel brings
        // the rows back.
        Assert.Equal((Key.W, Key.None), (Row(eShortcutType.Skill_1).Key, Row(eShortcutType.Move_Forward).Key));
        Assert.Equal("None", Row(eShortcutType.Move_Forward).strKey.Text);
        Assert.Equal(Key.W, Keys.GetMappedKey(eShortcutType.Move_Forward));
        panel.OnClick_Cancel();
        Assert.Equal((Key.W, Key.S), (Row(eShortcutType.Move_Forward).Key, Row(eShortcutType.Move_Back).Key));

        // The back key that cancels the choice of a key doesn't close the popup as well; the next one does.
        foreach (var back in (Key[])[Key.Escape, Key.Pad0 + 7])
        {
            // Button 7 of the gamepad acts as a back key, just as Escape does.
            Take(eShortcutType.Skill_1, back);
            Assert.False(popup.Get<PopupControlPC>().CloseUI());
            Press(back);
            Assert.True(popup.Get<PopupControlPC>().CloseUI());
        }
        // The left mouse button can't be chosen, so the row keeps its key.
        Take(eShortcutType.Skill_1, Key.Mouse0);
        Assert.Equal(Key.Alpha1, Row(eShortcutType.Skill_1).Key);
        Take(eShortcutType.Skill_1, Key.W);
        panel.OnClick_Apply();
        // A cancel after applying must not undo the change.
        panel.OnClick_Cancel();
        Assert.Equal((Key.W, Key.None), (Keys.GetMappedKey(eShortcutType.Skill_1), Keys.GetMappedKey(eShortcutType.Move_Forward)));
        Assert.Contains("11.119,", Preferences.GetText(KeyboardShortCutManager.strKeyMappingSaveKey));

        popup.GetInChildren<PopupControlPC>().OnClickTab_ControlMode();
        var clicks = popup.GetInChildren<PC_Settings_ControlMode>();
        clicks.OnClick_ExpertMode();
        clicks.OnClick_Apply();
        Assert.Equal((ePCControlType.Expert, 1), (Keys.PCControlType, Preferences.GetInt(KeyboardShortCutManager.strControlModeSaveKey)));
    }

    [Fact]
    public void GamepadButtonsWorkOnlyWhileItIsConnected()
    {
        // The button and the axis are set before a gamepad is connected and must have no effect
        // yet. Adding its name to Pads is all that changes afterwards.
        Platform.Next.Held[(int)Key.Pad0 + 6] = true;
        Platform.Next.Axes[2] = 0.5f;
        Steps();
        Assert.Equal(
            (false, 0),
            (GJoypadMapping.IsJoyActBtn_Pressed(eJoyBtnAct.SkillEvade), GJoypadMapping.GetJoyActAxis_Value(eJoyAxisAct.CamRotX))
        );
        Assert.Equal("", GJoypadInput.GetDesc());
        Platform.Next.Pads = ["a pad"];
        Steps();
        Assert.Equal(
            (true, 0.5f),
            (GJoypadMapping.IsJoyActBtn_Pressed(eJoyBtnAct.SkillEvade), GJoypadMapping.GetJoyActAxis_Value(eJoyAxisAct.CamRotX))
        );
        // Buttons are counted from 0 but axes from 1: Pad0 + 6 is Joy_Btn_06, while Axes[2] is
        // Joy_Axis_03.
        Assert.Equal("Joy_Btn_06 Joy_Axis_03(0.5) ", GJoypadInput.GetDesc());
        Assert.Equal(
            (eJoyBtnKey.Joy_Btn_06, eJoyAxisKey.Joy_Axis_03),
            (GJoypadInput.Get_PressedJoyBtn(), GJoypadInput.GetPressed_AixsBtn())
        );
        // Actions on other buttons and axes must stay at rest.
        Assert.False(GJoypadMapping.IsJoyActBtn_Pressed(eJoyBtnAct.Minimap));
        Assert.Equal(0, GJoypadMapping.GetJoyActAxis_Value(eJoyAxisAct.Skill03));
    }
}
