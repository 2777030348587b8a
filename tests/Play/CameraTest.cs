/*
 * Plays the client in a running game and checks where the camera stands and looks after input and
 * while the hero runs. The helpers read the camera and the hero as they are at that moment, so a
 * value must be saved before an action to be compared later. Input is set on game.Platform.Next,
 * and frames must then run for it to take effect. In the first test, each step starts from the
 * camera that the step before has left, so their order matters.
 */
using System.Numerics;

namespace Vandor.Play.Tests;

public class CameraTest
{
    static ZoneCameraMgr View => ZoneCameraMgr._mgr;
    static Vector3 Eye => View._currentCameraTransform.Position;
    static float Distance => Vector3.Distance(Eye, GetCurrentPlayer().Pos);

    /// <summary>
    /// Presses at a fixed point, moves in 20 equal steps with a frame after each, and releases:
    /// (200, 0) moves 10 pixels a frame for a third of a second. The run before the press lets the
    /// pointer arrive first, so that its way there isn't part of the drag. With a way of zero this
    /// is a plain click.
    /// </summary>
    static void Drag(Game game, Vector2 way, Key button = Key.Mouse0)
    {
        var hands = game.Platform.Next;
        hands.Mouse = new(640, 430);
        Frames.Run(0.05f);
        hands.Held[(int)button] = true;
        for (var i = 0; i < 20; i++)
        {
            hands.Mouse += way / 20;
            Frames.Run(1 / 60f);
        }
        hands.Held[(int)button] = false;
        Frames.Run(0.1f);
    }

