/*
 * Shows a dungeon at a chosen difficulty and sends the requests to enter, search, sweep or manage
 * a party. SetBoard stores the zone and its table rows, limits the difficulty and calls Show,
 * which loads the difficulty row and fills tabs, texts, rewards and buttons in that order. These
 * steps read the shared fields, so SetBoard must run before them. Most overrides let the base
 * method run first and then hide or overwrite parts, so the last write counts. Parts of the board
 * are found by their names below Owner, and those names must match the scene.
 */
namespace Vandor.Client;

/// <summary>Board about a dungeon at one difficulty: recommended battle power, rewards, entries left today, and the buttons to enter or
/// find a party.</summary>
public class DungeonBoard : Component
{
    /// <summary>
    /// Null until the first SetBoard. ZoneId reads it without a check, so public methods that can
    /// run earlier must test it, as RefreshButton does.
    /// </summary>
    protected TData_Zone mZoneData;
    protected TData_ZoneInstance mZoneInstanceData;
    /// <summary>
    /// Null if the zone has no row for the chosen difficulty; the base class then hides the texts
    /// and buttons that depend on it.
    /// </summary>
    protected TData_ZoneInstanceDifficulty mZoneInstanceDifficultyData;
    /// <summary>
    /// Null if the zone has no party purpose; quick match is then hidden.
    /// </summary>
    protected TData_PartyPurposeSet mPurposeData;
    /// <summary>
    /// Counts from 1 and survives a SetBoard with difficulty 0, so a refresh stays on the same
    /// difficulty.
    /// </summary>
    protected int mDungeonDifficulty = 1;
    /// <summary>
    /// Name of the picture that ShowSpr handled last.
    /// </summary>
    string _picture = "";

    protected T Child<T>(string name)
        where T : Component => GUtilCore.GetChild<T>(Owner, name);

    protected void Write(string name, string text) => Child<Label>(name).Text = text;

    protected void Switch(string name, bool shown) => GUtilCore.SetActive(Owner, name, shown);

    /// <summary>Why my hero can't enter: he is there already, a quest of the story comes first, or his level doesn't fit. Null if he
    /// can.</summary>
    protected string Closed(bool isOpen) =>
        IsHere(mZoneData) ? GetLanguageText("UI_Dungeon_IsHere")
        : isOpen ? null
        : DungeonLock.QuestNeeded(ZoneId) is { } quest ? StringFormatKey("UI_Dungeon_StoryFirst", quest)
        : Ground is { } ground ? ConstDungeon.LevelNeeded(ground.MinEnterLevel, ground.MaxEnterLevel)
        : null;

    /// <summary>
    /// Null for a zone without a row in the elite table; Closed then has no level range to report.
    /// </summary>
    protected TData_ZoneEliteDungeon Ground => GExcelTableMgr.ZoneEliteDungeonTable.TryGetData(ZoneId);

    protected int ZoneId => mZoneData.ZoneID;

    /// <summary>Shows a dungeon; difficulty 0 keeps the chosen difficulty.</summary>
    public virtual void SetBoard(TData_Zone zoneData, int difficulty)
    {
        mZoneData = zoneData;
        mPurposeData = ConstParty.GetPartyPurposeByZoneID(ZoneId);
        mZoneInstanceData = GExcelTableMgr.ZoneInstanceTable.TryGetData(ZoneId);
        if (difficulty > 0)
            mDungeonDifficulty = difficulty;
        // HighestOpen reads ZoneId, so the zone must be stored first. With 2 of 4 difficulties
        // cleared the limit is 3, and a kept difficulty of 4 drops to 3. Math.Max keeps the upper
        // bound at 1 or more, because Math.Clamp throws if it lies below the lower one.
        mDungeonDifficulty = Math.Clamp(mDungeonDifficulty, 1, Math.Max(1, HighestOpen));
        Show();
        ShowSpr(ConstDungeon.GetPicture(ZoneId));
    }

    /// <summary>The highest difficulty that my hero may enter: one above the highest that he has cleared.</summary>
    protected virtual int HighestOpen =>
        Math.Min(
            ConstDungeon.GetDungeonCompleteDifficulty(ZoneId) + 1,
            GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetDataListById(ZoneId)?.Count ?? 1
        );

    protected void Show()
    {
        // Must come first: the four steps below read this row.
        mZoneInstanceDifficultyData = GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(ZoneId, mDungeonDifficulty);
        ShowTabs();
        ShowText();
        ShowReward();
        ShowBtn();
    }

