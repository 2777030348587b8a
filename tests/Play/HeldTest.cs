/*
 * Checks that a hero who is held or stunned by the server can't move on the client, and that he
 * can walk again afterwards. The test first measures the effect on a mounted hero who is on a
 * journey. Then Check repeats it while something else happens to him, from a change of shape to a
 * lost connection, which must not leave him stuck.
 */
using System.Numerics;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>Tests of crowd control on heroes: bosses hold or stun them for some seconds.</summary>
public class HeldTest
{
    const int Web = 50015,
        Daze = 50013,
        Mount = 50001,
        Oak = 54001;

    /// <summary>
    /// Looked up at each use, because the player's object may be another one after a change of
    /// zone.
    /// </summary>
    static BasePlayer Me => GetCurrentPlayer();

    static void Hold(Game game, int effect)
    {
        game.Server.Loop.Do(() => game.Server.Game.Of<Buffs>().AddBuff(game.Hero(), effect, effect, 1));
        // Waits for the client, because the effect starts on the server. No earlier effect may
        // still be active, or this would pass at once.
        game.Until(static () => Me.GetCurrentCCType() != eCCType.None, "the effect", 1);
    }

    /// <summary>Metres that the hero walks in this time while the player holds the key.</summary>
    static float Walk(Game game, double seconds)
    {
        var from = Me.Pos;
        game.Platform.Next.Held[(int)Key.W] = true;
        game.Settle(seconds);
        // The key must be released, or the hero would walk on into the next measurement.
        game.Platform.Next.Held[(int)Key.W] = false;
        return GetDistanceNoY(from, Me.Pos);
    }

    [Theory, InlineData(Web, 3), InlineData(Daze, 2)]
    public void AHeldHeroWalksOnInTime(int effect, float seconds)
    {
        using var game = new Game();
        game.SpareLine("The test measures how long the effect lasts.");
        game.Enter();
        game.Server.Loop.Do(() => game.Server.Game.Of<Belongings>().Give(game.Hero(), (Mount, 1), (Oak, 1), (30003, 5)));
        game.Until(static () => ConstItem.GetItemInfoByItemId(Oak) != null, "the companions");
        GamePacket.instance.SendReq_AttachCollectionItem(ConstItem.GetItemInfoByItemId(Mount).serial_number, 0);
        game.Until(static () => ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) != null, "the mount");
        BattleUIWnd.instance.OnClick_Mount();
        game.Until(static () => Me._isModelVehicle, "the saddle");
        // The hero falls from his mount, and his journey goes on afterwards.
        AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, GetCurrentZoneID(), 0, Me.Pos + new Vector3(0, 0, 40));
        game.Settle(1);
        Hold(game, effect);
        var (from, start) = (Me.Pos, Clock.Time);
        game.Until(static () => Me.GetCurrentCCType() == eCCType.None, "the end", 5);
        Assert.InRange(Clock.Time - start, seconds - 0.2, seconds + 0.2);
        // The cast drops the fraction, so less than one metre of movement is accepted.
        Assert.Equal((false, 0), (Me._isModelVehicle, (int)GetDistanceNoY(from, Me.Pos)));
        game.Until(() => GetDistanceNoY(from, Me.Pos) > 3, "his journey", 3);
        // Ends the journey, so that only the key moves him in the checks below.
        AutoPlayMgr.instance.CancelAutoMode();

        void Check(string what, Action happens, Func<bool> isDone)
        {
            Hold(game, effect);
            Assert.InRange(Walk(game, 0.3), 0, 0.1);
            happens();
            game.Until(isDone, what);
            // Waits for the full length of the effect once more, so that it must be over whatever
            // the event did to it.
            game.Settle(seconds);
            Assert.True(Me.IsState_Idle() && Walk(game, 1) > 3, $"{what}: {Me.GetFSMState()}");
        }
        Check(
            "another shape",
            static () => Me.TrySend_CallChangeform(ConstItem.GetItemInfoByItemId(Oak), true),
            static () => Me._isModelChangeform
        );
        // Depends on the check before it, which left him in the other shape.
        Check(
            "his own shape",
            static () => Me.TrySend_CallChangeform(ConstItem.GetItemInfoByItemId(Oak), false),
            static () => !Me._isModelChangeform
        );
        Check(
            "his revival",
            () =>
            {
                game.Server.Loop.Do(() => game.Server.Game.Of<Zones>().Die(game.Hero(), game.Hero().Zone!.Monsters[0]));
                game.Tap("btn_camp");
            },
            static () => !Me.IsDead()
        );
        Check(
            "another zone",
            () => game.Server.Loop.Do(() => game.Server.Game.Of<Zones>().MoveTo(game.Hero(), 20, 0)),
            static () => GetCurrentZoneID() == 20 && Globals.isEnteredZone
        );
        Check("the connection", game.Server.Game.Wire.CutAll, () => !game.IsLineDown && !Globals.isReconnect);
        Assert.Empty(game.Lines.Errors);
    }
}
