#nullable disable
using System.Globalization;
using System.Numerics;
using Vandor.GameData;

namespace Vandor.Play.Tests;

/// <summary>The real client with the real local server. Tests use its widgets as a player would.</summary>
public sealed class Game : IDisposable
{
    readonly DirectoryInfo _data;
    readonly bool _isStay;
    readonly BadLine _line;

    public LogCapture Lines { get; } = Log.Capture();
    public LocalGame Server { get; }
    public SilentPlatform Platform { get; } = new();

    /// <summary>Decides the server's random numbers, such as where monsters stand. A test must pass with any seed: the order in which the
    /// numbers are used can change with the timing.</summary>
    static readonly int Seed = int.Parse(Environment.GetEnvironmentVariable("VANDOR_TEST_SEED") ?? "5", CultureInfo.InvariantCulture);

    /// <summary>A <paramref name="home"/> folder is kept, so that the next game can continue with its data.</summary>
    public Game(Action<LocalGameOptions> change = null, IPlatform platform = null, string content = null, string home = null)
    {
        _isStay = home != null;
        _data = _isStay ? Directory.CreateDirectory(home) : Directory.CreateTempSubdirectory("vandor-play");
        content ??= Sources.FindUp("out/content");
        var options = new LocalGameOptions
        {
            DataFolder = Path.Combine(_data.FullName, "server"),
            ContentFolder = content,
            Seed = Seed,
            People = 0,
            IsLasting = false,
        };
        change?.Invoke(options);
        Runtime.Start(platform ?? Platform, stepped: true);
        // Every test begins at the same time on an ordinary day.
        Clock.SetUtcNow(new DateTime(2026, 12, 23, 3, 0, 0, DateTimeKind.Utc));
        options.UtcNow = static () => Clock.UtcNow;
        Server = new LocalGame(options);
        // The gate's answer contains this version, which takes long to compute the first time. The client waits only ten real seconds for
        // the answer.
        _ = Server.Patches.Version;
        _line = new(this);
        _line.Worsen();
        Runtime.Stepped = CatchUp;
        Dice.Seed(options.Seed);
        Frames.Reset();
        Device.DataFolder = _data.FullName;
        Resources.ContentFolder = content;
        ComponentTypes.Add(typeof(LoginUI).Assembly);
        Fonts.Regular = new Font(Resources.Load<byte[]>("Fonts/Regular"));
        Fonts.Bold = new Font(Resources.Load<byte[]>("Fonts/Bold"));
        Deployment.PlayAtHome(Server.GateAddress, Server.PublicKey, Server.Web.Root);
        // A <see cref="Companion"/> connects without asking the gate for the key.
        QuorinEncryptor.public_key = Server.PublicKey;
        GLog.UseLog = true;
        Startup.Prepare();
    }

    /// <summary>Whether new heroes see the film at the beginning of the story. Otherwise it is skipped.</summary>
    public bool SeesPrologue { get; set; }

    /// <summary>Whether tutorials and the daily gifts open by themselves. Otherwise they are skipped.</summary>
    public bool SeesLessons { get; set; }

    void PassLessons()
    {
        if (SeesLessons || GameUIWndMgr.instance == null)
            return;
        GameUIWndMgr.instance.StopRoutine("OpenEventWnd_atFirst");
        PopupTutorial2.End();
    }

    void PassPrologue()
    {
        if (CharSelectWnd.sPlayPrologue && !SeesPrologue && Find("PrologueMovie").Is(out var film))
            film.Get<PrologueMovie>().OnSkip();
    }

    /// <summary>Runs the servers for the time of the last frame, and waits until both sides have finished all their work.</summary>
    void CatchUp()
    {
        PassLessons();
        Quiet();
        Server.Loop.Advance(Clock.UnscaledDelta);
        Quiet();
        _line.Pass();
        Quiet();
    }

    /// <summary>Keeps the connection good from now on, for tests that a bad one (<see cref="BadLine"/>) would only disturb.</summary>
    public void SpareLine(string why)
    {
        Log.Info("The line stays good: " + why);
        _line.Spare();
    }

