/*
 * Runs the game against fake services that write the calls they get into a list, which the tests
 * compare with the exact calls expected. A test starts a Game, assigns a fake to the game's
 * managers, acts through taps, links or server packets, and then reads the list. Order matters:
 * what is done before a fake is assigned, or before its list is cleared, does not show in the
 * comparison.
 */
namespace Vandor.Play.Tests;

/// <summary>Tests of the interfaces for a platform's own services, with a stand-in for the platform.</summary>
public class ServicesTest
{
    /// <summary>
    /// One object plays all four services, so their calls land in one list in the order made.
    /// Methods with empty bodies leave no trace, and the assertions cannot notice them.
    /// </summary>
    sealed class Platform : IAnalyticsService, ITrackingService, ISignInService, IPlayService
    {
        public List<string> Heard { get; } = [];
        /// <summary>
        /// Decides whether a player is signed in: Login and UserId give "me" while it is true and
        /// an empty string otherwise.
        /// </summary>
        public bool Knows { get; set; } = true;

        /// <summary>
        /// Keeps the values but not the parameter names, as in "level_up 5 slayer".
        /// </summary>
        public void LogEvent(string name, params (string Name, object Value)[] parameters) =>
            Heard.Add($"{name} {string.Join(' ', parameters.Select(parameter => parameter.Value))}");

        public void SetUserProperty(string name, string value) { }

        public void FirstTimeExperience(string activityName, string param) => Heard.Add($"first {activityName}");

        public void Purchase(string order, string product, string name, double price, int quantity, string currency, string category) { }

        public void ShowPopup(string popupSpace) => Heard.Add(popupSpace);

        public void StartSession() { }

        public void EndSession() { }

        /// <summary>
        /// Starts as null and is filled in from outside, so a test can call it only after the
        /// platform has been assigned.
        /// </summary>
        public Action<string> DeeplinkReceived { get; set; }

        public void Login(Action<string, string> answer) => answer(Knows ? "me" : "", "token");

        public void Logout() => Heard.Add("out");

        public string UserId => Knows ? "me" : "";

        public void Achievement(string id, double progress) { }

        public void ShowAchievement() => Heard.Add("achievements");

        public void PostingLeaderboard(long score, string board) => Heard.Add(board);

        public void ShowLeaderboard() { }
    }

    [Theory]
    [InlineData("live")]
    [InlineData("qa")]
    public void OnlyTheLiveServiceIsTracked(string service)
    {
        using var game = new Game(options => options.Service = service);
        // The platform is in place before Enter so that the login itself is subject to the rule;
        // the handler counts it. What the login logged is then cleared, leaving only the events of
        // the level change.
        var platform = new Platform();
        (FBAnalytics.Service, TrackingMgr.instance.Service) = (platform, platform);
        var entered = 0;
        AnalysisMgr.instance.OnCharacterLogin += () => entered++;
        game.Enter();
        platform.Heard.Clear();
        var hero = game.Hero();
        game.Server.Loop.Ask(() =>
        {
            hero.Tell(new PACKET_ACK_CHAR_GRADE { grade_info = new() { level = 12 } });
            return 0;
        });
        game.Until(() => GetCurrentLevel() == 12, "the new level");
        // One jump to level 12 passes two marks, 5 and 10, and each is reported by itself, the
        // event before the first-time experience. Level 12 itself is not reported.
        Assert.Equal(
            service == "live" ? ["level_up 5 slayer", "first character_level5", "level_up 10 slayer", "first character_level10"] : [],
            platform.Heard
        );
        Assert.Equal(service == "live" ? 1 : 0, entered);
    }

    [Fact]
    public void ADeepLinkAsksBeforeItBuys()
    {
        using var game = new Game();
        game.Enter();
        var platform = new Platform();
        TrackingMgr.instance.Service = platform;
        static bool Asks() => SceneObject.FindActive("btnYES") != null;
        // Links without effect: two invalid ones, one with unknown goods, and one with goods for the game's own currency.
        foreach (var link in new[] { "GoodsID", "[]", """{"GoodsID":1}""", """{"GoodsID":1001}""" })
            platform.DeeplinkReceived(link);
        // Settling first gives a wrongly accepted link time to open its question; otherwise the
        // check could pass too early.
        game.Settle();
        Assert.False(Asks());
        const string Offer = """{"GoodsID":9901}""";
        // A link that arrives twice causes one question. A player who has declined may follow the link again.
        for (var time = 0; time < 2; time++)
        {
            // Both links arrive before the answer. If the second had queued a question of its own,
            // it would show after the "no" and fail the last check. The second round shows that
            // declining does not block the offer.
            platform.DeeplinkReceived(Offer);
            platform.DeeplinkReceived(Offer);
            game.Until(Asks, "the question");
            game.Tap("btnNO");
            game.Settle();
            Assert.False(Asks());
        }
    }

