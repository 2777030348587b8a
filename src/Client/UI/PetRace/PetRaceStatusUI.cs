/*
 * Shows the lap and the order of the runners during a race. The static methods reach the component
 * through _Instance and do nothing before it is created. SetRankStatus redraws only the places
 * whose runner has changed, by comparing with the order it drew last. Clear hides everything again
 * and forgets that order.
 */
namespace Vandor.Client;

/// <summary>Component on the main screen during a pet race: the current lap, and the six runners in their order.</summary>
public sealed class PetRaceStatusUI : Component
{
    public Label lbl_lap;
    public SceneObject ranks;

    static PetRaceStatusUI _Instance;

    static void ResetStatics() => _Instance = null;

    /// <summary>
    /// The runners as last drawn, by place. It must match the slots on the screen, or SetRankStatus
    /// would skip slots that need drawing.
    /// </summary>
    readonly List<PetRaceRunner> _shown = [];
    /// <summary>
    /// True once a lap or a runner has been shown, so that Clear has work to do only then.
    /// </summary>
    bool _bIsRunning;

    protected override void OnCreated()
    {
        _Instance = this;
        InitTotalUI();
    }

    static bool Found(out PetRaceStatusUI found) => (found = _Instance) != null;

    public static void SetLapStatus(int curLap, int maxLap)
    {
        if (!Found(out var panel))
            return;
        panel.lbl_lap.Owner.SetActive(true);
        panel.lbl_lap.Text = $"Lap {curLap} / {maxLap}";
        panel._bIsRunning = true;
    }

    public static void SetRankStatus(List<PetRaceRunner> sorted)
    {
        if (!Found(out var panel))
            return;
        var slots = panel.ranks.Transform;
        for (var i = 0; i < slots.ChildCount; i++)
        {
            // Places beyond the number of runners get null, which hides them.
            var runner = i < sorted.Count ? sorted[i] : null;
            // After the order A, B, C a new order A, C, B redraws only the second and third slot.
            if (i < panel._shown.Count && ReferenceEquals(panel._shown[i], runner))
                continue;
            Show(slots.GetChild(i).Owner, runner);
        }
        panel._shown.Clear();
        // The contents are copied, so the caller may sort or reuse its own list afterwards.
        panel._shown.AddRange(sorted);
        // An empty order does not reset the flag, because the lap may still be on display.
        panel._bIsRunning |= sorted.Count > 0;
    }

    static void Show(SceneObject slot, PetRaceRunner runner)
    {
        var row = runner == null ? null : ConstPetRace.GetParticipationDataByEntityId(runner.entityId);
        // The slot is also hidden if the runner has no participation data, since name and picture
        // come from there.
        slot.SetActive(row is not null);
        if (row is null)
            return;
        GUtilCore.SetActive(slot, "bg_my_bet", runner.bMyBet);
        GUtilCore.SetActive(slot, "bg_not", !runner.bMyBet);
        GUtil.SetUILabelText(slot, "lbl_name", GetLanguageText(row.Name));
        GUtil.SetUISpriteAtlasSpr(slot, "spr_pet", row.IconAtlas, row.IconSprite);
    }

    public static void Clear()
    {
        if (Found(out var panel) && panel._bIsRunning)
            panel.InitTotalUI();
    }

    void InitTotalUI()
    {
        lbl_lap.Owner.SetActive(false);
        foreach (var slot in ranks.Transform.Children)
            slot.Owner.SetActive(false);
        // Without this, the same runners in the next race would count as already drawn and their
        // slots would stay hidden.
        _shown.Clear();
        _bIsRunning = false;
    }
}
