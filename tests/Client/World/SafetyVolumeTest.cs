/*
 * Checks that a volume with a SafetyRadius is tested as a sphere, and one without as a box that
 * follows its rotation.
 */
using System.Numerics;
using Vandor.GameData;

namespace Vandor.Client.Tests;

public class SafetyVolumeTest
{
    [Fact]
    public void SafetyVolumesMayBeTurnedBoxesOrSpheres()
    {
        // The quarter turn lays the 20 wide side along Z, so the box reaches 10 along Z but only 1
        // along X. The point at X 109 is outside although BoundsMin and BoundsMax enclose it.
        var box = new NetObjectMgr.CollisionSafetyVolume(
            new()
            {
                Position = new(100, 0, 100),
                Scale = new(20, 10, 2),
                Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2),
                BoundsMin = new(90, -5, 90),
                BoundsMax = new(110, 5, 110),
            }
        );
        // The second point is 4 away on both axes, about 5.66 in all, and so beyond the radius of
        // 5.
        var ball = new NetObjectMgr.CollisionSafetyVolume(new() { Position = new(100, 0, 100), SafetyRadius = 5 });
        Assert.True(box.IsInVolume(new(100, 0, 109)));
        Assert.False(box.IsInVolume(new(109, 0, 100)));
        Assert.True(ball.IsInVolume(new(104, 0, 100)));
        Assert.False(ball.IsInVolume(new(104, 0, 104)));
    }
}
