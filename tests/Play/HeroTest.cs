/*
 * Plays two scenarios by tapping the client's own windows: moving items into the storage and back,
 * and changing between two equipment sets. Each test starts a game of its own, gets its items
 * through BagTest and waits with Until for the outcome of its taps, which may take a while to
 * show. At the end no error line may have been logged.
 */
namespace Vandor.Play.Tests;

public class HeroTest
{
    const int Ticket = 131,
        Hide = 30001,
        Blades = 10102;

    [Fact]
    public void WhatIsStoredComesBackInPart()
    {
        using var game = new Game();
        game.Enter();
        BagTest.Get(game, (Hide, 6), (Ticket, 1));
        GameUIWndMgr.instance.OpenWindow(eMenuType.Storage, true);
        var row = GExcelTableMgr.ItemTable.GetData(Hide);
        // Searches the list anew at each call, so that Until sees changes; null while no hides are
        // stored.
        ITEM_INFO Stored() => ConstStorage.GetListStored().Find(item => item.item_id == Hide);
        GameUtil.ShowPopupItemInfo_Storage(ConstItem.GetItemInfoByItemId(Hide), row, true);
        game.Tap("PopupItemInfo/BTN/btn_storage_push");
        game.Until(() => Stored() is { amount: 6 } && BagTest.Held(Hide) == 0, "all of it in the chest");

        GameUtil.ShowPopupItemInfo_Storage(Stored(), row, false);
        SceneObject.FindActive("PopupItemInfo/CENTER/AmountController").Get<UIMultipleIntInput>().SetValue(2);
        game.Tap("PopupItemInfo/BTN/btn_storage_pull");
        game.Until(() => Stored() is { amount: 4 } && BagTest.Held(Hide) == 2, "two of them back");

        // Several at once.
        game.Tap("btn_select_push");
        game.Tap("list_bag/grid/cell");
        game.Tap("btn_push");
        // The tapped cell may hold either item: hides bring the bag below 2, while another item
        // adds a second entry beside the 4 stored hides.
        game.Until(() => BagTest.Held(Hide) < 2 || ConstStorage.GetListStored().Count > 1, "one more thing in the chest");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void TheSecondSetIsPutOnByOneClick()
    {
        using var game = new Game();
        game.Enter();
        var first = ConstItem.GetItemInfoByEquipmentType((int)eEquipmentType.Weapon).item_id;
        MainUIWnd.instance.OpenMenu((int)eMenuType.Character);
        game.Tap("EquipPreset/btn_preset_01");
        // The hands must be empty before the blades are equipped, or the blades could end up in
        // the first set.
        game.Until(() => ConstItem.GetItemInfoByEquipmentType((int)eEquipmentType.Weapon) == null, "empty hands");
        BagTest.Get(game, (Blades, 1));
        var blades = ConstItem.GetItemInfoByItemId(Blades);
        GameUtil.ShowPopupItemInfo(blades, ConstItem.GetItemData(blades), true);
        game.Tap("PopupItemInfo/BTN/btn_equip");
        game.Until(() => BagTest.Wears(Blades), "the new blades");
        // Read while the blades are worn, since the next tap takes them off.
        var power = ConstUtil.GetCurrentBattlePower();
        game.Tap("EquipPreset/btn_preset_00");
        game.Until(() => BagTest.Wears(first) && !BagTest.Wears(Blades), "the old ones");
        Assert.True(ConstUtil.GetCurrentBattlePower() < power);

        // Neither set is for sale.
        GameUtil.ShowPopupItemInfo(blades, ConstItem.GetItemData(blades), true);
        Assert.False(SceneObject.FindActive("PopupItemInfo/BTN/btn_sale").Get<Button>().Interactable);
        Assert.Empty(game.Lines.Errors);
    }
}