    public void RefreshButton()
    {
        if (mZoneData != null)
            ShowBtn();
    }

    /// <summary>Whether btn_quick_start is visible. Subclasses override this instead of hiding the button afterwards, because switching it
    /// twice in one refresh loses a click that is being held.</summary>
    protected virtual bool HasWayIn => mZoneInstanceDifficultyData != null;

    // ---- Difficulties

    protected virtual int Difficulties => GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetDataListById(ZoneId)?.Count ?? 0;

    void ShowTabs()
    {
        var tabs = Child<TabRow>("tabs");
        // A single difficulty needs no choice, so the tabs appear from two on.
        tabs.Owner.SetActive(Difficulties > 1);
        tabs.Mark(mDungeonDifficulty - 1);
        // Tabs count from 0 and difficulties from 1. With 3 difficulties, tabs 0 to 2 are shown
        // and tested for the lock as 1 to 3; further tabs are hidden.
        for (var i = 0; i < tabs.Transform.ChildCount; i++)
        {
            var tab = tabs.Transform.GetChild(i).Owner;
            tab.SetActive(i < Difficulties);
            GUtilCore.SetActive(tab, "spr_lock", IsDifficultyLocked(i + 1));
        }
    }

    /// <summary>
    /// With difficulty 2 cleared, 3 is open and 4 is locked.
    /// </summary>
    protected virtual bool IsDifficultyLocked(int difficulty) => difficulty > ConstDungeon.GetDungeonCompleteDifficulty(ZoneId) + 1;

    /// <summary>
    /// Takes the difficulty counted from 1. A locked one gives a notice and changes nothing; an
    /// open one is shown without going through SetBoard, so the zone data stays.
    /// </summary>
    [Callable]
    public void OnClick_TabDifficulty(int iData)
    {
        if (IsDifficultyLocked(iData))
        {
            GameMsgCore.Notice("SVR_ERROR_DUNGEON_DIFFICULTY");
            return;
        }
        mDungeonDifficulty = iData;
        Show();
    }

    // ---- Texts

    protected virtual void ShowText()
    {
        Write("txt_name", GetLanguageText(mZoneData.Name));
        Write("txt_desc", GetLanguageText(mZoneData.Descriptions));
        var row = mZoneInstanceDifficultyData;
        // Switches these parts on again as well, because the board is reused and an earlier zone
        // may have had no row. Overrides that hide some of them must do so after this method.
        foreach (
            var part in (ReadOnlySpan<string>)["Exp", "Gold", "txt_battle_power", "txt_enter_count", "txt_drop_rate", "btn_question_01"]
        )
            Switch(part, row != null);
        if (row == null)
            return;
        Write("Exp/txt_value", GUtilCore.NumberToCommaText(row.RewardExp));
        Write("Gold/txt_value", GUtilCore.NumberToCommaText(row.RewardGold));
        Write("txt_battle_power", PowerLine(row.RecommendBattlePower));
        var (today, limit) = (ConstDungeon.GetDungeonDaiyEnterCount(ZoneId), ConstDungeon.GetDungeonDaiyMaxEnterCount(ZoneId));
        // An unmet requirement is named before used-up entries. Either one takes the place of the
        // entry count and turns the line red.
        var closed = Needed ?? Spent;
        Child<Label>("txt_enter_count").Color = closed == null ? COLOR_WHITE : COLOR_RED;
        Write("txt_enter_count", closed ?? $"{GetLanguageText("UI_Dungeon_DailyMaxEnterCount")} : {today}/{limit}{FreeText(limit)}");
        Write(
            "txt_reward_type",
            GetLanguageText(ConstDungeon.IsFirstCleared(ZoneId, mDungeonDifficulty) ? "UI_Dungeon_DailyReward" : "UI_Dungeon_FirstReward")
        );
        // Some dungeons lower the loot chance with each entry of the day. The integer division
        // gives 100% before the first entry, 50% after one and 33% after two. Math.Max keeps the
        // divisor at 1 or more if the count is negative.
        var reduced = mZoneInstanceData is { IsLootChanceReducePerEnter: > 0 };
        Write("txt_drop_rate", $"{GetLanguageText("UI_Dungeon_LootChance")} : {(reduced ? 100 / (Math.Max(0, today) + 1) : 100)}%");
    }

