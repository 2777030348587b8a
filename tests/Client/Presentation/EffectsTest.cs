namespace Vandor.Client.Tests;

public class EffectsTest : ClientTest
{
    [Fact]
    public void WhatFliesInAnArcBeginsAnewWhereItsEffectStands()
    {
        var effect = new SceneObject("effect");
        var core = effect.Add<FXTimeDelete>();
        (core.FXTime, core.checkUpdateTime) = (1, true);
        var ball = new SceneObject("ball", effect.Transform);
        ball.Transform.LocalPosition = new(0, 1, 0);
        (ball.Add<FX_MoveArcBall>().arcHeightMin, ball.Get<FX_MoveArcBall>().arcHeightMax) = (2, 2);
        foreach (var place in (Vector3[])[new(5, 0, 0), new(-20, 0, 8)])
        {
            effect.Transform.Position = place;
            core.ResetAndPlay();
            Assert.Equal(place + new Vector3(0, 1, 0), ball.Transform.Position);
            Steps(29);
            Assert.InRange(ball.Transform.Position.Y, 2.9f, 3.01f);
            Steps(29);
            // Without anybody to aim at it comes down five metres ahead.
            Assert.Equal(0, Vector3.Distance(place + new Vector3(0, 1, 5), ball.Transform.Position), 0.01f);
        }
    }
}
