namespace Vandor.Client;

/// <summary>Component for a button that, while disabled, says why: as a tip under the pointer, and as a notice when pressed.</summary>
public sealed class WhyNot : Component
{
    const float TimeToRead = 4;

    string _why;

    /// <summary>Why the button is disabled; null while it is enabled.</summary>
    public string Words => Get<Button>().Interactable ? null : _why;

    /// <summary>Disables the button for the given reason, or enables it if the reason is null.</summary>
    public static void Set(Button button, string why)
    {
        button.Interactable = why == null;
        Tell(button, why);
    }

    /// <summary>Enables or disables the button. The key names the text shown while it is disabled.</summary>
    public static void Set(Button button, bool isOn, string key) => Set(button, isOn ? null : GetLanguageText(key));

    /// <summary>Sets only the reason, for a button that other code enables and disables.</summary>
    public static void Tell(Button button, string why)
    {
        var self = button.Owner.GetOrAdd<WhyNot>();
        self._why = why;
        if (button.Owner.Get<HoverTip>() == null)
            HoverTip.Set(button.Owner, () => self.Words);
    }

    protected override void OnPress(bool down)
    {
        if (!down || Words is not { } why)
            return;
        // Notices only exist in a zone. Elsewhere, such as at hero creation, use a system text.
        if (Globals._eSceneType == Globals.eSCENE_TYPE.GAMEZONE_SCENE)
            GameMsgCore.instance.Show_GameMsgNotice(why);
        else
            GameMsgCore.instance.Show_SystemMsgText(why, TimeToRead);
    }
}
