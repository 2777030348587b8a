namespace Vandor.Client;

/// <summary>Which kind of dungeon? Each button opens the window on its tab.</summary>
public sealed class PopupDungeonSelect : ZonePopup<PopupDungeonSelect>
{
    public static void Open()
    {
        if (Self is var popup && popup != null)
            popup.Show();
    }

    [Callable]
    public void OnClick_Dungeon(int tab)
    {
        Close();
        DungeonUIWnd.OpenAt(tab, 0, 0);
    }
}

/// <summary>What a sweep has brought.</summary>
public sealed class PopupMopUp : ZonePopup<PopupMopUp>
{
    public Label txt_exp,
        txt_gold,
        txt_aether;
    public SceneObject Reward;
    public Grid sums;

    public static void SetMopUp(PACKET_ACK_SWEEP_DUNGEON_REWARD pkt)
    {
        if (!Self.Is(out var popup))
            return;
        popup.Show();
        foreach (var (label, value) in new[] { (popup.txt_exp, pkt.exp), (popup.txt_gold, pkt.gold), (popup.txt_aether, pkt.aether) })
        {
            label.Transform.Parent.Owner.SetActive(value != 0);
            label.Text = GUtilCore.NumberToCommaText(value);
        }
        popup.sums.Reposition();
        QuestReward.Fill(popup.Reward, pkt.reward_item_list);
    }

    [Callable]
    public void OnClick_Reward() => Close();
}

/// <summary>Companions are back: with something, or without.</summary>
public sealed class PopupDispatchResult : ZonePopup<PopupDispatchResult>
{
    const float Lasts = 1.8f;
    static readonly Color Won = Color.FromBytes(255, 217, 106),
        Lost = Color.FromBytes(214, 104, 88);

    public Label txt_result;

    Action _then;

    public static void ShowResult(bool isSuccess, Action callback)
    {
        if (!Self.Is(out var popup))
        {
            callback?.Invoke();
            return;
        }
        popup.EffectFastStop();
        popup.Show();
        popup._then = callback;
        popup.txt_result.Text = ConstUtil.GetLanguageText(isSuccess ? "UI_CommonText_Success" : "UI_CommonText_Failure");
        popup.txt_result.Color = isSuccess ? Won : Lost;
        Swelling.Swell(popup.txt_result.Owner, 2.2f);
        SoundMgr.instance.PlaySoundEffect(isSuccess ? "UI_QuestClear" : "UI_NewInfo");
        popup.Delay(popup.EffectFastStop, Lasts);
    }

    /// <summary>Ends it now; whoever waits for the end is told.</summary>
    [Callable]
    public void EffectFastStop()
    {
        Cancel(EffectFastStop);
        var then = _then;
        _then = null;
        if (PopupUIMgr.instance.IsOpen(nameof(PopupDispatchResult)))
            Close();
        then?.Invoke();
    }
}
