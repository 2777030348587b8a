/*
 * Checks that a camera turn ends at its exact target, even with a duration of zero.
 */
namespace Vandor.Client.Tests;

public class CharSelectCameraTests : ClientTest
{
    [Fact]
    public void A_camera_turn_reaches_its_end_however_short_it_is()
    {
        var camera = new SceneObject("rig").Add<CharSelectCamera>();
        camera.SetTarget(new SceneObject("hero"));
        foreach (var seconds in (float[])[0, 0.2f])
        {
            camera.DoLookAtYawRoll(30, 10, seconds);
            Steps(20);
            var turned = camera.Transform.Rotation;
            // A quaternion and its negative are the same rotation, hence the absolute value.
            Assert.Equal(1, MathF.Abs(Quaternion.Dot(turned, Maths.Euler(0, 30, 0) * Maths.Euler(10, 0, 0))), 1e-4f);
            camera.DoLookAtYawRollInOut(-50, 0, seconds, seconds);
            // 40 steps take 0.67 seconds, enough for 0.2 there and 0.2 back.
            Steps(40);
            Assert.Equal(turned, camera.Transform.Rotation);
        }
    }
}