    /// <summary>Waits for everything that is on its way between client and server. A disconnect also reaches the client before its next
    /// frame, not whenever the socket reports it.</summary>
    void Quiet()
    {
        if (!Background.Finish(LastResort))
            Assert.Fail($"Something never ends.\n{string.Join('\n', Lines.All.TakeLast(25))}");
    }

    static readonly TimeSpan LastResort = TimeSpan.FromMinutes(2);

    /// <summary>Whether the bad connection (<see cref="BadLine"/>) is broken, or the client is still recovering from that.</summary>
    public bool IsLineDown => _line.IsDown;

    /// <summary>Seconds of this frame that count as waiting time: none while the connection is down.</summary>
    double Heard => IsLineDown ? 0 : Clock.UnscaledDelta;

    /// <summary>Runs the game until the condition is met. Fails after this many seconds of game time.</summary>
    public void Until(Func<bool> met, string what, double seconds = 300)
    {
        Quiet();
        for (var passed = 0.0; !met(); passed += Heard)
        {
            Assert.True(passed < seconds, $"Too late: {what}\n{string.Join('\n', Lines.All.TakeLast(25))}");
            Frames.Step();
            PassPrologue();
        }
    }

    public void Arrive(int zone, string what = null, double seconds = 300) =>
        Until(() => GetCurrentZoneID() == zone && Globals.isEnteredZone, what ?? $"zone {zone}", seconds);

    /// <summary>Goes from the title into the first zone with a new hero, and waits until its entities are there.</summary>
    public void Enter(string name = "Ash", int hero = 1)
    {
        Create(name, hero);
        Until(() => Globals.isEnteredZone, "the first zone");
        Until(
            () => NetObjectMgr.instance.objectCaching.Count > 5 && NetObjectMgr.instance.mSyncObjectGenerageMgr.Count == 0,
            "the zone's creatures"
        );
    }

    /// <summary>Goes from the title back into the zone with an existing hero, by clicking whatever button appears.</summary>
    public void Return(string what = "his zone again", Func<bool> also = null)
    {
        Until(
            () =>
            {
                if (Frames.Every(1 / 3.0))
                    foreach (var path in (string[])["btnOK", "btnYES", "touchScreen", "btn_world_enter"])
                        Press(path);
                return also?.Invoke() != false
                    && Globals._eSceneType == Globals.eSCENE_TYPE.GAMEZONE_SCENE
                    && Globals.isEnteredZone
                    && GetCurrentPlayer() != null;
            },
            what
        );
    }

    public void Create(string name, int hero = 1)
    {
        Scenes.Load("LoginScene");
        Tap("btn_left");
        Tap("btn_right");
        Tap("touchScreen");
        Make(name, hero);
    }

    /// <summary>Creates a hero as soon as the client offers that.</summary>
    public void Make(string name, int hero = 1)
    {
        Until(() => CharSelectWnd.instance != null && SceneObject.FindActive("SLOT_CREATE") != null, "the making of a hero");
        Tap("BackCollider");
        Tap($"btn_class_{hero}");
        if (SceneObject.FindActive("BackCollider") != null)
            Tap("BackCollider");
        Until(() => SceneObject.FindActive("input_nickname") != null, "a place for the name");
        SceneObject.FindActive("input_nickname").Get<TextInput>().Text = name;
        Tap("btn_create_char");
    }

    /// <summary>The server's player with this hero. Without a name, there must be only one.</summary>
    public Player Hero(string name = null) =>
        Server.Loop.Ask(() =>
            Server
                .Game.Wire.Sessions.Select(session => session.Owner)
                .OfType<Player>()
                .Single(player => player.Character != null && (name == null || player.Character.Name == name))
        );

    /// <summary>Opens the accounts as a server would find them if it crashed now and started again.</summary>
    public AccountStore AfterRestart()
    {
        var copy = Directory.CreateDirectory(Path.Combine(_data.FullName, Path.GetRandomFileName())).FullName;
        Server.Loop.Ask(() =>
        {
            foreach (var file in Directory.GetFiles(Server.Options.DataFolder, "accounts.db*"))
                File.Copy(file, Path.Combine(copy, Path.GetFileName(file)), overwrite: true);
            return 0;
        });
        return new AccountStore(copy, isLasting: false);
    }

    static double _busyAt;

