namespace Vandor.Play.Tests;

public class SmithyTest
{
    static void Give(Game game, params Thing[] things)
    {
        var player = game.Hero();
        game.Server.Loop.Ask(() =>
        {
            game.Server.Game.GainExperience(player, 300_000);
            game.Server.Game.Give(player, things);
            return true;
        });
        game.Until(() => ConstItem.GetItemAmount(things[^1].Item, true, true, true, 0) >= things[^1].Amount, "the materials");
    }

    static HeldItem Held(Game game, long serial)
    {
        var hero = game.Hero().Character;
        return game.Server.Loop.Ask(() => hero.Items.Find(item => item.Serial == serial));
    }

    static ITEM_INFO Weapon => ConstItem.GetItemInfoByEquipmentType(1);

    [Fact]
    public void AWeaponIsRaisedToItsLastLevelAndThenMadeAnew()
    {
        using var game = new Game();
        game.Enter();
        Give(game, (1, 50_000), (13, 60), (30004, 30), (30101, 5));
        var (weapon, damage) = (Weapon, ConstUtil.GetMyCharInfo().GetStatValue(STAT_TYPE.Damage));
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_LevelUp, weapon.serial_number);
        game.Tap("counter/btn_more");
        game.Tap("view/btn_do");
        game.Until(() => Weapon.equipment_level == 2, "two levels");
        Assert.True(ConstUtil.GetMyCharInfo().GetStatValue(STAT_TYPE.Damage) > damage);
        game.Tap("after/btn_retry");
        game.Until(() => Weapon.equipment_level == 3, "its last level");
        Assert.False(BlacksmithUIWnd2.instance.WorkOf(eBlacksmithTabType2.Tab_LevelUp).Most > 0);
        PopupUIMgr.instance.ClosePopup();

        // What the smith has put into it stays in the next one; the window offers it for upgrading.
        var held = Held(game, weapon.serial_number);
        game.Server.Loop.Ask(() =>
        {
            held.Enchant = 4;
            held.Sockets.Add(new(1, GEM_TYPE.GEM_RED, 40801, 2));
            return true;
        });
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_EquipmentUpgrade, weapon.serial_number);
        game.Tap("view/btn_do");
        game.Until(() => Weapon?.item_id == weapon.item_id + 1, "a better weapon in hand");
        Assert.Equal((4, 0, 40801), (Weapon.enchant_level, Weapon.equipment_level, Weapon.socket_info_list[0].item_id));
        Assert.Null(ConstItem.GetItemInfoBySN(weapon.serial_number));
        game.Until(
            () =>
                ConstUtil.GetCurrentPlayer().Owner.GetAllInChildren<VFXCore>().Any(core => core.mVFXObjType == eVFXObjType.VFXObj_Enchant),
            "its glow"
        );
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void WhatFailsTooOftenBreaksUntilItIsMended()
    {
        using var game = new Game();
        game.Enter();
        Give(game, (1, 900_000), (30106, 50), (30101, 900));
        var serial = Weapon.serial_number;
        var held = Held(game, serial);
        for (var tries = 0; held.Durability > 0; tries++)
        {
            Assert.True(tries < 60, "it never breaks");
            game.Server.Loop.Ask(() => held.Enchant = 12);
            var stones = ConstItem.GetItemAmount(30101, true, true, true, 0);
            GamePacket.instance.SendReq_EnchantEquipmentItem(serial, 30101);
            game.Until(() => ConstItem.GetItemAmount(30101, true, true, true, 0) < stones, "a try");
        }
        game.Until(() => Weapon == null, "empty hands");
        GamePacket.instance.SendReq_AttachEquipmentItem(serial);
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_Repair, serial);
        var window = BlacksmithUIWnd2.instance;
        window.SelectScrollItem(ConstUtil.GetMyCharInfo()._itemList.Find(item => item.item_id == 30106));
        Assert.Null(Weapon);
        for (var tries = 0; held.Durability == 0; tries++)
        {
            Assert.True(tries < 30, "no kit holds");
            var kits = ConstItem.GetItemAmount(30106, true, true, true, 0);
            window.view.OnClick_Do();
            game.Until(() => ConstItem.GetItemAmount(30106, true, true, true, 0) < kits, "a try to mend it");
            if (PopupUIMgr.instance.IsOpen("PopupBlacksmithResult"))
                PopupUIMgr.instance.ClosePopup();
        }
        GamePacket.instance.SendReq_AttachEquipmentItem(serial);
        game.Until(() => Weapon?.serial_number == serial, "the weapon in hand again");
    }

    [Fact]
    public void GemsGoInAndOutAndARecipeIsMade()
    {
        using var game = new Game();
        game.Enter();
        Give(game, (1, 50_000), (30103, 10), (40801, 1), (30004, 20));
        var serial = Weapon.serial_number;
        GamePacket.instance.SendReq_AddSocketEquipmentItem(serial);
        game.Until(() => Weapon.socket_info_list.Count == 1, "a socket");
        var gem = ConstUtil.GetMyCharInfo()._itemList.Find(item => item.item_id == 40801).serial_number;
        var socket = Weapon.socket_info_list[0].index;
        GamePacket.instance.SendReq_InsertGemSocketEquipmentItem(serial, gem, socket);
        game.Until(
            () => Weapon.socket_info_list[0].item_id == 40801 && ConstItem.GetItemAmount(40801, true, true, true, 0) == 0,
            "the gem in it"
        );
        GamePacket.instance.SendReq_RemoveGemSocketEquipmentItem(serial, socket);
        game.Until(
            () => Weapon.socket_info_list[0].item_id == 0 && ConstItem.GetItemAmount(40801, true, true, true, 0) == 1,
            "the gem again"
        );

        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Craft, 0);
        ConstCraft.Ask(GExcelTableMgr.CraftRecipeTable.TryGetData(21), 3);
        game.Until(() => ConstItem.GetItemAmount(30101, true, true, true, 0) == 3, "three whetstones");
        Assert.Equal(14, ConstItem.GetItemAmount(30004, true, true, true, 0));
        Assert.Empty(game.Lines.Errors);
    }
}
