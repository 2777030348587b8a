namespace Vandor.Client;

/// <summary>Reward slot of an event board: the item, whether it can be claimed, and a stamp once it has been.</summary>
public sealed class EventSlotItem : Component
{
    const float StampDelay = 0.2f,
        StampTime = 0.4f;

    /// <summary>Name of the effect that plays when the reward is claimed.</summary>
    public string _effectReceive;

    readonly OwnEffects _effects = new();

    /// <summary>Called on every click on a reward that hasn't been claimed. The board decides whether to send a claim.</summary>
    public Action<EventSlotItem> _onClickSlot;

    TData_Item mItemData;
    bool _known;

    public int _index { get; private set; }
    public bool _isCompleted { get; private set; }
    public bool _isReceived { get; private set; }

    public void SetSlotIndex(int index) => _index = index;

    public void SetSlotDayNum(string day) => GUtil.SetUILabelText(Owner, "txt_index", day);

    public void SetSlotInfo(TData_MissionPhase phase, bool isCompleted, bool isReceived, bool isIncludeName) =>
        SetSlotInfo(phase.RewardItemID, phase.RewardAmount, GetLanguageText(phase.Descriptions), isCompleted, isReceived, isIncludeName);

    /// <summary>Sets the reward. With isIncludeName, the name has the colour of the item's quality and includes the amount; otherwise the
    /// icon shows the amount.</summary>
    public void SetSlotInfo(int itemId, long amount, string description, bool isCompleted, bool isReceived, bool isIncludeName)
    {
        // The stamp isn't animated when the slot only changes to another reward.
        _known &= mItemData != null && mItemData.ItemID == itemId;
        mItemData = GExcelTableMgr.ItemTable.TryGetData(itemId);
        var cell = GUtilCore.GetChild<ItemSlotBasic>(Owner, "cell");
        cell.SetItemID(itemId, isIncludeName ? 1 : amount);
        cell.EnabledDurationEffect(mItemData != null && (mItemData.Duration > 0 || ItemSlotBasic.FindPeriodItem(itemId)));
        GUtil.SetUILabelText(
            Owner,
            "txt_itemName",
            mItemData == null ? ""
                : isIncludeName ? $"{ConstItem.GetItemColorName(mItemData)} x{GUtilCore.NumberToCommaText(amount)}"
                : GetLanguageText(mItemData.Name)
        );
        GUtil.SetUILabelText(Owner, "txt_time", description);
        SetSlotCompleted(isCompleted);
        SetReceived(isReceived);
        GUtilCore.SetActive(Owner, "spr_active", isCompleted && !isReceived);
    }

    public void SetSlotCompleted(bool isCompleted)
    {
        _isCompleted = isCompleted;
        GUtilCore.SetActive(Owner, "spr_active", isCompleted);
    }

    void SetReceived(bool isReceived)
    {
        var stamp = Owner.Find("spr_received");
        var isNew = isReceived && !_isReceived && _known;
        (_isReceived, _known) = (isReceived, true);
        stamp.SetActive(isReceived);
        GUtilCore.SetActive(Owner, "spr_done", isReceived);
        StopAllRoutines();
        stamp.Transform.LocalScale = new(1);
        if (isNew && ActiveAndEnabled)
        {
            StartRoutine(Stamp(stamp));
            ShowReceiving();
        }
    }

    public void ShowReceiving()
    {
        _effects.Clear();
        _effects.Play(_effectReceive, Owner);
    }

    protected override void OnDisabled() => _effects.Clear();

    static IEnumerator Stamp(SceneObject stamp)
    {
        for (var t = -StampDelay; t < StampTime; t += Clock.Delta)
        {
            stamp.Transform.LocalScale = new(1 + 0.2f * (1 - Math.Clamp(t / StampTime, 0, 1)));
            yield return null;
        }
        stamp.Transform.LocalScale = new(1);
    }

    [Callable]
    public void OnClick_Slot()
    {
        // The board for rest gives its rewards with a button, so its slots can't be claimed.
        var isClaimable = _isCompleted && !_isReceived && _onClickSlot != null;
        if (mItemData != null && !isClaimable)
            PopupTooltip.ShowAbove(mItemData.ItemID, Get<Widget>());
        if (_isReceived)
            return;
        _onClickSlot?.Invoke(this);
        if (isClaimable)
            SoundMgr.instance.PlaySoundEffect("UI_ItemGet");
    }
}
