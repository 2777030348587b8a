using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class ShopTest
{
    [Fact]
    public void ATraderOffersHerWaresAndTakesGoldForThem()
    {
        using var game = new Game();
        game.Enter();
        var trader = LocalObjectMgr.instance._allEntityGroup.OfType<BaseNPC>().First(npc => npc._entityId == 2003);
        Assert.True(BattleUIWnd.Approach(trader));
        game.UntilFast(() => PopupDialog.IsOpen, "a word with the trader", 120);
        game.Until(() => Game.Text("PopupDialog/txt_dailog") == "Potions, bandages, good advice. The last one is free.", "her words");
        game.Tap("PopupDialog/btn_skip");
        game.Tap("PopupDialog/spr_npc_function_wnd/btn_function_1");
        game.Until(() => ShopUIWnd.instance != null && ShopUIWnd.instance._curShopID == 1, "her shop");

        var (gold, potions) = (ConstItem.GetGold(), ConstItem.GetItemAmount(20001, true, true, true, 0));
        for (var more = 0; more < 2; more++)
            game.Tap("ShopUIWnd/detail/btn_more");
        game.Tap("ShopUIWnd/detail/btn_buy");
        game.Until(() => ConstItem.GetItemAmount(20001, true, true, true, 0) == potions + 3, "three potions");
        Assert.Equal(gold - 3 * 25, ConstItem.GetGold());

        // A sack holds what its table says.
        game.Server.Loop.Ask(() => game.Hero().Character!.Items.Find(item => item.Item == 1)!.Amount = 5000);
        GamePacket.instance.SendReq_BuyGoods(1023, 1, false, 1);
        game.Until(() => ConstItem.GetItemAmount(24004, true, true, true, 0) == 1, "a pack");
        GamePacket.instance.SendReq_UseItem(
            ConstUtil.GetMyCharInfo()._itemList.Find(item => item.item_id == 24004).serial_number,
            1,
            ITEM_CONTAINER_CATEGORY.COMMON
        );
        game.Until(
            () =>
                ConstItem.GetItemAmount(10002 + ConstUtil.GetMyCharInfo()._classId * 100, true, true, true, 0) == 1
                && ConstItem.GetItemAmount(20001, true, true, true, 0) == potions + 53,
            "what is in it"
        );
        Assert.Equal(0, ConstItem.GetItemAmount(24004, true, true, true, 0));
        gold = ConstItem.GetGold();

        // What a purse can't pay for stays where it is, whoever asks.
        GamePacket.instance.SendReq_BuyGoods(3012, 3, false, 1);
        GamePacket.instance.SendReq_BuyGoods(3001, 1, false, 1);
        game.Until(() => game.Server.Loop.Ask(() => true), "the server's answer");
        for (var frame = 0; frame < 60; frame++)
            Runtime.Step();
        Assert.Equal(gold, ConstItem.GetGold());
        Assert.Equal(0, ConstItem.GetItemAmount(51001, true, true, true, 0) + ConstItem.GetItemAmount(50002, true, true, true, 0));
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void EveryWordOnScreenHasItsText()
    {
        using var game = new Game();
        game.Enter();
        foreach (
            var menu in (eMenuType[])
                [eMenuType.Inventory, eMenuType.Skill, eMenuType.MiniMap, eMenuType.Shop, eMenuType.Blacksmith, eMenuType.Setting]
        )
        {
            GameUIWndMgr.instance.OpenWindow(menu, false);
            for (var frame = 0; frame < 5; frame++)
                Runtime.Step();
            Assert.DoesNotContain(SceneObject.FindLoaded<Label>(), label => label.Text.Contains("No Language"));
        }
    }
}
