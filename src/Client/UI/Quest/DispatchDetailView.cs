/*
 * Lets the player choose pets and a mount for one dispatch mission, works out the chance of
 * success and sends the mission off, or follows it while it runs. Show sets the mission and drops
 * earlier choices; each click then changes the choices and calls RefreshUI, which redraws the
 * texts, the candidates and the slots. While the mission is idle the slots show the local choices,
 * and afterwards what the mission record holds. RefreshSettingInfo also stores the chance that
 * Send reads later. DispatchScrollItem serves both as candidate cell and as slot, and reports
 * clicks through a callback.
 */
namespace Vandor.Client;

/// <summary>Component with the details of a dispatch mission: the chosen pets and mount, the chance of success, the duration and the
/// cost.</summary>
public sealed class DispatchDetailView : Component
{
    public enum eCollectionSortType
    {
        Default,
        Sort_Level_Asc,
        Sort_Level_Dsc,
        Sort_Qual_Asc,
        Sort_Qual_Dsc,
    }

    public Label txt_monster,
        txt_title,
        txt_desc,
        txt_recommend,
        txt_chance,
        txt_reward,
        txt_time,
        txt_time_mount,
        txt_count,
        txt_none;
    public SceneObject reward,
        targets;
    public DispatchScrollItem mount;
    public Button btn_send_normal,
        btn_send_double,
        btn_send_stop;
    public TabRow tabs;
    public UIScrollViewRecycle list;

    /// <summary>
    /// Pets chosen but not sent yet, in slot order. It never holds more than there are slots under
    /// targets.
    /// </summary>
    readonly List<ITEM_INFO> mWaitingTarget = [];
    ITEM_INFO _mount;
    eCollectionSortType mSortType;
    /// <summary>
    /// The chance is kept as last drawn by RefreshSettingInfo. Send relies on it, so any change to
    /// the choices must be followed by a refresh.
    /// </summary>
    int _mission,
        _chance;

    public DISPATCH_MISSION_INFO _DispatchInfo => ConstQuest.GetDispatchInfoById(_mission);
    TData_DispatchMission Row => GExcelTableMgr.DispatchMission.TryGetData(_mission);
    eDispatchTargetType CurTab => tabs.Chosen == 1 ? eDispatchTargetType.Mount : eDispatchTargetType.Pet;
    int Status => ConstQuest.GetDispatchStatus(_DispatchInfo);
    /// <summary>
    /// Evaluated anew on each use. Each child of targets must carry a DispatchScrollItem, and the
    /// number of children sets how many pets can be chosen.
    /// </summary>
    IEnumerable<DispatchScrollItem> Slots =>
        Enumerable.Range(0, targets.Transform.ChildCount).Select(i => targets.Transform.GetChild(i).Owner.Get<DispatchScrollItem>());

    protected override void OnCreated()
    {
        // The tab is marked before the handler is attached, so this first mark doesn't refresh a
        // view that has no mission yet.
        tabs.Mark(0);
        tabs.Chose = _ =>
        {
            RefreshTab();
            list.ResetPosition();
        };
        foreach (var slot in Slots)
            slot._OnSelected = OnClickTargetSlot;
        mount._OnSelected = OnClickMountSlot;
    }

    protected override void OnEnabled() => Repeat(FollowMission, 1, 1);

    protected override void OnDisabled() => CancelAll();

    /// <summary>Counts down while the companions are away. Once they are back, the list shows what they have brought.</summary>
    void FollowMission()
    {
        // The page goes back to the list, where the reward can be collected. While the mission
        // runs, only the slots and times are redrawn, which spares rebuilding the candidates at
        // each tick.
        if (Status == ConstQuest.DispatchFinished)
            DispatchController.instance.CloseDetailView();
        else if (Status == ConstQuest.DispatchUnderWay)
            RefreshSettingInfo();
    }

    public void Show(int mission)
    {
        // The choices belong to the previous mission and must be gone before RefreshUI, or they
        // would be drawn and counted for this one. The list goes back to its top only after it has
        // been filled.
        _mission = mission;
        mWaitingTarget.Clear();
        (_mount, mSortType) = (null, eCollectionSortType.Default);
        RefreshUI();
        list.ResetPosition();
    }

