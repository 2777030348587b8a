/*
 * Ends a dialogue with a list of the NPC's offers and carries out the one that the player clicks.
 * NpcFunctionCheck calls ShowNpcFunction after the last line or a skip; it fills _offers from the
 * command table and lays out a button for each entry. A click comes back to OnClick_NpcFunction
 * with an index into the same list. The offer then either continues the open dialogue through
 * SayMore, or closes it and leads to a window, another zone or the pet race.
 */
namespace Vandor.Client;

// The NPC's offers at the end of a dialogue, like shops, teleports and quests.
public sealed partial class PopupDialog
{
    const int ButtonHeight = 72,
        FrameMargin = 12,
        LeastWidth = 350,
        LeastLabel = 295,
        LabelMargin = 55,
        GuildShopCategory = 95,
        GuildHalidomCategory = 93,
        GuildCraftCategory = 94;

    /// <summary>
    /// Its length limits how many offers can be listed. The position of a button must equal the
    /// number that its click passes to OnClick_NpcFunction.
    /// </summary>
    public SceneObject[] mNpcFunctionArray;

    /// <summary>
    /// Entry i belongs to button i. The list stays filled while the buttons are hidden and is
    /// replaced by the next ShowNpcFunction.
    /// </summary>
    readonly List<TData_EntityNpcCommand> _offers = [];

    /// <summary>Offers that the player has already chosen in this dialogue; they are greyed out.</summary>
    readonly HashSet<TData_EntityNpcCommand> _used = new(ReferenceEqualityComparer.Instance);

    /// <summary>
    /// Switches off the whole array, because ShowNpcFunction only switches on the buttons that it
    /// fills.
    /// </summary>
    void HideFunctions()
    {
        GUtilCore.SetActive(spr_npc_function_wnd, false);
        foreach (var button in mNpcFunctionArray)
            button.SetActive(false);
    }

    /// <summary>
    /// Side quests are listed only if they have a row in QuestSubTable and pass IsSubQuestCheck;
    /// other commands pass unchecked. An NPC without commands gives an empty sequence.
    /// </summary>
    IEnumerable<TData_EntityNpcCommand> Offers =>
        (GExcelTableMgr.EntityNpcCommandTable.TryGetDataListById(mNpcEntityID) ?? []).Where(static command =>
            command.NpcCommandType != (int)eNpcCommandType.SubQuestDialog
            || GExcelTableMgr.QuestSubTable.TryGetData(command.Parameter) is { } quest && ConstQuest.IsSubQuestCheck(quest, false)
        );

    /// <summary>Lists the NPC's offers; false if there are none now.</summary>
    bool ShowNpcFunction()
    {
        // Keeps the table's order and drops what exceeds the buttons.
        _offers.Refill([.. Offers.Take(mNpcFunctionArray.Length)]);
        // On false the panel stays hidden and NpcFunctionCheck completes the dialogue instead.
        if (_offers.Count == 0)
            return false;
        SkipOrExit(false);
        GUtilCore.SetActive(spr_npc_function_wnd, true);
        // Three offers give 72 * 3 + 12 = 228. The buttons then get Y = 108 - 35 = 73, 1 and -71,
        // so the first offer has the highest Y.
        spr_npc_function_wnd.Height = ButtonHeight * _offers.Count + FrameMargin;
        var width = LeastLabel;
        for (var i = 0; i < _offers.Count; i++)
        {
            var (button, offer) = (mNpcFunctionArray[i], _offers[i]);
            button.SetActive(true);
            button.Transform.LocalPosition = button.Transform.LocalPosition with
            {
                Y = (spr_npc_function_wnd.Height - FrameMargin) / 2 - (ButtonHeight * i + 35),
            };
            GUtil.SetUISprite(button, "spr_icon", offer.IconSprite);
            var label = GUtilCore.GetChild<Label>(button, "txt");
            label.Text = (_used.Contains(offer) ? BBC_COLOR_IDLE : "") + GetLanguageText(offer.Name);
            // PrintedSize depends on the text, so it is read after the text is set.
            width = Math.Max(width, (int)label.PrintedSize.X);
        }
        // A second loop, because the widest label is known only after the first. A label of 320
        // makes the buttons 375 wide; the least label of 295 gives exactly the least width of 350.
        foreach (var button in mNpcFunctionArray)
            button.Get<Sprite>().Width = Math.Max(LeastWidth, width + LabelMargin);
        return true;
    }