    /// <summary>My hero's battle power and the recommended one, with a verdict.</summary>
    public static string PowerLine(int needed)
    {
        var (color, verdict) = VerdictOn(needed, "[64f077]", "[ffc100]", BBC_COLOR_LIGHTRED);
        return $"{GetLanguageText("StatType_BattlePower")} : {color}{GUtilCore.NumberToCommaText(GetCurrentBattlePower())}/{GUtilCore.NumberToCommaText(needed)} {verdict}[-]";
    }

    /// <summary>Colour and words for my hero's battle power. "Right" means within 10 percent of the recommended one.</summary>
    protected static (string Color, string Words) VerdictOn(int needed, string easy, string right, string hard)
    {
        // For 1000 recommended, more than 1100 is easy, less than 900 is hard, and 900 to 1100 is
        // right. The tenth is an integer division, so below 10 it is 0 and only the exact value is
        // right.
        var (color, verdict) =
            GetCurrentBattlePower() > needed + needed / 10 ? (easy, "Easy")
            : GetCurrentBattlePower() < needed - needed / 10 ? (hard, "Hard")
            : (right, "Right");
        // The words chosen above are the ends of language keys, so they can't be changed alone.
        return (color, GetLanguageText("UI_CommonText_DifficultConditions_" + verdict));
    }

    /// <summary>How many free entries are left today; empty if all entries are free.</summary>
    string FreeText(int limit)
    {
        // With a limit of 5, 3 free entries and 1 used, the text says that 2 are left. Math.Max
        // stops at 0 once paid entries push the count above the free ones.
        var free = ConstDungeon.GetDungeonFreeMaxEnterCount(ZoneId);
        return free >= limit
            ? ""
            : $" ({StringFormatKey("UI_Dungeon_FreeLeft", Math.Max(0, free - ConstDungeon.GetDungeonEnterCount(ZoneId)))})";
    }

    protected virtual void ShowReward()
    {
        // Without a difficulty row the default gives item 0 and amount 0.
        var (item, amount) = mZoneInstanceDifficultyData is { } row ? ConstDungeon.NextReward(row) : default;
        FillRewards(item, amount);
        Switch("DailyRewardCompleted", ConstDungeon.IsFirstCleared(ZoneId, mDungeonDifficulty) && ConstDungeon.IsDailyCleared(ZoneId));
    }

    protected void FillRewards(int itemId, int amount) =>
        QuestReward.Fill(GUtilCore.GetChild(Owner, "Reward"), ConstItem.GetShownReward(itemId, amount), fromLeft: true);

    /// <summary>Text with the requirement that my hero doesn't meet for the shown difficulty; null if he may enter.</summary>
    string Needed => ConstDungeon.LevelNeeded(mZoneInstanceDifficultyData) ?? ConstDungeon.DifficultyNeeded(ZoneId, mDungeonDifficulty);

    /// <summary>Text that no more entries are left today; null if my hero may still enter.</summary>
    protected string Spent =>
        mZoneInstanceDifficultyData != null && ConstDungeon.IsOverDalyLimitEnterCount(ZoneId)
            ? GetLanguageText("UI_Dungeon_CannotEnter")
            : null;

    // ---- Buttons

    protected static bool IsHere(TData_Zone zone) => zone.ZoneID == GetCurrentZoneID();

    /// <summary>Text keys of the search button before and during a search.</summary>
    protected virtual (string Begin, string Stop) SearchWords => ("UI_Dungeon_Search", "UI_Dungeon_Search_Cancel");

