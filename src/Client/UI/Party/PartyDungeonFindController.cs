/*
 * Lists the dungeons, raids or battlefields for which the hero can look for players, together with
 * the running search. Choosing a tab calls Refresh, which redraws that search, filters the zone
 * instances for the tab and gives each one to a DungeonFindScrollItem. Rows keep just their table
 * row or IDs, and read limits, running searches and the party role from ConstDungeon and
 * ConstParty when they need them.
 */
namespace Vandor.Client;

/// <summary>Component that lists the dungeons for which players can be found, and the searches that are running.</summary>
public sealed class PartyDungeonFindController : Component
{
    /// <summary>Row of the UISubCategory table.</summary>
    const int BattleFields = 77;

    /// <summary>
    /// Indexed by the chosen tab, so the order must match the tabs: 0 is dungeons, 1 raids, 2
    /// battlefields.
    /// </summary>
    static readonly eInstanceType[] Kinds = [eInstanceType.Dungeon, eInstanceType.Raid, eInstanceType.BattleField];

    public TabRow tabs;
    public UIScrollViewRecycle list;
    public DungeonWaitingScrollItem mDungeonWaitingScrollItem;
    public Label mFontNotFindDungeon;

    protected override void OnCreated() =>
        tabs.Chose = _ =>
        {
            Refresh();
            // Another kind has other rows, so the old position means nothing.
            // PopupPartyUI.PopupRefresh calls Refresh directly and skips this reset.
            list.ResetPosition();
        };

    /// <summary>
    /// A negative Chosen becomes 0, which is a valid index into Kinds; a tab chosen before stays
    /// chosen.
    /// </summary>
    public void SetDungeonFindList() => tabs.Choose(Math.Max(0, tabs.Chosen));

    public void Refresh()
    {
        UpdateDungeonWaitUI();
        var rows = Findable(Kinds[tabs.Chosen]);
        // The level text needs both an empty list and a text from MenuLocks. The label is hidden
        // while a search is running.
        mFontNotFindDungeon.Text =
            rows.Count == 0 && MenuLocks.RequiredLevel(BattleFields) is { } level ? level : GetLanguageText("UI_Party_NoDungeonSearch");
        list.Show(rows, static (row, zone) => row.Get<DungeonFindScrollItem>().SetDungeonFindScrollItem(zone));
    }

    void UpdateDungeonWaitUI()
    {
        var search = ConstDungeon.FirstSearch;
        mFontNotFindDungeon.Owner.SetActive(search == null);
        mDungeonWaitingScrollItem.Owner.SetActive(search != null);
        if (search is { } held)
            mDungeonWaitingScrollItem.SetDungeonWaitingItem(held.Zone, held.Difficulty);
    }

    /// <summary>
    /// A row needs the right kind, a valid zone and at least one findable difficulty; a zone
    /// without difficulties drops out. On battlefields that same difficulty must also not yield
    /// LevelCap for the hero: with steps 1 and 2 findable and just step 1 capped, the row stays.
    /// Other refusals do not hide it. Raids are sorted by Order; the other kinds all get key 0 and,
    /// as OrderBy is stable, keep the table's order.
    /// </summary>
    static List<TData_ZoneInstance> Findable(eInstanceType kind) =>
        [
            .. GExcelTableMgr
                .ZoneInstanceTable.arrayData.Where(row =>
                    row.InstanceType == (int)kind
                    && GExcelTableMgr.ZoneTable.IsValidData(row.ZoneID)
                    && (GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetDataListById(row.ZoneID) ?? []).Exists(step =>
                        step.IsDungeonFindable != 0
                        && (
                            kind != eInstanceType.BattleField
                            || ConstDungeon.CanRegistDungeon(row.ZoneID, step.DungeonDifficultyType)
                                != ConstDungeon.DungeonRegistResult.LevelCap
                        )
                    )
                )
                .OrderBy(row => kind == eInstanceType.Raid ? row.Order : 0),
        ];
}

/// <summary>List row for a running search.</summary>
public sealed class DungeonWaitingScrollItem : Component
{
    public Label txt_name;
    public Sprite spr_icon;
    public Button btn_cancel;

    /// <summary>
    /// The search shown in this row, kept because the cancel request must name both values.
    /// </summary>
    int mZoneID,
        mZoneDifficulty;

    public void SetDungeonWaitingItem(int zoneID, int difficulty)
    {
        (mZoneID, mZoneDifficulty) = (zoneID, difficulty);
        txt_name.Text = ConstDungeon.ChangeDungeonPurposeToVoteString(zoneID, difficulty);
        if (GExcelTableMgr.ZoneTable.GetData(zoneID) is { } zone)
            GUtil.SetUISpriteAtlasSpr(spr_icon, zone.IconAtlas, zone.IconSprite);
        WhyNot.Set(btn_cancel, DungeonFindScrollItem.IsFree, "UI_Party_OnlyLeader");
    }

    [Callable]
    public void OnClick_CancelBtn() => GamePacket.instance.SendReq_StopSearchJoinDungeon(mZoneID, mZoneDifficulty);
}

/// <summary>List row for a dungeon, with its requirement and a button to start or stop the search.</summary>
public sealed class DungeonFindScrollItem : Component
{
    const int AboveReason = 12;