    [Callable]
    public void OnClick_NpcFunction(int button)
    {
        // A button beyond the current offers has no entry to act on.
        if (button >= _offers.Count)
            return;
        var offer = _offers[button];
        // There is no default: an offer whose type or condition matches no case leaves the
        // dialogue open as it is.
        switch ((eNpcCommandType)offer.NpcCommandType)
        {
            case eNpcCommandType.ExtraDialog:
                // Remembers the object itself, not its values, so the mark is found again only if
                // the table returns the same object when the offers are listed after the extra
                // lines.
                _used.Add(offer);
                SayMore(offer.Parameter);
                break;
            case eNpcCommandType.Shop:
                DialogClose();
                Windows.OpenWindow(ConstUtil.IsPetRaceZone() ? eMenuType.TCoinShop : eMenuType.Shop, true);
                if (ShopUIWnd.instance != null)
                    ShopUIWnd.instance.ShowShopWindow(offer.Parameter, 0);
                break;
            case eNpcCommandType.Wyvern:
                DialogClose();
                Windows.OpenWindow(eMenuType.WyvernMap, true);
                break;
            case eNpcCommandType.SubQuestDialog when GExcelTableMgr.QuestSubTable.TryGetData(offer.Parameter) is { } quest:
                _used.Add(offer);
                SayMore(quest.StartDialogID);
                // Must follow SayMore, which resets the id to 0. NpcFunctionCheck opens the accept
                // popup at the end of a SubQuest dialogue only if the id isn't 0.
                mSubQuestId = quest.QuestID;
                break;
            case eNpcCommandType.GuildShop when offer.Parameter == GuildShopCategory:
                OpenOfGuild(GUILD_BUILDING_TYPE.GUILD_BUILDING_TRADING_POST, eMenuType.Shop, GuildShopCategory);
                break;
            case eNpcCommandType.GuildHalidom when offer.Parameter == GuildHalidomCategory:
                OpenOfGuild(GUILD_BUILDING_TYPE.GUILD_BUILDING_WORK_SHOP, eMenuType.GuildHalidom, GuildHalidomCategory);
                break;
            case eNpcCommandType.GuildCraft when offer.Parameter == GuildCraftCategory:
                OpenOfGuild(GUILD_BUILDING_TYPE.GUILD_BUILDING_WORK_SHOP, eMenuType.GuildCraft, GuildCraftCategory);
                break;
            case eNpcCommandType.WarpByNPC:
                DialogClose();
                GamePacket.instance.SendReq_MoveInstanceZone(offer.Parameter, -1);
                break;
            case eNpcCommandType.PetRaceBetting:
                DialogClose();
                if (PetRaceMgr.IsCreated())
                    PetRaceMgr.instance.OnClickPetRaceBtn();
                break;
        }
    }

    /// <summary>Continues the open dialogue with the lines of another one.</summary>
    void SayMore(int dialogId)
    {
        // Both tables must know the dialogue: TalkAbout needs at least one line, and
        // NpcFunctionCheck reads the type from the dialogue's own row.
        if (
            GExcelTableMgr.DialogContentsTable.TryGetDataListById(dialogId) is not { Count: > 0 } lines
            || GExcelTableMgr.DialogTable.TryGetData(dialogId) == null
        )
        {
            GLog.Log($"dialogId is not : {dialogId}");
            DialogClose();
            return;
        }
        mDialogContentsList.Refill(lines);
        (mDialogID, mDialogIndex, mSubQuestId) = (dialogId, 0, 0);
        // Undoes what ShowNpcFunction did. While the offers' panel is active, OnClick_Next ignores
        // clicks, so the new lines couldn't be continued.
        SkipOrExit(true);
        HideFunctions();
        TalkAbout();
    }

    /// <summary>Opens a window that needs a building of the guild, if the building exists and isn't under repair.</summary>
    void OpenOfGuild(GUILD_BUILDING_TYPE type, eMenuType menu, int subCategory)
    {
        // If the guild has no such building, the result fails the pattern below just like one of
        // level 0. A repair time above 0 counts as under repair, without a look at the clock.
        var building = GetMyCharInfo()._guildInfo.guild_building_info_list.Find(info => info.guild_building_type == type);
        if (building is not { guild_building_level: >= 1, repair_complete_time: <= 0 })
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "UI_Guild_Butler_Message");
            return;
        }
        DialogClose();
        // The row for the building's type and level supplies the number for ShowShopWindow, so
        // only the shop depends on it; the other menus open without a row.
        var goods = GExcelTableMgr.GuildBuildingTable.TryGetData((int)type, building.guild_building_level);
        if (menu == eMenuType.Shop && goods == null)
            return;
        Windows.OpenWindow(menu, true);
        if (menu == eMenuType.Shop && ShopUIWnd.instance != null)
            ShopUIWnd.instance.ShowShopWindow((int)goods.Value, 0);
        var bar = PopupUIWnd.TryGetPopupUI<PopupTopMenu>(PopupTopMenu.TopMenuAssetName);
        if (bar == null || GExcelTableMgr.UISubCategoryTable.TryGetData(subCategory) is not { } row)
            return;
        // The same number that selected the offer's case also finds the row for the title of the
        // top bar.
        bar.SetGoods(row.UISubCategoryID);
        bar.SetTopMenu(GetLanguageText(row.Name), true);
    }
}

/// <summary>
/// The command table stores these as numbers, from None = 0 to PetRaceBetting = 9. A member
/// inserted in the middle would shift the later ones and turn existing offers into different
/// commands.
/// </summary>
public enum eNpcCommandType
{
    None,
    ExtraDialog,
    Shop,
    Wyvern,
    SubQuestDialog,
    GuildShop,
    GuildHalidom,
    GuildCraft,
    WarpByNPC,
    PetRaceBetting,
}