    /// <summary>Does the clicks of a player who leaves everything else to auto play: continues dialogues, takes rewards, equips offered
    /// items, revives the hero and sends him on.</summary>
    public static void PlayOn()
    {
        if (!Frames.Every(1 / 3.0))
            return;
        var auto = AutoPlayMgr.instance._autoBtnMgr;
        if (AutoPlayMgr.instance.IsAutoMode() || Clock.Time < _busyAt)
            _busyAt = Clock.Time;
        if (PopupRevival.IsOpen)
            Press(Find("btn_camp") != null ? "btn_camp" : "btn_exit");
        else if (PopupDialog.IsOpen)
            PopupDialog.instance.OnClick_Next();
        else if (PopupQuestComplete.IsOpen)
            Press("PopupQuestComplete/btn_complete");
        else if (PopupQuestLevelShortage.IsOpen)
            Press("PopupQuestLevelShortage/btn_close");
        else if (PopupQuestDiverge.IsOpen)
            Press($"PopupQuestDiverge/{(Frames.Every(2 / 3.0) ? "LEFT" : "RIGHT")}/btn_accept");
        else if (!Globals.isEnteredZone || GetCurrentPlayer() == null || GetCurrentPlayer().IsDead())
            return;
        else if (Find("PopupQuickEquip") != null)
            Press("PopupQuickEquip/offer/btn_quick_equip");
        else if (ConstQuest.GetMainQuestProgressInfo() is { } main && ConstQuest.IsQuestLevel(main.quest_id))
        {
            if (!auto.IsAutoPlay() || Clock.Time > _busyAt + 5)
                auto.OnClick_AI_Play(true, false);
        }
        else if (!auto.IsAutoBattle())
            auto.OnClick_AutoBattle(true);
        else if (AutoPlayMgr.instance.IsAutoMode(eAutoMode.War) && AutoPlayUtil.instance.GetFocusEntity() == null)
            GoHunting();
    }

    /// <summary>Auto battle only finds monsters near the hero, and there are none where he revives. So this sends him to the strongest ones
    /// that he can defeat.</summary>
    static void GoHunting()
    {
        var me = GetCurrentPlayer();
        static int LevelOf(TData_DisposeMob row) =>
            GExcelTableMgr.EntityMonsterTable.TryGetData(row.EntityID) is { MonsterGradeType: 1 } monster ? monster.Level : int.MaxValue;
        var ground = ZoneDisposeDataMgr.instance.MOBs.Where(row => row.AutoRespwan && LevelOf(row) <= GetCurrentLevel()).MaxBy(LevelOf);
        if (ground != null && GetDistanceNoY(ground.Position, me.Pos) > 5)
            AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, GetCurrentZoneID(), 0, ground.Position);
    }

    public static void Press(string path)
    {
        if (Find(path).Is(out var found) && found.Get<Button>() is { Interactable: true } button)
            button.Tap();
    }

    static SceneObject Find(string path) => SceneObject.FindActive(path);

    /// <summary>Waits until the button can be pressed, and presses it.</summary>
    public void Tap(string path)
    {
        Until(() => Find(path).Is(out var found) && found.Get<Button>() is { Interactable: true }, "a button at " + path);
        Find(path).Get<Button>().Tap();
    }

    /// <summary>Clicks with the pointer, as fast as a hand can. So the protection against accidental clicks applies.</summary>
    public void Click(string path, int times = 1)
    {
        var found = Find(path);
        var place = Camera.ForLayer(found.Layer).WorldToScreen(found.Transform.Position);
        Platform.Next.Mouse = new(place.X, place.Y);
        Settle(0.1);
        for (var i = 0; i < times * 2; i++)
        {
            Platform.Next.Held[(int)Key.Mouse0] = i % 2 == 0;
            Settle(0.06);
        }
    }

    /// <summary>Runs the game for a while, so that all requests are answered and windows have finished opening.</summary>
    public void Settle(double seconds = 1.5)
    {
        Quiet();
        for (var passed = 0.0; passed < seconds; passed += Heard)
            Frames.Step();
    }

    public static string Text(string path) => Find(path).Is(out var found) ? found.Get<Label>().Text : "";

    public void Dispose()
    {
        Runtime.End();
        Server.Dispose();
        Lines.Dispose();
        if (!_isStay)
            _data.Delete(recursive: true);
    }
}