    /// <summary>
    /// Collects the reasons against entering, switches the buttons, and then passes each button the
    /// first reason that applies. A null reason leaves the button usable.
    /// </summary>
    protected virtual void ShowBtn()
    {
        var unlocked = DungeonLock.IsOpen(ZoneId);
        // Buttons for company need a dungeon for more than one player. Without a difficulty row
        // this is false, so they are hidden.
        var (company, party) = (mZoneInstanceDifficultyData is { MaxPlayer: > 1 }, ConstParty.IsParty());
        var searching = ConstDungeon.GetDungeonSearchingCount() > 0;
        Switch("btn_quick_start", HasWayIn);
        Switch("btn_dungeon_find", company);
        Switch("btn_dungeon_search", company);
        Switch("btn_dungeon_quickmatch", company && mPurposeData != null && !party);
        Switch("btn_party_leave", company && party);
        // While the zone is locked, the quest that opens it is named instead of level or
        // difficulty.
        var closed = unlocked ? Needed : StringFormatKey("UI_Dungeon_StoryFirst", DungeonLock.QuestNeeded(ZoneId));
        // Applies only to a party member who isn't the leader; alone, or in a dungeon for one, it
        // is null.
        var led =
            company && party && ConstParty.JudgeMyPositionState() != ePartyPosition.PartyLeader
                ? GetLanguageText("UI_Party_OnlyLeader")
                : null;
        // The order of the reasons is the order in which the player is told: requirement, entries,
        // party leader, and last a running search, which counts for any dungeon and not just this
        // one.
        WhyNot.Set(
            Child<Button>("btn_quick_start"),
            closed ?? Spent ?? led ?? (searching ? GetLanguageText("UI_Dungeon_SearchFirst") : null)
        );
        WhyNot.Set(Child<Button>("btn_dungeon_find"), closed);
        // During a search for this dungeon the same button cancels it. Used-up entries must not
        // block that, so Spent is left out then.
        var isSearched = ConstDungeon.IsDungeonSearching(ZoneId, mDungeonDifficulty);
        WhyNot.Set(Child<Button>("btn_dungeon_search"), closed ?? (isSearched ? null : Spent) ?? led);
        GUtil.SetUIButtonLabel(Child<Button>("btn_dungeon_find"), GetLanguageText(party ? "UI_Party_PartyInfo" : "UI_Party_PartySearch"));
        GUtil.SetUIButtonLabel(Child<Button>("btn_dungeon_search"), GetLanguageText(isSearched ? SearchWords.Stop : SearchWords.Begin));
        GUtil.SetUIButtonLabel(
            Child<Button>("btn_dungeon_quickmatch"),
            GetLanguageText(ConstParty.IsSeekingParty ? "UI_PartyMatch_Find_MatchCancel" : "UI_PartyMatch_Find_FastEnter")
        );
        ShowSweep(closed ?? Spent, mZoneInstanceDifficultyData is { MaxPlayer: 1 });
    }

    /// <summary>Shows the sweep button, which collects the reward without a run. Only for single-player dungeons that were cleared before,
    /// once a day.</summary>
    protected void ShowSweep(string closed, bool alone)
    {
        // Null if the zone names no token item or the item has no row; both hide the sweep button.
        var token = mZoneInstanceData is { SuppressionItemID: > 0 and var id } ? GExcelTableMgr.ItemTable.TryGetData(id) : null;
        // The daily clear hides the button altogether, while the reasons below only block it.
        var shown = alone && token != null && !ConstDungeon.IsDailyCleared(ZoneId);
        Switch("btn_sweep", shown);
        Switch("btn_question_02", shown);
        if (!shown)
            return;
        var held = ConstItem.GetItemAmount(token.ItemID, true, true, true, 0);
        GUtil.SetUISpriteAtlasSpr(Owner, "btn_sweep/spr_icon", token.IconAtlas, token.IconSprite);
        Write("btn_sweep/txt_value", $"{held}/1");
        // The reason passed in comes first, then a missing clear of this difficulty, then a
        // missing token. A sweep needs one token, as the text with held/1 shows.
        WhyNot.Set(
            Child<Button>("btn_sweep"),
            closed
                ?? (
                    !ConstDungeon.HasCleared(ZoneId, mDungeonDifficulty) ? GetLanguageText("UI_Dungeon_SweepCleared")
                    : held < 1 ? StringFormatKey("UI_Dungeon_SweepToken", GetLanguageText(token.Name))
                    : null
                )
        );
    }

    /// <summary>
    /// Does nothing if the name is unchanged, so refreshes don't load the texture again. The name
    /// is stored before loading, so a picture that wasn't found isn't tried again until another one
    /// has been shown. An empty name hides the picture.
    /// </summary>
    void ShowSpr(string picture)
    {
        if (picture == _picture)
            return;
        _picture = picture;
        var texture = picture.Length > 0 ? Resources.Load<Texture>("ingameui", picture) : null;
        Switch("uitexture_thumb_nail", texture != null);
        if (texture != null)
            Child<Picture>("uitexture_thumb_nail").Texture = texture;
    }

    // ---- Clicks

    [Callable]
    public virtual void OnClick_QuickStart() => DungeonUIWnd.QuickStart(ZoneId, mDungeonDifficulty);

