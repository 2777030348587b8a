/*
 * Turns the list number and id of a tutorial step into a control on the screen, and clicks it.
 * Find picks the window by the kind of list; some lists are searched by id, others give their
 * first button that can be pressed. The searches start from an active window, so a closed one
 * gives null, which the popup takes as not there. Tap then presses what was found, and MessageOf
 * names the text for a failure.
 */
namespace Vandor.Client;

/// <summary>Finds list rows and buttons that tutorial steps point to. Buttons that are disabled for the player don't count.</summary>
static class TutorialTargets
{
    /// <summary>
    /// Steps store these as numbers, so Craft has to stay 6. None and unknown numbers find nothing.
    /// </summary>
    enum eTutorialListType
    {
        None,
        Inventory,
        Blacksmith,
        Collection,
        EquipmentOptionSelect,
        EquipmentGemSlot,
        Craft,
        SubQuestAccept,
        AchievementClaim,
        ShapeShift,
        CraftGroup,
        DispatchMissionItem,
        DispatchMissionList,
    }

    /// <summary>Finds a row in one of the lists; id 0 means the first row.</summary>
    public static SceneObject Find(int list, int id) =>
        (eTutorialListType)list switch
        {
            eTutorialListType.Inventory => Row<ItemSlotBasic>("InventoryUIWnd", slot => slot._itemID, id),
            eTutorialListType.Blacksmith => Row<ItemSlotBasic>("BlacksmithUIWnd2", slot => slot._itemID, id),
            eTutorialListType.SubQuestAccept => Row<SubQuestScroll>("QuestUIWnd", quest => quest._questId, id),
            eTutorialListType.AchievementClaim => Row<AchievementScrollItem>("QuestUIWnd", static _ => 1, 0),
            eTutorialListType.DispatchMissionItem => Row<DispatchScrollItem>("QuestUIWnd", item => item._ItemInfo?.item_id ?? 0, id),
            eTutorialListType.DispatchMissionList => DetailsOf(
                Row<DispatchQuestScroll>("QuestUIWnd", mission => mission._dispatchData?.dispatch_mission_id ?? 0, id)
            ),
            eTutorialListType.Collection => FirstOfList("CollectionUIWnd"),
            eTutorialListType.ShapeShift => First("PopupChangeform", "rows"),
            eTutorialListType.CraftGroup => First("BlacksmithUIWnd2", "categories"),
            eTutorialListType.Craft or eTutorialListType.EquipmentOptionSelect or eTutorialListType.EquipmentGemSlot => FirstOfList(
                "BlacksmithUIWnd2"
            ),
            _ => null,
        };

    /// <summary>
    /// Rows whose id isn't above 0 are skipped, so an empty slot isn't taken even when the wanted
    /// id is 0. With ids 0, 7 and 9, wanting 0 gives 7 and wanting 9 gives 9.
    /// </summary>
    static SceneObject Row<T>(string window, Func<T, int> idOf, int wanted)
        where T : Component
    {
        var root = SceneObject.FindActive(window);
        var row =
            root == null
                ? null
                : root.GetAllInChildren<T>().FirstOrDefault(row => idOf(row) is > 0 and var id && (wanted == 0 || id == wanted));
        return row == null ? null : row.Owner;
    }

    static SceneObject FirstOfList(string window)
    {
        var root = SceneObject.FindActive(window);
        var list = root == null ? null : root.GetAllInChildren<UIScrollViewRecycle>().FirstOrDefault();
        return list == null ? null : FirstButton(list.Owner);
    }

    /// <summary>
    /// A window can have several grids, so the one whose object bears the container's name is
    /// taken.
    /// </summary>
    static SceneObject First(string window, string container)
    {
        var root = SceneObject.FindActive(window);
        var rows = root == null ? null : root.GetAllInChildren<Grid>().FirstOrDefault(grid => grid.Owner.Name == container);
        return rows == null ? null : FirstButton(rows.Owner);
    }

    /// <summary>The button of a companions' mission that opens its details.</summary>
    static SceneObject DetailsOf(SceneObject mission) => mission == null ? null : mission.Get<DispatchQuestScroll>()._goBtn_2;

    /// <summary>
    /// Skips buttons that can't be pressed, so a disabled first row gives way to the next one.
    /// </summary>
    static SceneObject FirstButton(SceneObject root)
    {
        var button = root.GetAllInChildren<Button>().FirstOrDefault(static button => button.Interactable);
        return button == null ? null : button.Owner;
    }

    /// <summary>Clicks a control. Returns false if it can't be clicked now.</summary>
    public static bool Tap(SceneObject target)
    {
        if (!target.ActiveInHierarchy)
            return false;
        // A toggle is switched on rather than flipped, so one that is already on stays on.
        if (target.Get<Toggle>().Is(out var toggle) && toggle.Interactable)
        {
            toggle.Set(true);
            return true;
        }
        // Falls back to the first button below the control, for a row that has none of its own.
        // That button may be disabled; Tap then fails, and FocusAction decides whether the
        // tutorial goes on.
        if (!target.Get<Button>().Is(out var button))
            button = target.GetAllInChildren<Button>().FirstOrDefault();
        if (button == null || !button.Interactable || !button.ActiveAndEnabled)
            return false;
        button.Tap();
        return true;
    }

    /// <summary>
    /// Lists without a text of their own share the last one.
    /// </summary>
    public static string MessageOf(int list) =>
        (eTutorialListType)list switch
        {
            eTutorialListType.Craft => "UI_Tutorial_NoGemResource",
            eTutorialListType.SubQuestAccept => "UI_Tutorial_NoSubQuest",
            eTutorialListType.AchievementClaim => "UI_Tutorial_NoAchievement",
            eTutorialListType.ShapeShift => "UI_Tutorial_NoChangeForm",
            eTutorialListType.DispatchMissionItem or eTutorialListType.DispatchMissionList => "UI_Tutorial_NoDispatch",
            _ => "UI_Tutorial_NoItem",
        };
}
