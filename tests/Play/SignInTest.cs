/*
 * Takes a client through the title screen, the choice of a hero and the first zone, and checks
 * what the player reads when a step fails. Faults are made on the server's side, by options given
 * to Game, by another gate address, or by replacing the Received handler of a WireServer. They
 * have to be in place before the client takes the step concerned. Reads then looks for the message
 * among the visible labels.
 */
namespace Vandor.Play.Tests;

public class SignInTest
{
    [Fact]
    public void ANewPlayerSignsInAndEntersTheVillage()
    {
        using var game = new Game();
        game.Enter("Ash");
        Assert.Equal("Ash", game.Server.Loop.Ask(() => game.Server.Accounts.Characters.Single().Name));
        Assert.True(GetCurrentPlayer().MyPlayerController.MyNavAgentController._navMeshAgent.OnMesh);
        Assert.Equal("Ash", Game.Text("MainUIWnd/MainUI/TOP_LEFT/Player/txt_name"));
        game.Until(() => QuestMarks.GetQuestMark(2001).Is(out var mark) && mark.IsShown && mark.IsMain, "the mark over the elder");
        // Both conditions are needed: the queue of objects to create is also empty before the
        // first of them has arrived.
        game.Until(
            () => NetObjectMgr.instance.objectCaching.Count > 20 && NetObjectMgr.instance.mSyncObjectGenerageMgr.Count == 0,
            "the zone's creatures"
        );
    }

    /// <summary>
    /// Hidden labels don't count, so a text prepared in a closed popup isn't taken for a message.
    /// The comparison is case-sensitive.
    /// </summary>
    static bool Reads(string text) => SceneObject.FindAll<Label>().Any(label => label.Owner.ActiveInHierarchy && label.Text.Contains(text));

    [Theory]
    [InlineData("down", "can't be reached")]
    [InlineData("maintenance", "under maintenance")]
    [InlineData("garbage", "can't be reached")]
    [InlineData("silent", "can't be reached")]
    [InlineData("silent about heroes", "can't be reached")]
    public void ConnectionErrorsAreShownAtTheTitle(string what, string text)
    {
        // Maintenance is an option of the server, so it is set while Game is created. The other
        // faults are made afterwards, but before the login scene is loaded.
        using var game = new Game(change: options => options.Maintenance = what == "maintenance" ? (0, GameServer.Stamp + 3600) : default);
        if (what == "down")
            Deployment.Set("gate.address", "http://127.0.0.1:9/?data={0}");
        // The web server does answer here, but not with what the client expects from the gate.
        if (what == "garbage")
            Deployment.Set("gate.address", game.Server.Web.Root + "nowhere?data={0}");
        if (what == "silent")
            game.Server.Login.Wire.Received = static (_, _, _) => { };
        // Login itself works in this case, and only the request for the list of heroes stays
        // unanswered.
        if (what == "silent about heroes")
            Ignore(game.Server.Login.Wire, MessageType.packet_req_server_char);
        Preferences.Set("TermsKey", 1);
        Scenes.Load("LoginScene");
        game.Until(() => Reads(text), text);
        Assert.False(LoginUI.instance.mIsLoginAuth);
    }

    /// <summary>
    /// Wraps the current handler and drops one type of request, while the others still reach it. A
    /// caller who wants to undo this must save Received first.
    /// </summary>
    static void Ignore(WireServer server, MessageType request)
    {
        var handle = server.Received;
        server.Received = (session, type, message) =>
        {
            if (type != (int)request)
                handle(session, type, message);
        };
    }

    [Fact]
    public void AGameServerThatDoesNotLetAHeroEnterIsReported()
    {
        using var game = new Game();
        var server = game.Server.Game.Wire;
        var handle = server.Received;
        Ignore(server, MessageType.packet_req_enter_char);
        game.Create("Ash");
        game.Settle(15);
        // After this time the slot must still be waiting, with the button's work neither finished
        // nor given up.
        Assert.True(SceneObject.FindActive("SLOT_CREATE").Get<SlotCreate>().IsBusy);
        // The first time the hero has just been created, the second time he is chosen from the list.
        for (var i = 0; i < 2; i++)
        {
            game.Until(static () => Reads("can't be reached"), "the message", 60);
            // The handler comes back while the second message is open. So the first retry fails
            // again, and the retry after this message gets through to Arrive.
            if (i == 1)
                server.Received = handle;
            game.Tap("btnOK");
            game.Tap("touchScreen");
            game.Tap("btn_world_enter");
        }
        game.Arrive(10);
    }

    [Fact]
    public void AnUnknownGuestIsAskedBeforeANewAccount()
    {
        using var game = new Game();
        (LinkData.Guest, UserDataMgr.myUserInfo.AccountID) = ("nobody", "nobody");
        Scenes.Load("LoginScene");
        game.Tap("btn_left");
        game.Tap("btn_right");
        var question = GetLanguageText("UI_Login_NewGuestAsk");
        // The first answer is no, and touching the screen must ask again. The second answer is
        // yes, which leads to the heroes.
        for (var i = 0; i < 2; i++)
        {
            game.Until(() => Reads(question), "the question");
            game.Tap(i == 0 ? "btnNO" : "btnYES");
            game.Tap("touchScreen");
        }
        game.Until(() => CharSelectWnd.instance != null, "the heroes");
    }

    [Fact]
    public void ATakenNameIsRefusedAndAnotherIsTaken()
    {
        using var game = new Game();
        // The name belongs to a hero of a different account, so names have to be unique across the
        // server.
        game.Server.Loop.Ask(game.Server.Accounts.Create)
            .Characters.Add(
                new Character
                {
                    Id = 1,
                    Name = "Ash",
                    Class = 1,
                }
            );
        game.Create("Ash");
        game.Until(() => Reads(GetLanguageText("SVR_ERROR_CHAR_NAME_TAKEN")), "the refusal");
        PopupUIMgr.instance.ClosePopup();
        SceneObject.FindActive("input_nickname").Get<TextInput>().Text = "Birch";
        game.Tap("btn_create_char");
        // The second name is sent from the same page, so a refusal must leave the page usable.
        game.Until(() => Globals.isEnteredZone, "the first zone");
    }

    [Fact]
    public void AFailedLoginLeavesTheQueue()
    {
        // The stranger has to wait in line and then fails to sign in with an unknown account. If
        // he kept his place, Bryn might not get in.
        using var game = new Game(options => options.WaitingLine = 2);
        using var stranger = new Companion(game);
        stranger.Say(new PACKET_REQ_CONNECT_SERVER { server_id = 1 });
        stranger.Hear<PACKET_ACK_WAIT_CONNECT>();
        stranger.Say(
            new PACKET_REQ_AUTH
            {
                provider = new() { service_provider = SERVICE_PROVIDER.GUEST },
                protocol_version = (int)PROTOCOL_INFO.VERSION,
                client_version = "",
                client_os = "",
                client_locale = "",
                account_id = "nobody",
            }
        );
        // A result of 0 means success, so the unknown guest must get another number.
        Assert.NotEqual(0, stranger.Hear<PACKET_ACK_AUTH>().result);
        using var other = new Companion(game, "Bryn", 1);
        Assert.True(other.IsIn);
    }
}
