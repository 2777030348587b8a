using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class ZoneTest
{
    static BasePlayer Me => NetObjectMgr.MyPlayer;

    [Fact]
    public void AHeroFollowsTheStoryFallsRisesTravelsAndComesBackAfterACut()
    {
        using var game = new Game();
        game.Enter();

        // Talking, hunting, gathering and reporting, with what that earns.
        AutoPlayMgr.Begin();
        game.UntilFast(() => ConstQuest.GetProgressMainQuestId() >= 4, "three quests done", 900);
        AutoPlayMgr.Stop();
        Assert.True(ConstUtil.GetCurrentLevel() >= 3, $"level {ConstUtil.GetCurrentLevel()}");
        Assert.True(ConstItem.GetCurrentEquipItemList().Count >= 2);
        Assert.Contains(ConstSkill.GetAllSkillInfoList().Keys, skill => skill % 100 == 2 && ConstSkill.GetSkillSlot(skill, 0) > 0);

        var player = game.Server.Loop.Ask(() => game.Server.Game.Wire.Sessions.Select(session => session.Owner).OfType<Player>().Single(player => player.Character != null));
        game.Server.Loop.Ask(() =>
        {
            player.Health = 0;
            player.Session.Send(MessageType.packet_ack_char_dead, new PACKET_ACK_CHAR_DEAD());
            return true;
        });
        game.Tap("btn_camp");
        game.Until(() => !Me.IsDead && Me.Health > 0, "the way back to life");

        var gate = NetObjectMgr.instance.Placed.OfType<BasePortal>().First();
        Me.Get<BasePlayerController>().MoveTo(gate.Pos);
        game.UntilFast(() => Globals.isEnteredZone && ConstUtil.GetCurrentZoneID() == 20, "the second zone", 300);
        game.Until(() => NetObjectMgr.instance.All.Count > 10, "its creatures");

        // What was forgotten is known again once the cut has mended itself.
        Me.Get<BasePlayerController>().CancelOrders();
        var (place, forgotten) = (Me.Pos, NetObjectMgr.instance.All.First(entity => entity != Me)._objectId);
        NetObjectMgr.instance.Remove(forgotten);
        game.Server.Game.Wire.CutAll();
        game.Until(() => NetObjectMgr.instance.Find(forgotten) != null, "the connection again", 20);
        Assert.InRange(ConstUtil.GetDistanceNoY(place, Me.Pos), 0, 3);
        Assert.Empty(game.Lines.Errors);
    }
}
