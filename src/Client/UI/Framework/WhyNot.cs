namespace Vandor.Client;

/// <summary>A grey button that says why it is grey to whoever presses it or rests the pointer on it.</summary>
public sealed class WhyNot : Component
{
    const float TimeToRead = 4;

    string _why;

    /// <summary>Null while it can be pressed.</summary>
    public string Words => Get<Button>().Interactable ? null : _why;

    /// <summary>Without a reason the button can be pressed.</summary>
    public static void Set(Button button, string why)
    {
        button.Interactable = why == null;
        Tell(button, why);
    }

    /// <summary>The key of what one reads while it is off.</summary>
    public static void Set(Button button, bool isOn, string key) => Set(button, isOn ? null : GetLanguageText(key));

    /// <summary>Only the words, for a button that something else switches.</summary>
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
        // Notices belong to the zone. Who makes his hero stands before it.
        if (Globals._eSceneType == Globals.eSCENE_TYPE.GAMEZONE_SCENE)
            GameMsgCore.instance.Show_GameMsgNotice(why);
        else
            GameMsgCore.instance.Show_SystemMsgText(why, TimeToRead);
    }
}
