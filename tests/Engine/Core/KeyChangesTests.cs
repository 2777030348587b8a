/*
 * Feeds key presses and releases to KeyChanges and checks the InputState that its Take fills once
 * per frame. Changes of the same key that arrive within one frame are spread over several frames,
 * so that a press shorter than a frame is still seen. The state is reused from frame to frame, so
 * the order of the calls matters.
 */
using System.Numerics;

namespace Vandor.Engine.Tests;

public class KeyChangesTests
{
    /// <summary>Parameters: the presses (+) and releases (-) before each frame, and whether the button is held (1) in that frame and the
    /// following ones.</summary>
    [Theory]
    [
        InlineData("+", "1 1"),
        InlineData("+-", "1 0"),
        InlineData("+-+", "1 0 1"),
        InlineData("+ -+", "1 0 1"),
        InlineData("+-+-", "1 0 1 0 0")
    ]
    public void A_quick_press_is_seen_and_let_go_again(string happens, string seen)
    {
        var (changes, state, frames) = (new KeyChanges(), new InputState(), happens.Split(' '));
        Assert.All(
            seen.Split(' ').Select((held, frame) => (held, frame)),
            expected =>
            {
                // Later frames bring no new changes and show what was left over: "+-+-" arrives in
                // frame 0 and is still being handed out in frame 3.
                if (expected.frame < frames.Length)
                    foreach (var change in frames[expected.frame])
                        changes.Hear(Key.Mouse0, change == '+', new Vector2(expected.frame, 7));
                state.Mouse = new Vector2(100, 100);
                changes.Take(state);
                Assert.Equal(expected.held == "1", state.Held[(int)Key.Mouse0]);
            }
        );
    }

    [Fact]
    public void A_quick_click_counts_at_its_own_position_and_leaves_nothing_held()
    {
        var (changes, state) = (new KeyChanges(), new InputState());
        changes.Hear(Key.Mouse0, true, new Vector2(3, 4));
        // The pointer has moved on since the click; Take must put the click's own position in its
        // place.
        state.Mouse = new Vector2(100, 100);
        changes.Take(state);
        Assert.Equal(new Vector2(3, 4), state.Mouse);
        // Repeated presses without a release between them, as from a key held down. Replayed one
        // by one they wouldn't fit into the 20 frames below, and Return would come too late.
        for (var i = 0; i < 99; i++)
            changes.HearPress(Key.A, default);
        changes.Hear(Key.A, false, default);
        changes.Hear(Key.Mouse0, false, default);
        changes.HearPress(Key.Return, default);
        changes.Hear(Key.Return, false, default);
        var isSent = false;
        for (var frame = 0; frame < 20; frame++)
        {
            changes.Take(state);
            isSent |= state.Held[(int)Key.Return];
        }
        Assert.True(isSent, "Enter was lost after the letters.");
        Assert.DoesNotContain(true, state.Held);
    }
}