    [Fact]
    public void TheMouseTurnsAndZoomsTheCameraInEveryView()
    {
        using var game = new Game();
        game.Enter();
        Frames.Run(1);
        Assert.True(View.IsCameraMode(eZoneCameraMode.D3Free));
        Assert.InRange(MathF.Abs(Maths.DeltaAngle(GetCurrentPlayer().RotationAngle, View.GetCameraRotationY())), 0, 1);

        // Both mouse buttons turn the camera, and a drag isn't a click on the ground.
        var yaw = View.GetCameraRotationY();
        Drag(game, new(200, 0));
        Assert.InRange(Maths.DeltaAngle(yaw, View.GetCameraRotationY()), 30, 120);
        yaw = View.GetCameraRotationY();
        Drag(game, new(-200, 0), Key.Mouse1);
        Assert.InRange(Maths.DeltaAngle(yaw, View.GetCameraRotationY()), -120, -30);
        Assert.False(AutoPlayMgr.instance.IsAutoMode());

        // In screenshot mode the camera turns as usual, and a click shows or hides the buttons.
        PopupUIWnd.TryGetPopupUI<PopupScreenShot>(nameof(PopupScreenShot)).OpenFromMenu();
        yaw = View.GetCameraRotationY();
        Drag(game, new(200, 0));
        Drag(game, new(100, 0), Key.Mouse1);
        // The bounds for 200 pixels, scaled to the 300 of both drags: 30 * 1.5 = 45, and 120 * 1.5
        // = 180, kept just below the half turn at which a signed angle changes its sign.
        Assert.InRange(Maths.DeltaAngle(yaw, View.GetCameraRotationY()), 45, 178);
        Drag(game, default);
        Assert.Null(SceneObject.FindActive("PopupScreenShot/guide"));
        PopupScreenShot.Close();

        // The camera can be moved neither into the ground nor over the hero's head.
        Drag(game, new(0, 2000));
        Drag(game, new(0, 2000));
        // A ray straight down must meet terrain within 50 units, so finding no ground at all fails
        // as well.
        Assert.True(
            Physics.Raycast(new Ray(Eye, -Vector3.UnitY), out var ground, 50, GLayers.Mask_Terrain) && ground.Distance > 0.3f,
            "above the ground"
        );
        Drag(game, new(0, -4000));
        Drag(game, new(0, -4000));
        Assert.InRange(View._currentCameraTransform.Euler.X, 60, 71);

        // Saved before the wheel turns, because Distance is measured anew at each use.
        var far = Distance;
        (game.Platform.Next.Mouse, game.Platform.Next.Wheel) = (new(640, 430), new(0, 5));
        Frames.Run(1);
        Assert.InRange(Distance, 2, far - 3);

        // Another shape of the window doesn't undo the zoom.
        var near = Distance;
        game.Platform.SetWindowSize(1280, 800);
        Frames.Run(0.1f);
        // R brings the camera behind the hero again, after the drags have turned it away. The
        // distance is checked only afterwards, so neither the new window size nor this key may
        // undo the zoom.
        game.Platform.Next.Held[(int)Key.R] = true;
        Frames.Run(0.1f);
        game.Platform.Next.Held[(int)Key.R] = false;
        Frames.Run(1);
        Assert.InRange(MathF.Abs(Maths.DeltaAngle(GetCurrentPlayer().RotationAngle, View.GetCameraRotationY())), 0, 2);
        Assert.InRange(Distance, 2, near + 1);
        game.Platform.SetWindowSize(1280, 720);

        SceneObject.FindActive("btn_view").Get<Toggle>().Set(true);
        Frames.Run(1);
        Assert.True(View.IsCameraMode(eZoneCameraMode.D2Free));
        game.Tap("btn_front");
        game.Tap("btn_length3");
        Frames.Run(0.5f);
        far = Distance;
        game.Tap("btn_length1");
        Frames.Run(0.5f);
        Assert.InRange(Distance, 3, far / 2);
        SceneObject.FindActive("btn_view").Get<Toggle>().Set(false);
        Frames.Run(1);
        Assert.True(View.IsCameraMode(eZoneCameraMode.D3Free));

        // Throws if the hero has nothing to attack in sight, so the test needs a foe near the
        // place where he enters.
        var foe = NetObjectMgr.instance.objectCaching.First(entity => GameUtilCore.IsMyAttackableEntity(entity, true));
        AutoPlayUtil.instance.SetFocusTargetEntity(foe, eAutoTargetType.TouchFocus);
        Frames.Run(1.5f);
        Assert.InRange(
            MathF.Abs(Maths.DeltaAngle(ConstUtil.GetRotationY(foe.Pos - GetCurrentPlayer().Pos), View.GetCameraRotationY())),
            0,
            3
        );
        // Dragging doesn't take the camera off the target. When the target is gone, the camera returns to the hero.
        Drag(game, new(200, 0));
        Assert.True(View.IsCameraMode(eZoneCameraMode.D3Focus));
        // Only the client's object is switched off; nothing is killed on the server.
        foe.Owner.SetActive(false);
        Frames.Run(0.1f);
        Assert.True(View.IsCameraMode(eZoneCameraMode.D3Free));

        AutoPlayMgr.instance._autoBtnMgr.OnClick_AI_Play(true, false);
        game.Until(() => View.IsCameraMode(eZoneCameraMode.D3Auto), "the view that follows by itself");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void TheCameraDoesNotJumpOrPassWallsInTheVillage()
    {
        using var game = new Game();
        game.Enter();
        Frames.Run(1);
        // The seed makes the run the same each time. The eye is measured relative to the hero, so
        // his own running doesn't count as a movement of the camera.
        var (random, before, fastest) = (new Random(3), Eye - GetCurrentPlayer().Pos, 0f);
        for (var leg = 0; leg < 30; leg++)
        {
            // Each key is down with a chance of one in three, so the hero may also stand still or
            // have opposite keys pressed.
            foreach (var key in (ReadOnlySpan<Key>)[Key.W, Key.A, Key.S, Key.D])
                game.Platform.Next.Held[(int)key] = random.Next(3) == 0;
            for (var frame = 0; frame < 120; frame++)
            {
                // At the end of each run the hero stops, so that the camera comes to rest.
                if (frame == 80)
                    Array.Clear(game.Platform.Next.Held);
                Runtime.Step(1 / 60f);
                fastest = Math.Max(fastest, Vector3.Distance(Eye - GetCurrentPlayer().Pos, before));
                before = Eye - GetCurrentPlayer().Pos;
            }
            var head = GetCurrentPlayer().Pos + View._ownerEntityHeadPos + new Vector3(0, 0.1f, 0);
            // A wall within 2 units of the head is tolerated; one further along the line to the
            // eye would hide the hero.
            Assert.False(
                Physics.Raycast(new Ray(head, Eye - head), out var wall, Vector3.Distance(head, Eye), GLayers.Mask_BlockingVolume)
                    && wall.Distance > 2,
                $"a wall before {GetCurrentPlayer().Pos}"
            );
        }
        Assert.InRange(fastest, 0, 2);
    }

    /// <summary>The story leads the hero past the two stones behind Ishel again and again, on different paths.</summary>
    [Fact]
    public void NothingPullsTheCameraInBehindIshel()
    {
        using var game = DungeonTest.Start(20, 14, static hero => hero.Zone = 20);
        game.Settle();
        // The way from the head to the resting eye, which is turned around each place below
        // instead of moving the real camera there.
        var back = Eye - GetCurrentPlayer().Pos - View._ownerEntityHeadPos;
        // 15 * 13 places with 24 directions each make 4680 lines of sight, so the story's exact
        // path doesn't matter.
        for (var x = 294; x <= 308; x++)
        for (var z = 220; z <= 232; z++)
        for (var yaw = 0; yaw < 360; yaw += 15)
        {
            var head = GetNavPos(new(x, 21, z)) + View._ownerEntityHeadPos;
            var eye = head + Vector3.Transform(back, Maths.Euler(0, yaw, 0));
            // A negative result means that nothing stands between eye and head.
            Assert.True(ZoneCameraUtil.CheckForOccultation(eye, head, Camera.Main) < 0, $"a wall between {head} and {eye}");
        }
    }
}
