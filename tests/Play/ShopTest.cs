namespace Vandor.Play.Tests;

public class ShopTest
{
    [Fact]
    public void ATraderOffersHerWaresAndTakesGoldForThem()
    {
        using var game = new Game();
        game.Enter();
        var trader = NetObjectMgr.instance.Placed.OfType<BaseNPC>().First(npc => npc._entityId == 2003);
        Assert.True(QuestMgr.Approach(trader));
        game.UntilFast(() => PopupDialog.IsOpen, "a word with the trader", 120);
        game.Tap("PopupDialog/functions/function");
        game.Until(() => ShopUIWnd.instance != null && ShopUIWnd.instance._curShopID == 1, "her shop");

        var (gold, potions) = (ConstItem.GetGold(), ConstItem.GetItemAmount(20001, true, true, true, 0));
        for (var more = 0; more < 2; more++) game.Tap("ShopUIWnd/detail/btn_more");
        game.Tap("ShopUIWnd/detail/btn_buy");
        game.Until(() => ConstItem.GetItemAmount(20001, true, true, true, 0) == potions + 3, "three potions");
        Assert.Equal(gold - 3 * 25, ConstItem.GetGold());

        // What a purse can't pay for stays where it is, whoever asks.
        GamePacket.instance.SendReq_BuyGoods(3011, 3, false, 1);
        GamePacket.instance.SendReq_BuyGoods(3001, 1, false, 1);
        game.Until(() => game.Server.Loop.Ask(() => true), "the server's answer");
        for (var frame = 0; frame < 60; frame++) Runtime.Step();
        Assert.Equal(gold - 3 * 25, ConstItem.GetGold());
        Assert.Equal(0, ConstItem.GetItemAmount(51001, true, true, true, 0) + ConstItem.GetItemAmount(50001, true, true, true, 0));
        Assert.Empty(game.Lines.Errors);
    }
}
