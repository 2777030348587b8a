/*
 * Checks the heroes' animation clips by calculating where points on the body are in each frame. At
 * follows a point from its bone up to the root, and both tests build on it: one measures how fast
 * the feet move back while they touch the ground, the other how far the blades are from hands and
 * hips.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder.Tests;

public class MovesTests
{
    /// <summary>Position of a point beside a bone in a certain frame.</summary>
    static Vector3 At(AnimationClip clip, int frame, string bone, Vector3 beside)
    {
        var bones = Humans.Bones;
        // Each turn takes the point from the space of bone i to that of its parent: first the
        // rotation, then the bone's position. The bone without a parent is the last.
        for (var i = bones.Number(bone); ; i = bones.Number(bones.Bones[i].Parent))
        {
            // A track may have fewer values than the clip has frames, and then its last value
            // holds. An empty one would give index -1, so positions are checked first and replaced
            // by the bone's own place.
            T Of<T>(T[] values) => values[Math.Min(frame, values.Length - 1)];
            beside =
                Vector3.Transform(beside, Of(clip.Rotations[i])) + (clip.Positions[i].Length > 0 ? Of(clip.Positions[i]) : bones.Local(i));
            if (bones.Bones[i].Parent.Length == 0)
                return beside;
        }
    }

    [Theory]
    [InlineData("Walk", 1.45f)]
    [InlineData("Run", 5)]
    [InlineData("BattleRun", 5)]
    [InlineData("FastRun", 7)]
    [InlineData("NFastRun", 7)]
    public void FeetDoNotSlideWhileWalking(string state, float speed)
    {
        for (var c = 1; c <= 4; c++)
        {
            var clip = Humans.Hero(c).Clip(state);
            // The first and last frames are the ends of the clip, so there is one interval less
            // than there are frames.
            var seconds = clip.Length / (clip.Frames - 1);
            var slides = new List<float>();
            foreach (var side in Humans.Sides)
            {
                // The ball of the foot touches the ground longest.
                var balls = Enumerable
                    .Range(0, clip.Frames)
                    .Select(frame => At(clip, frame, Humans.Foot(side), new(0, -0.1f, 0.1f)))
                    .ToArray();
                Assert.All(balls, ball => Assert.InRange(ball.Y, -0.015f, 1));
                // The clips walk on the spot, so a foot on the ground must move back at walking
                // speed. Only pairs of frames with the ball below 0.012 in both count as contact.
                // What remains after subtracting the speed is the slide.
                slides.AddRange(
                    balls
                        .Zip(balls.Skip(1))
                        .Where(pair => pair.First.Y < 0.012f && pair.Second.Y < 0.012f)
                        .Select(pair => (pair.First.Z - pair.Second.Z) / seconds - speed)
                );
            }
            // Too few contacts would make the next check say little, and with none it would pass
            // at once.
            Assert.InRange(slides.Count, 4, 100);
            // At a speed of 5 a slide of up to 0.4 is allowed.
            Assert.All(slides, slide => Assert.InRange(slide, -speed * 0.08f, speed * 0.08f));
        }
    }

    [Fact]
    public void BladesHangOnTheBeltDuringADialog()
    {
        var moves = Humans.Hero(1);
        foreach (var (held, hand) in (ReadOnlySpan<(string, char)>)[("B_LeftHand", 'L'), ("B_RightHand", 'R')])
        {
            // The greatest distance between the origins of the two bones in any frame of the clip.
            float Far(string state, string bone) =>
                Enumerable
                    .Range(0, moves.Clip(state).Frames)
                    .Max(frame =>
                        Vector3.Distance(At(moves.Clip(state), frame, held, default), At(moves.Clip(state), frame, bone, default))
                    );
            Assert.InRange(Far("Talk", Humans.Hips), 0.1f, 0.3f);
            Assert.All(
                moves.Names.Where(name => !name.StartsWith("Talk", StringComparison.Ordinal)),
                name => Assert.InRange(Far(name, Humans.Hand(hand)), 0.06f, 0.08f)
            );
            // A clip without positions for the blades would leave them on the belt after a dialogue.
            Assert.All(moves.Names, name => Assert.NotEmpty(moves.Clip(name).Positions[Humans.Bones.Number(held)]));
        }
    }
}