    [Callable]
    public void OnClick_Sweep() => DungeonUIWnd.ClickSweepBtn(ZoneId, mDungeonDifficulty);

    /// <summary>Opens the list of parties for this dungeon, or my own party.</summary>
    [Callable]
    public void OnClick_DungeonFind()
    {
        // The window is closed before the party popup opens, and the close type is set before
        // closing.
        GameUIWndMgr.instance.SetMainUICloseType(eMainUICloseType.Init, false);
        GameUIWndMgr.instance.CloseWindow();
        PopupPartyUI2.ShowPartyFind(ZoneId);
    }

    /// <summary>Starts or stops the search for players to enter the dungeon with.</summary>
    [Callable]
    public virtual void OnClick_DungeonSearch()
    {
        if (ConstDungeon.IsDungeonSearching(ZoneId, mDungeonDifficulty))
            GamePacket.instance.SendReq_StopSearchJoinDungeon(ZoneId, mDungeonDifficulty);
        else
            DungeonUIWnd.FindStart(ZoneId, mDungeonDifficulty);
    }

    /// <summary>
    /// Starts or stops the search for a party by the same test that chooses the button's label in
    /// ShowBtn, so both must stay alike.
    /// </summary>
    [Callable]
    public void OnClick_DungeonQuickMatch()
    {
        if (mPurposeData == null)
            return;
        if (ConstParty.IsSeekingParty)
            GamePacket.instance.SendReq_StopQuickJoinParty();
        else
            GamePacket.instance.SendReq_QuickJoinParty(new PARTY_OPTION { match_id = mPurposeData.MatchID });
    }

    [Callable]
    public void OnClickPartyLeave() => GamePacket.instance.SendReq_LeaveParty();

    /// <summary>
    /// Each help text needs two language entries: the key itself as title, and the key with _Desc
    /// as body. The tooltip is given the button that was clicked.
    /// </summary>
    void Explain(string button, string key)
    {
        if (PopupUIWnd.TryGetPopupUI<PopupTextTooltip>(nameof(PopupTextTooltip)).Is(out var tooltip))
            tooltip.Show(GetLanguageText(key), GetLanguageText(key + "_Desc"), Child<Widget>(button), false);
    }

    [Callable]
    public void OnClick_Question() => Explain("btn_question_01", "UI_Dungeon_LootChance");

    [Callable]
    public void OnClick_Question_02() => Explain("btn_question_02", "UI_Dungeon_PassTicket");
}

/// <summary>Board about a story dungeon: difficulty 1 is entered alone, higher ones only with a party.</summary>
public sealed class ScenarioBoard : DungeonBoard
{
    /// <summary>All difficulties can be viewed, and a refresh keeps the chosen one.</summary>
    protected override int HighestOpen => Difficulties;

    /// <summary>
    /// Only the lock on the tabs is lifted. Entering a difficulty too early is still blocked,
    /// because the base ShowBtn asks Needed.
    /// </summary>
    protected override bool IsDifficultyLocked(int difficulty) => false;

    protected override void ShowBtn()
    {
        base.ShowBtn();
        // Difficulty 1 hides the buttons for finding company. On higher ones the start button
        // depends on being in a party, which replaces the visibility that the base class has set.
        if (mDungeonDifficulty == 1)
        {
            Switch("btn_dungeon_find", false);
            Switch("btn_dungeon_search", false);
        }
        else
            Switch("btn_quick_start", ConstParty.IsParty());
    }
}

public sealed class DailyDungeonBoard : DungeonBoard;

public sealed class RaidDungeonBoard : DungeonBoard;

/// <summary>Board about a floor of the infinity tower. Floors are its difficulties and are chosen in the list, so there are no difficulty
/// tabs.</summary>
public sealed class InfinityTowerBoard : DungeonBoard
{
    /// <summary>
    /// The table has a row for each floor, which the base class would turn into tabs; 0 hides them.
    /// The open upper limit lets floors far above the last cleared one be viewed.
    /// </summary>
    protected override int Difficulties => 0;
    protected override int HighestOpen => int.MaxValue;

    protected override void ShowText()
    {
        base.ShowText();
        // Overwrites the plain name from the base class, so that floor 12 is named together with
        // the tower.
        Write("txt_name", $"{GetLanguageText(mZoneData.Name)} - {StringFormatKey("UI_Dungeon_Floor", mDungeonDifficulty)}");
    }