    public void RefreshUI()
    {
        // The methods below read Row without checking it, so this is the guard for them all.
        // Without a table row or a mission record the view stays as it was.
        if (Row == null || _DispatchInfo == null)
            return;
        RefreshDispatchInfo();
        RefreshTab();
        RefreshSettingInfo();
    }

    void RefreshDispatchInfo()
    {
        txt_monster.Text = $"Lv.{Row.Level} {GetLanguageText(GExcelTableMgr.EntityTable.TryGetData(Row.MonsterID)?.Name ?? "")}";
        txt_title.Text = "[ffc100]" + GetLanguageText(Row.MissionTitle);
        txt_desc.Text = GetLanguageText(Row.Description);
        txt_recommend.Text =
            $"{GetLanguageText("UI_DispatchMission_PetType")} [ffc100]{GetLanguageText(ConstQuest.GetStringDispatchTargetType(Row.PetType))}";
    }

    // ---- Candidates

    static List<ITEM_INFO> CompanionsOf(eDispatchTargetType kind) =>
        ConstItem
            .GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM)
            .FindAll(item =>
                // Transformations are listed together with the pets.
                (
                    ConstQuest.GetDispatchTargetType(item) == kind
                    || kind == eDispatchTargetType.Pet && ConstQuest.GetDispatchTargetType(item) == eDispatchTargetType.ChangeForm
                )
                // Leave out items that are only materials for leveling up pets.
                && GExcelTableMgr.ItemCollectionTable.TryGetData(item.item_id) is not { IsGrowMaterial: > 0 }
                && IsFree(item)
            );

    /// <summary>Whether the item can be sent out: neither equipped nor summoned.</summary>
    static bool IsFree(ITEM_INFO item) => item.symboliclink_info_list.Count == 0 && !ConstCollection.IsCalledCollectionItem(item);

    /// <summary>
    /// Used on items chosen earlier, which may have left the inventory since. Candidates come
    /// straight from the inventory and need only IsFree.
    /// </summary>
    static bool CanGo(ITEM_INFO item) => IsFree(item) && ConstItem.IsHaveItem(item.serial_number);

    /// <summary>
    /// Items without a table row count as quality 0 and so sort below any positive quality.
    /// </summary>
    static int QualityOf(ITEM_INFO item) => GExcelTableMgr.ItemTable.TryGetData(item.item_id)?.ItemQualityType ?? 0;

    /// <summary>
    /// Level and quality break each other's ties in the same direction. Default shares the last
    /// case with Sort_Qual_Dsc: quality/level pairs 3/10, 2/50 and 3/20 come out as 3/20, 3/10,
    /// 2/50, while Sort_Level_Dsc gives 2/50, 3/20, 3/10.
    /// </summary>
    IEnumerable<ITEM_INFO> Sorted(IEnumerable<ITEM_INFO> items) =>
        mSortType switch
        {
            eCollectionSortType.Sort_Level_Dsc => items.OrderByDescending(static item => item.equipment_level).ThenByDescending(QualityOf),
            eCollectionSortType.Sort_Level_Asc => items.OrderBy(static item => item.equipment_level).ThenBy(QualityOf),
            eCollectionSortType.Sort_Qual_Asc => items.OrderBy(QualityOf).ThenBy(static item => item.equipment_level),
            _ => items.OrderByDescending(QualityOf).ThenByDescending(static item => item.equipment_level),
        };

    void RefreshTab()
    {
        var all = CompanionsOf(CurTab);
        // Companions away on a mission count in the total but aren't listed. With 15 that fit the
        // tab and 3 of them away, the label reads "12 / 15". Equipped or summoned ones are in
        // neither number, as CompanionsOf has left them out.
        var free = Sorted(all.Where(static item => !GetMyCharInfo().IsCollectionInDispatchMission(item))).ToList();
        txt_count.Text = $"{free.Count} / {all.Count}";
        txt_none.Owner.SetActive(free.Count == 0 && Status == ConstQuest.DispatchIdle);
        list.Show(free, FillCompanion);
    }

    /// <summary>
    /// The list recycles its rows, so the handler, the item and the mark are all set each time.
    /// SetSelected has to follow SetData, which clears the mark.
    /// </summary>
    void FillCompanion(SceneObject row, ITEM_INFO item)
    {
        var cell = row.GetInChildren<DispatchScrollItem>(inactive: true);
        cell._OnSelected = OnClickSlotItem;
        cell.SetData(item, Row.PetType);
        cell.SetSelected(mWaitingTarget.Contains(item) || _mount == item);
    }

    // ---- The chosen pets and mount

    void RefreshSettingInfo()
    {
        // Status is read once here, so that the slots, the times and the send buttons agree on
        // whether the mission is idle.
        var (idle, info) = (Status == ConstQuest.DispatchIdle, _DispatchInfo);
        // Remove those that were summoned, equipped or given away since they were chosen.
        mWaitingTarget.RemoveAll(item => !idle || !CanGo(item));
        if (_mount != null && !CanGo(_mount))
            _mount = null;
        // Once the mission is no longer idle, its record replaces the local choices, which have
        // just been emptied.
        var going = idle ? mWaitingTarget : ConstQuest.GetDispatchTargetInfo(info);
        var worth = 0f;
        // Runs over all slots and not just the filled ones, so that slots past the last companion
        // are cleared. An empty place within the count of a running mission is passed as in
        // mission and gets the expired mark.
        foreach (var (i, slot) in Slots.Index())
        {
            slot.SetData(going.ElementAtOrDefault(i), Row.PetType, isInMission: !idle && i < going.Count);
            // A pet of the type that the mission wants counts a tenth more: a factor of 500 adds
            // 550.
            worth += slot.GetDispatchFactor() * (slot.IsRecommended ? 1.1f : 1f);
        }
        var ride = idle ? _mount : ConstQuest.GetDispatchMountInfo(info);
        // A wanted type of 0 means that a mount is never marked as recommended.
        mount.SetData(ride, 0);
        // Strength against the monster gives up to 70 points per full match, less a twentieth of a
        // point per minute. With an attack of 1000, a strength of 1050 and 60 minutes: 1.05 * 70 =
        // 73.5, less 3 is 70.5, cut to 70. An attack of 0 would divide by zero, so it counts as no
        // strength and the result is held at 0. The mount has no part in it.
        _chance = (int)Math.Clamp((Row.MonsterAttack != 0 ? worth / Row.MonsterAttack : 0) * 0.7f * 100 - Row.MissionTime * 0.05f, 0, 100);
        txt_chance.Text = $"{_chance}%";
        var name = GExcelTableMgr.ItemTable.TryGetData(Row.Reward) is { } item ? GetLanguageText(item.Name) : "";
        txt_reward.Text = $"{name} {Row.RewardAmount}{GetLanguageText("UI_DispatchMission_Amount")}";
        QuestReward.Fill(reward, [new ITEM_AMOUNT { item_id = Row.Reward, amount = Row.RewardAmount }]);
        // The time left can drop below zero before the state changes to finished, so it is held at
        // 0.
        txt_time.Text = idle
            ? $"{ChangeTimeSecToTwoString(Row.MissionTime * 60)} {GetLanguageText("UI_DispatchMission_Mission")}"
            : $"{ChangeTimeSecToTwoString(Math.Max(0, ConstQuest.GetDispatchLeftTimeSeconds(info)))} {GetLanguageText("UI_DispatchMission_LeftTime")}";
        // Reads the factor from the mount slot, so mount.SetData must have run before. For a mount
        // the factor is in seconds and isn't taken off the duration shown above.
        txt_time_mount.Text =
            idle && _mount != null
                ? $"{GetLanguageText("UI_DispatchMission_MountTime")} {ChangeTimeSecToTwoString((int)mount.GetDispatchFactor())}"
                : "";
        ShowSend(btn_send_normal, idle, Row.CostType, Row.Cost);
        ShowSend(btn_send_double, idle, Row.X2CostType, Row.X2Cost);
        // A finished mission shows none of the three buttons, since the send buttons need the idle
        // state and this one a running mission.
        btn_send_stop.Owner.SetActive(Status == ConstQuest.DispatchUnderWay);
    }

    /// <summary>
    /// This one currency has its own counter; the others are counted as items in the inventory.
    /// </summary>
    static long Held(int currency) =>
        currency == (int)eCurrencyType.Currency_BlueTolen
            ? GetCurrencyDungeonEnter(eCurrencyType.Currency_BlueTolen)
            : ConstItem.GetItemAmount(currency, true, true, true, 0);

    /// <summary>
    /// Gives the button its reason for being unavailable when no pet is chosen; a mount alone isn't
    /// enough. Too little currency only turns the cost red, and Send deals with it on the click.
    /// Holding exactly the cost is enough.
    /// </summary>
    void ShowSend(Button button, bool shown, int currency, int cost)
    {
        button.Owner.SetActive(shown);
        if (!shown)
            return;
        WhyNot.Set(button, mWaitingTarget.Count > 0 ? null : GetLanguageText("UI_DispatchMission_NobodyChosen"));
        GUtil.SetUICurrencyIcon(GUtilCore.GetChild<Sprite>(button.Owner, "spr_cost"), currency);
        var label = GUtilCore.GetChild<Label>(button.Owner, "txt_cost");
        (label.Text, label.Color) = (GUtilCore.NumberToCommaText(cost), Held(currency) >= cost ? COLOR_WHITE : COLOR_RED);
    }

    // ---- Clicks

    void OnClickSlotItem(DispatchScrollItem cell)
    {
        // The candidates stay visible while a mission runs, but clicks on them then do nothing.
        if (Status != ConstQuest.DispatchIdle || cell._ItemInfo is not { } item)
            return;
        var expired = ConstItem.isExpiryItem(item);
        // A second click on the same item takes it back. Remove returns true when the pet was
        // chosen, which ends the test there. Otherwise the pet is added only if it hasn't expired
        // and a slot is free: with 3 of 3 slots taken, a fourth pet is ignored. A new mount
        // replaces the old one, and an expired one leaves none chosen.
        if (cell._Type == eDispatchTargetType.Mount)
            _mount = expired || _mount == item ? null : item;
        else if (!mWaitingTarget.Remove(item) && !expired && mWaitingTarget.Count < targets.Transform.ChildCount)
            mWaitingTarget.Add(item);
        RefreshUI();
    }

    void OnClickTargetSlot(DispatchScrollItem slot)
    {
        if (Status != ConstQuest.DispatchIdle || slot._ItemInfo is not { } item)
            return;
        // Slots are filled by position in the list, so the pets behind the removed one move up by
        // one slot.
        mWaitingTarget.Remove(item);
        RefreshUI();
    }

    void OnClickMountSlot(DispatchScrollItem slot)
    {
        if (Status != ConstQuest.DispatchIdle)
            return;
        _mount = null;
        RefreshUI();
    }

    /// <summary>
    /// From any other order the first click puts the highest level first, and the next click turns
    /// it round. The choices and the chance don't depend on the order, so only the tab is redrawn.
    /// </summary>
    [Callable]
    public void OnClickSort_Lv()
    {
        mSortType =
            mSortType == eCollectionSortType.Sort_Level_Dsc ? eCollectionSortType.Sort_Level_Asc : eCollectionSortType.Sort_Level_Dsc;
        RefreshTab();
    }

    [Callable]
    public void OnClickSort_Qual()
    {
        mSortType = mSortType == eCollectionSortType.Sort_Qual_Dsc ? eCollectionSortType.Sort_Qual_Asc : eCollectionSortType.Sort_Qual_Dsc;
        RefreshTab();
    }

    [Callable]
    public void OnClickSendNormal() => Send(DISPATCH_MISSION_START_TYPE.DISPATCH_MISSION_START_NORMAL, Row.CostType, Row.Cost);

    [Callable]
    public void OnClickSendDouble() => Send(DISPATCH_MISSION_START_TYPE.DISPATCH_MISSION_START_DOUBLE, Row.X2CostType, Row.X2Cost);

    /// <summary>
    /// Checks expiry, then currency, then the chance, and reports only the first that fails. A
    /// chance of 0 doesn't forbid the mission but needs a confirmation.
    /// </summary>
    void Send(DISPATCH_MISSION_START_TYPE type, int currency, int cost)
    {
        SoundMgr.instance.PlaySoundEffect("UI_ButtonClick");
        if (Status != ConstQuest.DispatchIdle)
            return;
        if (mWaitingTarget.Exists(ConstItem.isExpiryItem) || ConstItem.isExpiryItem(_mount))
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "SVR_ERROR_DISPATCH_MISSION_INVALID_SERIAL_NUMBER");
        else if (Held(currency) < cost)
            GameMsgCore.Show_Msg_CurrenyInsufficient(currency);
        else if (_chance > 0)
            Start(type);
        else
            GameMsgCore.Ask(GetLanguageText("UI_System_Notice"), GetLanguageText("UI_DispatchMission_NoChance"), () => Start(type));
    }

    /// <summary>
    /// The mount travels in the same list as the pets, after them. From the confirmation box this
    /// runs later than Send and takes the choices as they stand then.
    /// </summary>
    void Start(DISPATCH_MISSION_START_TYPE type)
    {
        var companions = mWaitingTarget.Select(static item => item.serial_number).ToList();
        if (_mount != null)
            companions.Add(_mount.serial_number);
        GamePacket.instance.SendReq_StartDispatchMission(_mission, (int)type, companions);
        Unanswered.ShowWait();
    }

    [Callable]
    public void OnClickCancelMission()
    {
        if (Status == ConstQuest.DispatchUnderWay)
            DispatchController.CancelDispatch(_mission);
    }
}

