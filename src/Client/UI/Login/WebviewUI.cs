using WebRequest = Vandor.Engine.WebRequest;

namespace Vandor.Client;

/// <summary>Component that shows the text of a web page. A link "message:word" sends that word to the client.</summary>
public sealed class WebviewUI : Component
{
    Action mCB_Agree;

    /// <summary>Called when loading has ended, with false if it failed.</summary>
    public Action<bool> Loaded { get; set; }

    public Action<string> Said { get; set; }

    public string Address { get; private set; } = "";

    /// <summary>Sets the action for the button below the page; without one the button closes the window.</summary>
    public void _SetCBAgree(Action callback) => mCB_Agree = callback;

    public void Load(string address)
    {
        Address = address;
        StopAllRoutines();
        StartRoutine(Fetch());
    }

    IEnumerator Fetch()
    {
        var label = GUtilCore.GetChild<Label>(Owner, "Scroll/txt_page");
        if (label == null)
            yield break;
        label.Text = GetLanguageText("UI_Web_Loading");
        var request = WebRequest.Get(Address, 10, SettingUIOptions.GetLanguageCode());
        yield return request;
        label.Text = request.Succeeded ? PageText.Read(request.Text, Address) : GetLanguageText("UI_Web_Missing");
        var scroll = GUtilCore.GetChild<ScrollView>(Owner, "Scroll");
        if (scroll != null)
            scroll.ResetPosition();
        if (!request.Succeeded)
            GLog.LogWarning("A page can't be shown: " + request.Error);
        Loaded?.Invoke(request.Succeeded);
    }

    [Callable]
    public void OnClick_Page()
    {
        var label = GUtilCore.GetChild<Label>(Owner, "Scroll/txt_page");
        var link = label == null ? "" : label.GetTouchedLink();
        if (link.StartsWith(PageText.Message, StringComparison.Ordinal))
            Say(link[PageText.Message.Length..]);
        else if (link.Length > 0)
            Load(link);
    }

    // Without a handler, the message "close" closes the window.
    void Say(string message)
    {
        if (Said != null)
            Said(message);
        else if (message.Equals("close", StringComparison.OrdinalIgnoreCase))
            OnClick_Close();
    }

    [Callable]
    public void OnClick_Close()
    {
        if (mCB_Agree != null)
            mCB_Agree();
        else
            GUtilCore.SafeDestroy(Owner);
    }
}