    protected override void ShowBtn()
    {
        base.ShowBtn();
        // False without a difficulty row, because a comparison with null is false. The use of the
        // row further down relies on that.
        var tooYoung = mZoneInstanceDifficultyData?.MinEnterLevel > GetCurrentLevel();
        // Floor 1 has nothing below it; floor 5 needs floor 4 to be complete.
        var below = mDungeonDifficulty <= 1 || ConstDungeon.IsInfinityComplete(ZoneId, mDungeonDifficulty - 1);
        // Replaces the reasons set by the base class. The order is place, story or level range
        // first, then the level for this floor, the floor below, and last the entries of the day.
        WhyNot.Set(
            Child<Button>("btn_quick_start"),
            Closed(DungeonLock.IsOpen(ZoneId))
                ?? (
                    tooYoung ? StringFormatKey("UI_Item_Level", mZoneInstanceDifficultyData.MinEnterLevel)
                    : below ? null
                    : GetLanguageText("UI_Dungeon_FloorBelow")
                )
                ?? Spent
        );
        GUtil.SetUIButtonLabel(
            Child<Button>("btn_quick_start"),
            GetLanguageText(tooYoung ? "UI_Dungeon_Levellmit_Button" : "UI_Dungeon_EnterNow")
        );
    }
}

/// <summary>Board about an elite dungeon, with the rewards of the side quest that belongs to it.</summary>
public sealed class EliteDungeonBoard : DungeonBoard
{
    /// <summary>
    /// Null if the zone has no elite row or its quest isn't in the table. The methods below then
    /// fall back to the zone's own item, without experience or gold.
    /// </summary>
    TData_Quest Errand => GExcelTableMgr.QuestTable.TryGetData(Ground?.OwnSubQuestID ?? 0);

    protected override void ShowText()
    {
        base.ShowText();
        Write("txt_reward_type", GetLanguageText("UI_Dungeon_CompleteReward"));
        // The base class shows these by the difficulty row, but here experience and gold come from
        // the side quest, so they are switched again.
        Switch("Exp", Errand != null);
        Switch("Gold", Errand != null);
        Write("Exp/txt_value", GUtilCore.NumberToCommaText(Errand?.RewardExp ?? 0));
        Write("Gold/txt_value", GUtilCore.NumberToCommaText(Errand?.RewardGold ?? 0));
    }

    protected override void ShowReward()
    {
        // The quest's reward wins, then the item of the zone, then 0 for none. Without a quest the
        // amount is 1.
        FillRewards(Errand?.RewardItemID ?? Ground?.GetItemList ?? 0, Errand?.RewardItemAmount ?? 1);
        // Asks the quest and not the dungeon's clear record: the mark appears when the side quest
        // can't be done now.
        Switch("DailyRewardCompleted", Errand != null && !ConstQuest.IsDateSubQuestPossible(QUEST_CATEGORY.SUB, Errand.QuestID));
    }

    /// <summary>
    /// Doesn't call the base method, so it has to set each button itself: six are hidden and only
    /// the start button stays. A button added to the base class must be handled here too.
    /// </summary>
    protected override void ShowBtn()
    {
        foreach (
            var button in (ReadOnlySpan<string>)
                ["btn_dungeon_find", "btn_dungeon_search", "btn_dungeon_quickmatch", "btn_party_leave", "btn_sweep", "btn_question_02"]
        )
            Switch(button, false);
        Switch("btn_quick_start", true);
        WhyNot.Set(Child<Button>("btn_quick_start"), Closed(DungeonLock.IsGroundOpen(ZoneId)));
    }
}

/// <summary>Board about a special dungeon: the crystal mine, the boss waves, event dungeons or the pet race.</summary>
public sealed class SpecialDungeonBoard : DungeonBoard
{
    eZoneUIType Kind => (eZoneUIType)mZoneData.ZoneUIType;

    /// <summary>
    /// The base call stores the zone, which both calls after it read through Kind.
    /// </summary>
    public override void SetBoard(TData_Zone zoneData, int difficulty)
    {
        base.SetBoard(zoneData, difficulty);
        SetEliteDungeonRemainTime();
        ShowPetRace();
    }

    // ---- The pet race

    const int RaceHelp = 160;
    /// <summary>
    /// Least time between two requests for the betting figures, measured on Clock.Real.
    /// </summary>
    const double fPetInfoRefreshInterval = 5;