    [Fact]
    public void AchievementsNeedALoginAtThePlatform()
    {
        using var game = new Game();
        game.Enter();
        void Open() => game.Tap("btn_gpgs");
        game.Tap("btn_menu");
        // There is no platform yet, and the grey button says so.
        var button = SceneObject.FindActive("btn_gpgs").Get<Button>();
        Assert.False(button.Interactable);
        Assert.Equal(GetLanguageText("UI_AccountLink_Fail"), button.Get<WhyNot>().Words);
        var platform = new Platform();
        (GPGSMgr.instance.Service, SocialConnect.instance.Services[SERVICE_PROVIDER.GOOGLE]) = (platform, platform);
        // The menu was opened before the platform existed, so the button has to be brought up to
        // date before it can be tapped.
        MainUIWnd.instance.GPGSMenuCheckActive();
        // The first tap signs in, which sets the link; the second reaches the menu that holds the
        // achievements button.
        Open();
        Assert.True(UserDataMgr.myUserInfo.IsLinkedGooglePlay);
        Open();
        game.Tap("btn_achievements");
        Assert.Equal(["achievements"], platform.Heard);
        // The player signs out on the platform while the game is paused.
        platform.Knows = false;
        // Coming back from a pause makes the game notice that the platform no longer knows the
        // player.
        Runtime.SetPause(true);
        Runtime.SetPause(false);
        game.Until(() => !UserDataMgr.myUserInfo.IsLinkedGooglePlay, "the end of the link");
        Assert.Null(SceneObject.FindActive("btn_achievements"));
    }

    sealed class Push : IPushService
    {
        public List<string> Did { get; } = [];
        public string Token => "token";

        public void Subscribe(string topic) => Did.Add("+" + topic);

        public void Unsubscribe(string topic) => Did.Add("-" + topic);

        public void CancelNotice(int id) => Did.Add($"cancel {id}");

        /// <summary>
        /// Hours are rounded to whole numbers, so a delay a few moments short of 4 h still reads "4
        /// h".
        /// </summary>
        public void Schedule(int id, TimeSpan delay, string title, string message, bool sound) =>
            Did.Add($"{id} in {delay.TotalHours:0} h: {message} {sound}");
    }

    [Fact]
    public void PushTopicsFollowTheRegionAndRemindersAreScheduled()
    {
        var service = new Push();
        using (var game = new Game())
        {
            game.Enter();
            var push = PushMgr.instance;
            push.Service = service;
            push.SetPushState(true);
            ZekoSessionMgr._Nation = GameServiceNation.KR;
            push.SetPushState(true);
            push.SetPushState(false);
            // Turning push on subscribes to the common topic and the region's. After the change of
            // region, the second call drops Global before it adds KR, and turning push off removes
            // both current topics.
            Assert.Equal(["+All", "+Global", "-Global", "+All", "+KR", "-KR", "-All"], service.Did);
            service.Did.Clear();
            void Remind(int item, double hours) =>
                push.AddPushRecord(
                    new()
                    {
                        mCharName = "Ash",
                        mArg1 = item,
                        mPushTime = GTimeMgr.GetNow_Server().AddHours(hours),
                    }
                );
            // The second record for item 20001 replaces the first, and its reminder comes an hour
            // before the end: 5 - 1 = 4 h. For item 30001 only 0.4 h remain, less than that hour,
            // so it gets none.
            Remind(20001, 3);
            Remind(20001, 5);
            Remind(30001, 0.4);
        }
        // Checked after the game is disposed, so that calls made while it closes count too. The
        // sound flag depends on local time, so it is computed here instead of written as a
        // constant.
        Assert.Equal(
            [
                $"0 in 4 h: Ash: Small Health Potion runs out in 1 h. {!PushMgr.IsNight(new DateTime(2026, 12, 23, 7, 0, 0, DateTimeKind.Utc).ToLocalTime())}",
            ],
            service.Did
        );
    }
}
