/*
 * Counts how often an open popup page is redrawn, to check which packets cause a refresh. A nested
 * page raises its counter in PopupRefresh; the test opens it through PopupUIMgr, hands packets
 * straight to GameZoneScene and compares the counter after the next frame step.
 */
namespace Vandor.Play.Tests;

public sealed class NewsTest
{
    sealed class Page : BasePopup
    {
        public int Drawn;

        public override void PopupRefresh() => Drawn++;
    }

    [Fact]
    public void OpenPagesAreRefreshedOnlyByRelevantPackets()
    {
        using var game = new Game(static options => options.People = 40);
        game.SpareLine("The test counts refreshes, and a reconnect causes further ones.");
        game.Enter();
        game.Settle(5);
        var page = new SceneObject("page").Add<Page>();
        PopupUIMgr.instance.OpenPopup(page.Owner);
        game.Settle(0.5);

        // Opening the page may have drawn it, so counting starts only now. Up to three refreshes
        // are allowed while the hero just stands in the world.
        page.Drawn = 0;
        game.Settle(10);
        Assert.InRange(page.Drawn, 0, 3);

        // The content of a packet decides, too: HP with Shield must not redraw the page, but Armor
        // beside the same HP must.
        static STAT_INFO Of(STAT_TYPE stat) => new() { stat_type = stat, value = 7 };
        (Vandor.Protocol.Record Message, bool IsNews)[] cases =
        [
            (new PACKET_ACK_CHAR_STAT { stat_list = { Of(STAT_TYPE.HP), Of(STAT_TYPE.Shield) } }, false),
            (new PACKET_ACK_CHAR_STAT { stat_list = { Of(STAT_TYPE.HP), Of(STAT_TYPE.Armor) } }, true),
            (
                new PACKET_ACK_PARTY_MEMBER_INFO
                {
                    party_member_info = new() { char_id = 7, level = 9 },
                },
                true
            ),
            (
                new PACKET_ACK_PARTY_MEMBER_INFO
                {
                    party_member_info = new() { char_id = 7, stat_list = { Of(STAT_TYPE.MaxHP) } },
                },
                false
            ),
            (new PACKET_ACK_REMOVE_BUFF(), true),
            (new PACKET_ACK_CHAR_REPUTATION(), true),
            (new PACKET_NTF_REMOVE_BUFF(), false),
            (new PACKET_NTF_OBJECT_DEAD(), false),
        ];
        foreach (var (message, isNews) in cases)
        {
            // This step uses up a refresh still due from earlier packets, so that it isn't counted
            // for this case.
            Runtime.Step();
            page.Drawn = 0;
            // Several packets in one frame cause a single refresh.
            for (var i = 0; i < 3; i++)
                GameZoneScene.instance.Handle(MessageTable.TypeOf(message), message);
            Runtime.Step();
            Assert.True(page.Drawn == (isNews ? 1 : 0), $"{message}: drawn {page.Drawn} times");
        }
        Assert.Empty(game.Lines.Errors);
    }
}