/// <summary>Slot for a pet or mount that could go on the mission, with a mark if the mission suits it.</summary>
public sealed class DispatchScrollItem : ItemSlotEquip
{
    static readonly Color Fits = Color.FromBytes(143, 224, 138);

    Label mTxtRecommend;
    Sprite mSprSelected;

    /// <summary>
    /// Called with this cell when it is clicked. Without a handler the cell ignores clicks and
    /// makes no sound.
    /// </summary>
    public Action<DispatchScrollItem> _OnSelected;

    public ITEM_INFO _ItemInfo => mItemInfo;
    /// <summary>
    /// Decides which level table GetDispatchFactor reads. That method is also called for empty
    /// slots, where only its last case does without mItemInfo.
    /// </summary>
    public eDispatchTargetType _Type => ConstQuest.GetDispatchTargetType(mItemInfo);
    public bool IsRecommended { get; private set; }

    public override void CreateUI()
    {
        // Keeps a repeated call from building the slot and looking up its parts again.
        if (mIsCreated)
            return;
        base.CreateUI();
        (mTxtRecommend, mSprSelected) = (Part<Label>("txt_mark"), Part<Sprite>("spr_selected"));
    }

    /// <summary>Shows the item. An empty slot of a running mission means that the item sent out has expired.</summary>
    public void SetData(ITEM_INFO colData, int wantedPet, bool isInMission = false)
    {
        SetItemInfo(colData, false, false);
        SetSelected(false);
        // The type comes from the pet table, so an item without a row there is never recommended.
        // A wanted type of 0 asks for none.
        IsRecommended = wantedPet > 0 && colData != null && GExcelTableMgr.ItemPetTable.TryGetData(colData.item_id)?.PetType == wantedPet;
        // Both marks share one label, and expiry wins in text and colour over a recommendation.
        var expired = colData == null ? isInMission : ConstItem.isExpiryItem(colData);
        Show(mTxtRecommend, expired || IsRecommended);
        mTxtRecommend.Text = GetLanguageText(expired ? "UI_DispatchMission_Expired" : "UI_DispatchMission_PetRecommand");
        mTxtRecommend.Color = expired ? COLOR_RED : Fits;
    }

    public void SetSelected(bool bEnable) => Show(mSprSelected, bEnable);

    /// <summary>Bonus that the item gives the mission: for a mount the seconds saved, otherwise the increase of the chance of
    /// success.</summary>
    public float GetDispatchFactor() =>
        _Type switch
        {
            eDispatchTargetType.Pet => GExcelTableMgr
                .ItemPetLevelTable.TryGetData(mItemInfo.item_id, mItemInfo.equipment_level)
                ?.DispatchDamage
                ?? 0,
            eDispatchTargetType.ChangeForm => GExcelTableMgr
                .ItemChangeformLevelTable.TryGetData(mItemInfo.item_id, mItemInfo.equipment_level)
                ?.Damage
                ?? 0,
            eDispatchTargetType.Mount => GExcelTableMgr
                .ItemMountLevelTable.TryGetData(mItemInfo.item_id, mItemInfo.equipment_level)
                ?.DispatchTimeBonus
                ?? 0,
            _ => 0,
        };

    public override void OnClick()
    {
        if (_OnSelected == null)
            return;
        SoundMgr.instance.PlaySoundEffect("UI_ButtonClick");
        _OnSelected(this);
    }
}
