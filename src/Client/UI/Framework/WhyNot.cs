namespace Vandor.Client;

/// <summary>A grey button that says why it is grey to whoever presses it or rests the pointer on it.</summary>
public sealed class WhyNot : Component
{
    string _why;

    /// <summary>Without a reason the button can be pressed.</summary>
    public static void Set(Button button, string why)
    {
        button.Interactable = why == null;
        Tell(button, why);
    }

    /// <summary>Only the words, for a button that something else switches.</summary>
    public static void Tell(Button button, string why)
    {
        var self = button.Owner.GetOrAdd<WhyNot>();
        self._why = why;
        if (button.Owner.Get<HoverTip>() == null)
            HoverTip.Set(button.Owner, () => button.Interactable ? null : self._why);
    }

    protected override void OnPress(bool down)
    {
        if (down && _why != null && !Get<Button>().Interactable)
            GameMsgCore.instance.Show_GameMsgNotice(_why);
    }
}
