namespace Vandor.Client;

/// <summary>Which kind of dungeon? Each button opens the window on its tab.</summary>
public sealed class PopupDungeonSelect : ZonePopup<PopupDungeonSelect>
{
    public static void Open()
    {
        if (Self.Is(out var popup))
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
    public static void ShowResult(bool isSuccess, Action callback)
    {
        if (!Self.Is(out var popup))
        {
            callback?.Invoke();
            return;
        }
        CutSceneUIMgr.instance.DispatchResultEffect_FastStop();
        popup.Show();
        SoundMgr.instance.PlaySoundEffect(isSuccess ? "UI_QuestClear" : "UI_NewInfo");
        CutSceneUIMgr.instance.DispatchResultEffect_Start(
            isSuccess,
            () =>
            {
                if (PopupUIMgr.instance.IsOpen(nameof(PopupDispatchResult)))
                    Close();
                callback?.Invoke();
            }
        );
    }

    /// <summary>Ends it now; whoever waits for the end is told.</summary>
    [Callable]
    public void EffectFastStop() => CutSceneUIMgr.instance.DispatchResultEffect_FastStop();
}
