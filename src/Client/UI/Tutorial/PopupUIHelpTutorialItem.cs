namespace Vandor.Client;

/// <summary>Speech bubble of a tutorial, sized to fit its text.</summary>
public sealed class PopupUIHelpTutorialItem : Component
{
    const int Widest = 590,
        Least = 300,
        Rim = 20,
        NextLine = 24;

    public Sprite spr_background;
    public Label txt_desc;
    public SceneObject txt_next;

    /// <summary>Sets the text. If a click continues the tutorial, a line below says so.</summary>
    public void SetHelpInfo(string desc, bool goesOn)
    {
        var below = goesOn ? NextLine : 0;
        txt_next.SetActive(goesOn);
        (txt_desc.Width, txt_desc.Text) = (Widest, desc);
        var words = txt_desc.PrintedSize;
        SetHelpInfo(Math.Max(Least, (int)words.X + 2 * Rim), (int)words.Y + 2 * Rim + below, desc);
        txt_desc.Transform.LocalPosition = new(0, below / 2f, 0);
    }

    public void SetHelpInfo(int width, int height, string desc)
    {
        (spr_background.Width, spr_background.Height) = (width, height);
        (txt_desc.Width, txt_desc.Text) = (width - Rim, desc);
    }
}
