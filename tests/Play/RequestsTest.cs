namespace Vandor.Play.Tests;

/// <summary>What is asked for again while the line is down.</summary>
public class RequestsTest
{
    const int Gold = 1,
        Potion = 20001;

    /// <summary>What is held back until its answer has come would be lost without one. The server's part is tried by those who ask for anything.</summary>
    [Fact]
    public void EachRequestSaysWhatAnswersIt()
    {
        var all = Enum.GetValues<MessageType>().Where(type => ZekoSessionMgr.ServerOf(type) == CONNECT_SERVER.GAME_SERVER).ToList();
        var answers = all.FindAll(type => $"{type}".StartsWith("packet_ack_"));
        var open = all.FindAll(type =>
            $"{type}".StartsWith("packet_req_")
            && !Requests.Free.Contains(type)
            && !answers.Exists(answer => Requests.IsAnsweredBy(type, answer))
        );
        Assert.True(open.Count == 0, $"Name in Requests what answers these, or that nothing does: {string.Join(", ", open)}");
        Assert.Empty(Requests.Free.Intersect(Requests.States));
    }

    static void WhileCut(Game game, params Action[] taps)
    {
        game.Server.Game.Wire.CutAll();
        foreach (var tap in taps)
        {
            tap();
            game.Settle(0.1);
        }
        game.Settle(4);
    }

    [Fact]
    public void WhatIsAskedForTwiceIsDoneOnceAndTheLastWordOfAStateCounts()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.SpareLine("It cuts the line itself.");
        game.Enter();
        BagTest.Get(game, (Potion, 20), (Gold, 5000));
        PopupUIMgr.instance.CloseAllPopup();
        var potions = ConstItem.GetItemInfoByItemId(Potion);
        var held = BagTest.Held(Potion);
        void Throw() =>
            GamePacket.instance.SendReq_RemoveItem([
                new()
                {
                    serial_number = potions.serial_number,
                    item_id = Potion,
                    amount = 5,
                },
            ]);
        WhileCut(game, Throw, Throw);
        Assert.Equal(held - 5, BagTest.Held(Potion));
        // Once it is answered, the same again is another deed.
        Throw();
        game.Until(() => BagTest.Held(Potion) == held - 10, "five more gone");

        void Lock(bool isLocked) => GamePacket.instance.SendReq_LockItem(potions.serial_number, isLocked, potions.item_container_category);
        WhileCut(game, () => Lock(true), () => Lock(false), () => Lock(true));
        Assert.True(ConstItem.GetItemInfoByItemId(Potion).locked);

        var worn = ConstItem.GetCurrentEquipItemList()[0].serial_number;
        void PutOn(bool isOn)
        {
            if (isOn)
                GamePacket.instance.SendReq_AttachEquipmentItem(worn);
            else
                GamePacket.instance.SendReq_DetachEquipmentItem(worn);
        }
        WhileCut(game, () => PutOn(false), () => PutOn(false), () => PutOn(true), () => PutOn(false));
        Assert.DoesNotContain(ConstItem.GetCurrentEquipItemList(), item => item.serial_number == worn);
        Assert.NotEqual("You don't have this item.", Game.Text("PopupMessage/system_msg/txt_msg"));
        Assert.Null(SceneObject.FindActive("btnOK"));
        Assert.Empty(game.Lines.Errors);
    }
}