    public Label txt_dungeon_name,
        txt_dungeon_require,
        txt_cost;
    public Sprite spr_icon,
        spr_cost;
    public SceneObject spr_lock,
        Cost;
    public Button btn_find;

    TData_ZoneInstance _row;

    /// <summary>Whether my hero may start a search: in a party, only the leader may.</summary>
    public static bool IsFree => !ConstParty.IsParty() || ConstParty.IsMyPartyLeader(GetMyCharInfo()._charId);

    /// <summary>
    /// Looks up the zone alone, so a search at any difficulty counts.
    /// </summary>
    bool IsSearched => ConstDungeon.mDungeonSearchingList.ContainsKey(_row.ZoneID);

    /// <summary>The difficulty to search for. Story dungeons are for groups from difficulty 2 on; on battlefields the hero's level
    /// decides.</summary>
    int Difficulty =>
        (eInstanceType)_row.InstanceType switch
        {
            eInstanceType.Dungeon => 2,
            eInstanceType.BattleField => ConstDungeon.FittingDifficulty(_row.ZoneID)?.DungeonDifficultyType ?? 1,
            _ => 1,
        };

    public void SetDungeonFindScrollItem(TData_ZoneInstance row)
    {
        _row = row;
        // Used without a null check, which relies on Findable keeping only rows with a valid zone.
        var zone = GExcelTableMgr.ZoneTable.TryGetData(row.ZoneID);
        GUtil.SetUISpriteAtlasSpr(spr_icon, zone.IconAtlas, zone.IconSprite);
        txt_dungeon_name.Text = GetLanguageText(zone.Name);
        // Null means that no quest is missing. This one value decides the text, the height of the
        // name, the lock and the button.
        var needs = DungeonLock.QuestNeeded(row.ZoneID);
        txt_dungeon_require.Text = needs ?? "";
        txt_dungeon_name.Transform.LocalPosition = txt_dungeon_name.Transform.LocalPosition with { Y = needs == null ? 0 : AboveReason };
        spr_lock.SetActive(needs != null);
        ShowButton(needs == null);
    }

    void ShowButton(bool isOpen)
    {
        var spent = ConstDungeon.IsOverDalyLimitEnterCount(_row.ZoneID);
        // The price shows only if a new search would cost something: the daily limit is not
        // reached, no search runs here and the free entries are used up. The label is then empty,
        // as Cost is shown instead.
        var costs = !spent && !IsSearched && ConstDungeon.IsOverFreeEnterCount(_row.ZoneID);
        Cost.SetActive(costs);
        if (costs)
            ShowCost();
        GUtil.SetUIButtonLabel(
            btn_find,
            spent ? $"[d05546]{GetLanguageText("UI_Dungeon_CannotEnter")}[-]"
                : costs ? ""
                : GetLanguageText(IsSearched ? "UI_CommonText_Cancel_Btn" : "UI_Party_DungeonSearch")
        );
        // The first reason that applies wins, the missing quest before the daily limit; null means
        // there is none.
        WhyNot.Set(
            btn_find,
            !isOpen ? StringFormatKey("UI_Dungeon_StoryFirst", DungeonLock.QuestNeeded(_row.ZoneID))
                : spent ? GetLanguageText("UI_Dungeon_CannotEnter")
                : null
        );
    }

    /// <summary>Shows the key item as the price if the hero has one, else the currency.</summary>
    void ShowCost()
    {
        var price = GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(_row.ZoneID, Difficulty);
        // With a key item, the number shown is how many the hero holds, not what an entry takes: 3
        // keys read "3". With neither key nor price row, icon and amount fall back to 0.
        var key = ConstItem.GetItemInfoByItemId(_row.EnterItemID) is { amount: > 0 } held ? held : null;
        GUtil.SetUICurrencyIcon(spr_cost, key?.item_id ?? price?.DungeonEnterCostType ?? 0);
        txt_cost.Text = GUtilCore.NumberToCommaText(key?.amount ?? price?.DungeonEnterCostAmount ?? 0);
    }

    /// <summary>
    /// Starts or stops the search, as BattleFieldFindStart also receives the click when the button
    /// reads Cancel. A member who is not the leader gets a notice if no search runs here. The level
    /// check is made only while no search is running at all, and needs the difficulty row, whose
    /// level limits fill the message.
    /// </summary>
    [Callable]
    public void OnClick_JoinDungeon()
    {
        var row = GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(_row.ZoneID, Difficulty);
        if (!IsSearched && !IsFree)
            GameMsgCore.instance.Show_GameMsgNotice(GetLanguageText("GameMsgNotice_Dungeon_NotLeader"));
        else if (
            ConstDungeon.FirstSearch == null
            && row != null
            && ConstDungeon.CanRegistDungeon(_row.ZoneID, Difficulty) == ConstDungeon.DungeonRegistResult.LevelCap
        )
            GameMsgCore.instance.Show_GameMsgNotice(
                StringFormatKey("System_Dungeon_Difficulty_Lock", row.MinEnterLevel, row.MaxEnterLevel)
            );
        else
            ConstDungeon.BattleFieldFindStart(_row.ZoneID, Difficulty);
    }
}