    /// <summary>
    /// Starts one interval below zero, so the first request doesn't have to wait for the interval.
    /// </summary>
    double mPetInfoRefreshTime = -fPetInfoRefreshInterval;
    /// <summary>
    /// Whether the race was on show at the last SetBoard. OnDisabled clears it, so opening the
    /// board again may send a new request.
    /// </summary>
    bool _showsRace;

    protected override void OnDisabled() => _showsRace = false;

    /// <summary>Shows the pet that my hero has bet on, and the total of all bets.</summary>
    void ShowPetRace()
    {
        var (isRace, was) = (Kind == eZoneUIType.PetRace, _showsRace);
        _showsRace = isRace;
        Switch("PetRace", isRace);
        if (!isRace)
            return;
        // Clears the panel first, so that no old pet or sum is seen while the answer is awaited.
        foreach (var part in (ReadOnlySpan<string>)["PetRace/spr_pet", "PetRace/spr_gold", "PetRace/spr_coin"])
            Switch(part, false);
        foreach (var part in (ReadOnlySpan<string>)["PetRace/lbl_betting", "PetRace/lbl_gold", "PetRace/lbl_TCoin"])
            Write(part, "");
        // Uses the figures already held if the race was on show before or the last request is
        // recent. After a request at time 20, a board opened up to time 25 sends none.
        if (was || Clock.Real <= mPetInfoRefreshTime + fPetInfoRefreshInterval)
        {
            RefreshPetRaceInfo();
            return;
        }
        mPetInfoRefreshTime = Clock.Real;
        GamePacket.instance.SendReq_PetRaceBettingInfo();
        Unanswered.ShowWait();
    }

    /// <summary>
    /// Fills the panel from the figures in PetRaceMgr. It can be called at any time, since it
    /// returns if the panel isn't visible. It only switches parts on and relies on ShowPetRace to
    /// have hidden them.
    /// </summary>
    public void RefreshPetRaceInfo()
    {
        var race = GUtilCore.GetChild(Owner, "PetRace");
        if (race == null || !race.ActiveInHierarchy)
            return;
        var info = PetRaceMgr._RaceInfo;
        var bet = info.curRaceBetList.Find(static bet => bet.IsMine);
        if (bet != null && ConstPetRace.GetParticipationDataByEntityId(bet.runnerId) is { } pet)
        {
            Switch("PetRace/spr_pet", true);
            GUtil.SetUISpriteAtlasSpr(race, "spr_pet", pet.IconAtlas, pet.IconSprite);
        }
        var least = ConstDataMgr.GetDesignerConfigLongValue("PetRaceBettingMinNumber", 10000);
        // Shows the bet as a multiple of the least bet: 30000 with a least bet of 10000 gives x 3.
        // No bet gives 0, and so does a least bet of 0, which would otherwise be a divisor.
        Write("PetRace/lbl_betting", $"x {(bet == null || least == 0 ? 0 : bet.myBetCoin / least)}");
        Switch("PetRace/spr_gold", true);
        Switch("PetRace/spr_coin", true);
        Write("PetRace/lbl_gold", GUtilCore.NumberToCommaText(info._lTotalBetting));
        Write("PetRace/lbl_TCoin", GUtilCore.NumberToCommaText(info._lTotalBettingTCoin));
    }

    [Callable]
    public void OnClickHelpBtn_PetRace() => PopupGMNoteWeb.ShowHelp(RaceHelp);

    protected override void ShowText()
    {
        base.ShowText();
        var hunts = ConstDungeon.IsEliteEventDungeonByZoneUIType((int)Kind);
        // Only the boss waves keep what the base class shows here, so the hiding must follow the
        // base call.
        if (Kind != eZoneUIType.BossWave)
            foreach (var part in (ReadOnlySpan<string>)["Exp", "Gold", "txt_battle_power", "txt_drop_rate", "btn_question_01"])
                Switch(part, false);
        Switch("txt_reward_type", hunts || Kind == eZoneUIType.BossWave);
        Write("txt_reward_type", GetLanguageText("UI_Dungeon_ItemReward"));
        Switch("font_desc", Kind == eZoneUIType.BossWave);
        var crystals = Kind == eZoneUIType.EliteCrystalMine;
        Switch("txt_remain_get_count", crystals);
        // Shows how often my hero can still gather today: a limit of 50 with 20 used gives 30.
        // Math.Max keeps it at 0 when the count has passed the limit.
        if (crystals && GetMyCharInfo()._myCharSpecificInfo is { } specific)
            Write(
                "txt_remain_get_count",
                StringFormatKey(
                    "GameMsgText_CystalMine_DailyGatherCount",
                    Math.Max(
                        0,
                        (int)ConstDataMgr.GetDesignerConfigValue("CrystalMine_GatherDailyCount", 0) - specific._dailyCrystalMineCount
                    )
                )
            );
    }

