namespace Vandor.Client;

/// <summary>Popup with a button for each kind of dungeon, which opens the window on that tab.</summary>
public sealed class PopupDungeonSelect : ZonePopup<PopupDungeonSelect>
{
    public override void PopupRefresh()
    {
        foreach (var badge in GetAllInChildren<UIBadge>(inactive: true))
            badge.Refresh();
    }

    [Callable]
    public void OnClick_Dungeon(int tab)
    {
        Close();
        DungeonUIWnd.OpenAt(tab, 0, 0);
    }
}

/// <summary>Popup with the rewards of a sweep.</summary>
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

/// <summary>Popup that plays the result of a dispatch mission: success or failure.</summary>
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

    /// <summary>Skips the animation; the callback for its end still runs.</summary>
    [Callable]
    public void EffectFastStop() => CutSceneUIMgr.instance.DispatchResultEffect_FastStop();
}
