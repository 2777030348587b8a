namespace Vandor.Client;

/// <summary>Menu with five messages that the player has prepared. A click sends one to the current channel.</summary>
public sealed class ChatMacroMenuUI : Component
{
    const int macroCount = 5;

    public SceneObject rows;

    protected override void OnEnabled() =>
        GUtil.FillRows(
            rows,
            Enumerable.Range(0, macroCount).ToArray(),
            static (row, index) => row.Get<ChatMacroInputScrollItem>().Show(index)
        );
}

public sealed class ChatMacroInputScrollItem : Component
{
    public Label txt_number;
    public TextInput input;

    int mIndex = -1;

    public void Show(int index)
    {
        if (mIndex == index)
            return;
        mIndex = -1;
        input.Text = ConstSocial.GetChatMacro(index);
        txt_number.Text = (index + 1).ToString();
        mIndex = index;
    }

    /// <summary>An empty text isn't saved, so the message keeps its last one.</summary>
    [Callable]
    public void OnChange_Message()
    {
        if (mIndex >= 0)
            ConstSocial.SetChatMacro(mIndex, input.Text);
    }

    [Callable]
    public void OnClick_Send()
    {
        if (mIndex >= 0)
            ChatBoard.instance.SendMacro(mIndex);
    }
}
