/*
 * Checks that a popup which throws from its callbacks doesn't keep the manager from serving the
 * next one, both on a refresh and on closing.
 */
namespace Vandor.Client.Tests;

public sealed class PopupsTests : ClientTest
{
    sealed class Counting : BasePopup
    {
        public int Drawn,
            Closed;
        public bool Fails;

        public override void PopupRefresh() => Count(ref Drawn);

        public override void ClosedFromOutside() => Count(ref Closed);

        void Count(ref int calls)
        {
            // Counted before the throw, so a failing call still shows in the totals.
            calls++;
            if (Fails)
                throw new InvalidOperationException("It fails.");
        }
    }

    [Fact]
    public void AFaultyPopupDoesNotAffectTheOthers()
    {
        Counting[] popups = [new SceneObject("first").Add<Counting>(), new SceneObject("second").Add<Counting>()];
        popups[0].Fails = true;
        foreach (var popup in popups)
            PopupUIMgr.instance.OpenPopup(popup.Owner);
        PopupUIMgr.instance.PopupRefresh();
        Steps(3);
        Assert.All(popups, static popup => Assert.Equal(1, popup.Drawn));

        PopupUIMgr.instance.CloseAllPopup();
        Assert.All(popups, static popup => Assert.Equal((1, false), (popup.Closed, popup.Owner.Active)));
        // One error comes from the refresh and one from the closing, both raised by the first
        // popup.
        Assert.Equal(2, Lines.Errors.Count());
    }
}