    /// <summary>Shows the time until the crystal event, or that it is running.</summary>
    public void SetEliteDungeonRemainTime()
    {
        // Can be called from outside before a zone is set, so null is tested before Kind reads the
        // zone.
        var crystals = mZoneData != null && Kind == eZoneUIType.EliteCrystalMine;
        Switch("txt_remain_next_time", crystals);
        if (!crystals)
            return;
        // While the event isn't running, the countdown is shown, held at 0 if the remaining time
        // is negative.
        var text =
            ConstDungeon.mNextCrystalMineEventState != CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_BEGIN
                ? StringFormatKey(
                    "GameMsgText_CystalMine_LeftTimeEventStart",
                    ChangeTimeSecToTwoString(Math.Max(0, ConstDungeon.mCrystalMineNextStepRemainTime))
                )
                : GetLanguageText("GameMsgText_CystalMine_EventRunning");
        Write("txt_remain_next_time", $"[04d312]{text}[-]");
    }

    protected override void ShowReward()
    {
        // Takes the item of the elite row, then that of the difficulty row, then 0 for none.
        FillRewards(Ground?.GetItemList ?? mZoneInstanceDifficultyData?.RewardItemID ?? 0, 1);
        Switch("DailyRewardCompleted", false);
    }

    /// <summary>A party can only enter if it was formed for this dungeon.</summary>
    protected override bool HasWayIn =>
        ConstDungeon.IsOnlySingleEliteEventDungeon((int)Kind)
        || !ConstParty.IsParty()
        || mPurposeData != null && ConstParty.GetPartyOption()?.match_id == mPurposeData.MatchID;

    protected override void ShowBtn()
    {
        base.ShowBtn();
        // The base class shows these by the number of players in the table, so dungeons for one
        // hero hide them afterwards.
        if (ConstDungeon.IsOnlySingleEliteEventDungeon((int)Kind))
            foreach (
                var button in (ReadOnlySpan<string>)["btn_dungeon_find", "btn_dungeon_search", "btn_dungeon_quickmatch", "btn_party_leave"]
            )
                Switch(button, false);
        Switch("btn_sweep", false);
        Switch("btn_question_02", false);
        // Replaces the reasons that the base class has set, so the party leader and a running
        // search don't count here.
        WhyNot.Set(Child<Button>("btn_quick_start"), Closed(DungeonLock.IsOpen(ZoneId)) ?? Spent);
        var label = GetLanguageText("UI_Dungeon_EnterNow");
        // Stays true for kinds without an entry cost and while free entries are left.
        var canPay = true;
        if (ConstDungeon.IsNeedEventDungeonEnterCost((int)Kind) && mZoneInstanceDifficultyData is { } row)
        {
            canPay =
                !ConstDungeon.IsOverFreeEnterCount(ZoneId) || GetCurrency(row.DungeonEnterCostType, false) >= row.DungeonEnterCostAmount;
            // Once the free entries are used up, the label names the price; before that it says
            // that entering is free.
            label = ConstDungeon.IsOverFreeEnterCount(ZoneId)
                ? $"{GUtilCore.NumberToCommaText(row.DungeonEnterCostAmount)} {GetTextByCurrencyType((eCurrencyType)row.DungeonEnterCostType)}"
                : GetLanguageText("UI_Dungeon_DailyFreeEnterCount");
        }
        // Red marks a price that my hero can't pay; it changes only the label, not the reason set
        // above.
        GUtil.SetUIButtonLabel(Child<Button>("btn_quick_start"), canPay ? label : $"{BBC_COLOR_RED}{label}[-]");
    }

    /// <summary>
    /// The stored boss wave reward is cleared before the request to enter, whatever the kind of
    /// dungeon.
    /// </summary>
    [Callable]
    public override void OnClick_QuickStart()
    {
        ConstDungeon.ClearBossWaveRewardItem();
        base.OnClick_QuickStart();
    }
}
