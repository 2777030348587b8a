/*
 * Checks what changes a hero's stats: tonics that wear off, elixirs that stay, and mastery points.
 * Stats are read from the client, while levels, the end of a buff or a stored item are set
 * directly on the server's loop. Each change is then awaited in the client before the next step
 * builds on it.
 */
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class BuffTest
{
    static float Stat(STAT_TYPE type) => GetMyCharInfo().GetStatValue(type);

    [Fact]
    public void TonicsWorkForAWhileAndElixirsForever()
    {
        using var game = new Game();
        game.Enter();
        var player = game.Hero();
        BagTest.Get(game, (20021, 1), (22003, 1));
        CharUIWnd.Open(CharUIWnd.eCharTab.Elixir);
        game.Settle();
        // The hero is still below level 5, so the button must carry the reason why the elixir
        // can't be drunk.
        var use = GUtilCore.GetChild<Button>(CharUIWnd.instance.Tab_Elixir.list.RowOf(2), "btn_use");
        Assert.Equal(StringFormatKey("UI_Item_Level", 5), use.Get<WhyNot>().Words);
        GameUIWndMgr.instance.CloseAllWindows();
        game.Server.Loop.Ask(() => player.Character!.Level = 5);
        // Sends the request without the UI. The item must be held, since its serial number is read
        // from the client's list.
        void Drink(int item) =>
            GamePacket.instance.SendReq_UseItem(
                GetMyCharInfo()._itemList.Find(held => held.item_id == item).serial_number,
                1,
                ITEM_CONTAINER_CATEGORY.COMMON
            );

        Drink(22003);
        game.Until(() => ConstItem.GetItemAmount(22003, true, true, true, 0) == 0, "the elixir gone");
        // Measured after the elixir is gone, so that its gain is part of the baseline and the
        // tonic's effect stands alone.
        var (damage, health) = (Stat(STAT_TYPE.Damage), Stat(STAT_TYPE.MaxHP));
        Drink(20021);
        game.Until(() => ConstItem.IsHaveBuff(101), "the tonic's effect");
        // The tonic adds 5 %. The narrow range allows for rounding: 1000 may become 1049 to 1051.
        Assert.InRange(Stat(STAT_TYPE.Damage), damage * 1.049f, damage * 1.051f);

        // An end at 0 has long passed, so the buff runs out without waiting for its real duration.
        game.Server.Loop.Ask(() => player.Character!.Buffs[0].Ends = 0);
        game.Until(() => !ConstItem.IsHaveBuff(101), "its end");
        Assert.Equal(damage, Stat(STAT_TYPE.Damage), 0.01f);
        // The health must not fall with the tonic's end, because the elixir's share of it is
        // permanent.
        Assert.Equal(health, Stat(STAT_TYPE.MaxHP));
        Assert.InRange(player.Character!.Elixirs[(int)STAT_TYPE.MaxHP], 5, 20);
        Assert.Empty(game.Lines.Errors);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void AChosenTonicIsDrunkAgainAfterTheHeroWasOutOfIt(bool fromStorage)
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 5);
        game.Enter();
        var hero = game.Hero().Character!;
        BagTest.Get(game, (20021, 1));
        // Choosing the tonic is enough to have it drunk, which empties the stack. The choice then
        // has to outlive the serial number it was made with, because the later tonics come as
        // another stack.
        GamePacket.instance.SendReq_SyncConsumptionItem([ConstItem.GetItemInfoByItemId(20021).serial_number]);
        game.Until(() => ConstItem.IsHaveBuff(101), "the tonic's effect");
        Assert.Equal(0, BagTest.Held(20021));
        game.Server.Loop.Ask(() => hero.Buffs[0].Ends = 0);
        game.Until(() => !ConstItem.IsHaveBuff(101), "its end");
        if (fromStorage)
        {
            // Placed straight into the account's storage, this stack reaches the bag by a move
            // instead of a gift, which is the other way to refill it.
            var stored = new HeldItem
            {
                Serial = 900_000,
                Item = 20021,
                Amount = 5,
            };
            game.Server.Loop.Do(() => game.Hero().Account!.Storage.Add(stored));
            GamePacket.instance.SendReq_MoveItemStorage(true, [new() { serial_number = stored.Serial, amount = stored.Amount }]);
        }
        else
            BagTest.Get(game, (20021, 5));
        // One of the five is drunk without any further request, which leaves 4.
        game.Until(() => BagTest.Held(20021) == 4, "a new one drunk");
        game.Until(() => ConstItem.IsHaveBuff(101), "its effect");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void MasteryPointsAreSpentOnceAndCanBeReset()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        game.Server.Loop.Do(() =>
        {
            // At level 20 this experience yields exactly one mastery point.
            game.Server.Game.Of<Levels>().GainExperience(game.Hero(), 5000);
            game.Server.Game.Of<Belongings>().Give(game.Hero(), (1201, 1));
        });
        game.Until(() => GetCurrentAllMasteryStatPoint() == 1, "a point");
        var damage = Stat(STAT_TYPE.Damage);
        // The panel with the hero's equipment is hidden only on the tab for orbs.
        CharUIWnd.Open(CharUIWnd.eCharTab.Orb);
        Assert.Null(SceneObject.FindActive(nameof(PopupCharEquipSlot)));
        CharUIWnd.Open(CharUIWnd.eCharTab.BaseInfo);
        Assert.NotNull(SceneObject.FindActive(nameof(PopupCharEquipSlot)));
        game.Tap("btn_mastery_info");
        static string Points() => Game.Text("PopupMasteryStat/popup/frame/txt_able_all");
        // The text is noted while the point is unspent, because the reset must bring back exactly
        // this.
        var whole = Points();
        // Takes the first stat that can be raised. The point is only marked here and isn't spent
        // until it is applied.
        SceneObject
            .FindActive("PopupMasteryStat")
            .GetAllInChildren<Button>()
            .First(button => button is { Interactable: true, Owner.Name: "btn_stat_add" })
            .Tap();
        Assert.Contains(
            SceneObject.FindActive("PopupMasteryStat").GetAllInChildren<Label>(),
            label => label.Owner.Name == "txt_stat_name" && label.Text.EndsWith(" 1", StringComparison.Ordinal)
        );
        game.Tap("PopupMasteryStat/popup/frame/btn_apply");
        game.Until(() => GetCurrentAllMasteryStatPoint() == 0, "it spent");
        Assert.EndsWith("]0", Points(), StringComparison.Ordinal);
        GamePacket.instance.SendReq_UseItem(ConstItem.GetItemInfoByItemId(1201).serial_number, 1, ITEM_CONTAINER_CATEGORY.COMMON);
        game.Until(() => Points() == whole, "it again");
        game.Settle();
        // With the point returned, the damage must be what it was before it was spent.
        Assert.Equal(damage, Stat(STAT_TYPE.Damage), 0.01f);
    }
}
