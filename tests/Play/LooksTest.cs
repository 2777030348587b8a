/*
 * Starts scenes, power saving, films and graphics changes directly, and checks what the player
 * sees before, during and after them. Most scene tests follow one path: Play starts the scene, the
 * first subtitle shows that it is running, and HasInterface shows that the player has control
 * again. Visibility is judged by enabled renderers, not by whether an object exists, because
 * hidden actors remain in the world. Some tests change static settings or devices, so the order of
 * setting, loading and stepping the game matters.
 */
using System.Numerics;

namespace Vandor.Play.Tests;

/// <summary>Tests of pictures and sound: cutscenes, results, power saving, and the graphics settings.</summary>
public class LooksTest
{
    /// <summary>
    /// The number serves twice, as the key of the entity row and as the scene to start.
    /// </summary>
    static void Play(int movie) => CutSceneUIMgr.instance.Entity_CutSceneStart(GExcelTableMgr.EntityTable.TryGetData(movie), movie);

    /// <summary>
    /// All three must hold: the main window is active, the zone's camera is in control and the
    /// scene's popup is closed. It is computed anew at each reading, so it can be polled.
    /// </summary>
    static bool HasInterface => MainUIWnd.instance.Owner.ActiveInHierarchy && ZoneCameraMgr._mgr.IsHandlingCam && !PopupCutScene.IsOpen;

    [Fact]
    public void CutScenesAndDeathsGiveTheInterfaceBack()
    {
        using var game = new Game();
        game.SpareLine("A disconnect would end the cutscenes that this test starts.");
        game.Enter();
        // The player is writing in the chat when the scene begins, and presses Enter to send his text.
        SceneObject.FindAll<HideChatController>().Single().Open();
        Play(4001);
        game.Until(() => Game.Text("PopupCutScene/txt_subtitle").Length > 0, "a subtitle");
        game.Settle(0.6);
        // The key belongs to the chat here. If it reached the scene as well, the scene would be
        // skipped and the next check would fail.
        ShellTest.Press(game, Key.Return);
        Assert.True(PopupCutScene.IsOpen);
        // The first subtitle is kept so that the wait below can tell the second scene from the
        // first.
        var first = Game.Text("PopupCutScene/txt_subtitle");
        Play(4002);
        // The player presses Enter to write just as the next scene begins.
        ShellTest.Press(game, Key.Return);
        Assert.True(PopupCutScene.IsOpen);
        game.Until(() => Game.Text("PopupCutScene/txt_subtitle") is { Length: > 0 } text && text != first, "the next scene's subtitle");
        // The second scene must replace the first; two at once would both hold the camera and the
        // interface.
        Assert.Single(SceneObject.FindAll<CutScene>());
        Assert.True(CutSceneUIMgr.mIsCutScene && !HasInterface);
        var hero = game.Hero();
        game.Server.Loop.Ask(() =>
        {
            // The death comes from the server in the middle of the scene, which must then end and
            // leave no scene object behind.
            game.Server.Game.Of<Zones>().Die(hero, hero.Zone!.Monsters.First());
            return 0;
        });
        game.Until(() => HasInterface && !CutSceneUIMgr.mIsCutScene, "the interface");
        Assert.Empty(SceneObject.FindAll<CutScene>());

        Play(4003);
        game.Until(() => Game.Text("PopupCutScene/txt_subtitle").Length > 0, "the last scene");
        game.Server.Game.Wire.CutAll();
        // The limit of 4 is short on purpose: the cut must end the scene, rather than the scene
        // running to its own end.
        game.Until(() => HasInterface && !CutSceneUIMgr.mIsCutScene, "the interface after a cut", 4);

        // The callback at the end of a result is called once, even if the animation is skipped.
        var told = 0;
        PopupDispatchResult.ShowResult(true, () => told++);
        // Nothing is told at the start. The first stop calls the callback and the second must not,
        // so the count goes from 0 to 1 and stays there.
        Assert.Equal(0, told);
        CutSceneUIMgr.instance.DispatchResultEffect_FastStop();
        CutSceneUIMgr.instance.DispatchResultEffect_FastStop();
        Assert.Equal(1, told);

        // A cutscene interrupted by going back to the title must not go on blocking the keys.
        Play(4001);
        game.Until(() => Game.Text("PopupCutScene/txt_subtitle").Length > 0, "a scene to leave from");
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Until(() => MainUIWnd.instance == null, "the title");
        Assert.False(CutSceneUIMgr.mIsCutScene);
        // Entering the world again must bring the interface back too, which a flag left over from
        // the scene would prevent.
        game.Return();
        Assert.True(HasInterface);
    }

    [Fact]
    public void ActorsOfACutSceneAreHiddenAtTheirUsualPlace()
    {
        const int evening = 4005,
            smith = 2002;
        using var game = new Game();
        game.Enter();
        BaseEntity doran = null;
        // The condition both searches and stores, so doran is set as soon as the wait ends.
        game.Until(() => (doran = SceneObject.FindAll<BaseEntity>().FirstOrDefault(static who => who._entityId == smith)) != null, "Doran");
        // Inactive children are included, so a body counts as seen if its renderer is enabled,
        // even on an inactive object.
        bool IsSeen() => doran.Owner.GetAllInChildren<MeshRenderer>(inactive: true).Any(static body => body.Enabled);
        // Without this check the next one could pass for a smith who was never visible.
        Assert.True(IsSeen());
        Play(evening);
        game.Until(() => Game.Text("PopupCutScene/txt_subtitle").Length > 0, "the scene");
        Assert.False(IsSeen());
        game.Until(() => HasInterface, "its end");
        Assert.True(IsSeen());
    }

    /// <summary>In a dialogue his figure stands for him, in a cutscene an actor.</summary>
    [Fact]
    public void MyHeroIsNeverInThePictureTwice()
    {
        const int elder = 2001,
            evening = 4005,
            oak = 54001;
        using var game = new Game();
        game.SpareLine("A disconnect would end the cutscene.");
        game.Enter();
        BagTest.Get(game, (oak, 1), (30003, 5));
        var me = GetCurrentPlayer();
        // The shadow counts as well, since a shadow without a body would give the hidden hero
        // away.
        bool IsSeen() => me.Get<GroundShadow>().Enabled || me.Owner.GetAllInChildren<MeshRenderer>().Any(static body => body.Enabled);

        // While the player types, the hero doesn't walk on, past what the dialogue is about.
        AutoPlayMgr.instance._autoBtnMgr.OnClick_AI_Play(true, false);
        // He must be walking before the chat opens, or standing still below would prove nothing.
        game.Until(() => me.IsState_Move(), "his way");
        var chat = SceneObject.FindAll<HideChatController>().Single();
        chat.Open();
        // The dialogue is requested while the player types, so it waits; it opens only after the
        // text is submitted.
        PopupDialog.instance.CallDialog(elder, GExcelTableMgr.EntityNpcTable.TryGetData(elder).DefaultDialogID);
        game.Settle(0.5);
        // The half second before lets him come to a stop. After that the positions must be exactly
        // equal.
        var here = me.Pos;
        game.Settle(1);
        Assert.Equal(here, me.Pos);
        chat.OnClick_SubmitChat();
        game.Until(() => PopupDialog.IsOpen, "the elder");
        Assert.False(IsSeen());
        PopupDialog.instance.DialogClose();
        Assert.True(IsSeen());

        Play(evening);
        game.Until(() => Game.Text("PopupCutScene/txt_subtitle").Length > 0, "the scene");
        me.TrySend_CallChangeform(ConstItem.GetItemInfoByItemId(oak), true);
        // The new shape brings a new body in the middle of the scene, and this body must be hidden
        // like the old one and shown at the end.
        game.Until(() => me._isChangeformMonsterOrNPC, "another shape");
        Assert.False(IsSeen());
        game.Until(() => HasInterface, "its end");
        Assert.True(IsSeen());
    }

    [Fact]
    public void ASceneAtNightHidesPeopleOnlyUntilItsEnd()
    {
        const int night = 4007;
        using var game = new Game();
        game.SpareLine("A disconnect would end the scene early.");
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        // Two heroes, mine and Bryn, must be there before the first scene, so that someone is
        // present to be hidden.
        game.Until(() => SceneObject.FindAll<BasePlayer>().Length == 2, "another hero");
        static bool IsSeen(BaseEntity who) =>
            who.Get<GroundShadow>().Enabled || who.Owner.GetAllInChildren<MeshRenderer>().Any(static body => body.Enabled);
        // The first round lets the scene end by itself and the second ends it with a cut. The
        // plain round comes first, so the cut can't affect it.
        foreach (var isCut in (bool[])[false, true])
        {
            Play(night);
            game.Until(() => Game.Text("PopupCutScene/txt_subtitle").Length > 0, "the scene");
            // Bryn may still be fading in when the scene begins.
            game.Settle(3);
            // Nobody may be seen, neither by body nor by shadow, once the time to fade in is over.
            Assert.DoesNotContain(SceneObject.FindAll<BaseAIEntity>(), IsSeen);
            // After a disconnect, the monsters go back to their pools and are created again.
            if (isCut)
                game.Server.Game.Wire.CutAll();
            game.Until(() => HasInterface, "its end");
            // The wait gives people time to fade in, and after a cut to be created again, before
            // all of them must be visible.
            game.Settle(3);
            Assert.All(SceneObject.FindAll<BaseAIEntity>(), static who => Assert.True(IsSeen(who)));
        }
    }

    [Fact]
    public void PowerSavingBeginsWithoutInputAndEndsWithAPull()
    {
        using var game = new Game();
        game.Enter();
        var (camera, hands) = (Camera.Main, game.Platform.Next);
        // The mask is kept so that the end can be compared with it; during power saving it is 0.
        var mask = camera.Mask;
        (SettingUIOptions._autoPowerSave, SettingUIOptions._autoPowerSaveTime) = (true, 0);
        // Called after the settings are changed, so that it starts with a waiting time of 0.
        PowerSavingMgr.instance.Init();
        game.Until(() => PowerSavingMgr.IsSaving, "sleep", 90);
        Assert.Equal(0, camera.Mask);
        game.Until(() => SceneObject.FindActive("PowerSavingUI/Level2") != null, "the darker screen", 60);
        // Going back is taken by the power saving mode, which stays on; only the handle ends it.
        Assert.True(PowerSavingMgr.TakesBack() && PowerSavingMgr.IsSaving);

        // The handle that ends the power saving mode returns if it isn't pulled far enough.
        var middle = new Vector2(640, 310);
        // The handle is pulled down from 310: to 280 it returns, and to 260 it wakes the game. The
        // short pull comes first because it must leave the mode on for the second.
        foreach (var (way, awake) in ((int, bool)[])[(30, false), (50, true)])
        {
            game.Settle();
            (hands.Mouse, hands.Held[(int)Key.Mouse0]) = (middle, true);
            // Press, move and release each get a step of their own, since a change that is undone
            // before a step would not be noticed. The last step lets the release take effect.
            Runtime.Step();
            hands.Mouse = middle - new Vector2(0, way);
            Runtime.Step();
            hands.Held[(int)Key.Mouse0] = false;
            Runtime.Step();
            Runtime.Step();
            Assert.Equal(awake, !PowerSavingMgr.IsSaving);
        }
        Assert.Equal(mask, camera.Mask);
        game.Until(() => SceneObject.FindActive("PowerSavingUI") == null, "the world's return");
    }

    [Fact]
    public void ThePrologueIsPlayedAgainWithoutTheZonesMusic()
    {
        using var game = new Game();
        game.Enter();
        MainUIWnd.instance.OpenMenu(eMenuType.Setting);
        game.Tap("btn_Tab_Account");
        game.Tap(SettingUIOptions.ACCOUNT_MOVIE + "/btn_one");
        game.Settle(1);
        // The last audio source of the sound manager is the one that plays the zone's music.
        var music = SoundMgr.instance.Owner.GetAll<AudioSource>()[^1];
        // As when my hero enters an area with music of its own.
        SoundMgr.instance.PlayBGMOfZone();
        // The request for music must not start it during the film, but it must be playing once the
        // film has been left.
        Assert.True(PrologueMovie.IsPlaying && !music.Playing);
        ReConnectUIMgr.instance.OnClick_BackButton();
        Assert.True(!PrologueMovie.IsPlaying && music.Playing);
    }

    [Fact]
    public void WithoutAGraphicsCardTheGameStartsWithLowQuality()
    {
        using var game = new Game();
        game.Enter();
        try
        {
            // Without a stored choice the processors decide: 4 give level 0 and 16 give level 1. A
            // stored choice of 3 wins even without a graphics card. The old preference is deleted
            // first, so a round can't see the value of another.
            foreach (
                var (card, chosen, level) in ((bool, int?, int)[])[(false, null, Environment.ProcessorCount < 8 ? 0 : 1), (false, 3, 3)]
            )
            {
                Device.HasGraphicsCard = card;
                Preferences.Delete(SettingUIOptions.GRAPHIC_QUALITY);
                if (chosen is { } choice)
                    Preferences.Set(SettingUIOptions.GRAPHIC_QUALITY, choice);
                SettingUIOptions.LoadOptionInfo();
                Assert.Equal(level, SettingUIOptions._graphicQuality);
            }
        }
        finally
        {
            // The device is shared by the tests in this process, so the card is put back even if a
            // check fails.
            Device.HasGraphicsCard = true;
        }
    }

    [Fact]
    public void TheResolutionFollowsTheSettings()
    {
        using var game = new Game();
        game.Enter();
        var sizes = ResolutionManager.instance;
        (game.Platform.Screen, game.Platform.HoldsSize) = ((1920, 1080), false);
        sizes.MakeResolutionList(0);
        // The screen's own size, 1920 by 1080, isn't in the list; only the three smaller sizes are
        // offered.
        Assert.Equal([(1280, 720), (1366, 768), (1600, 900)], sizes.FullscreenResolutions);

        // A saved resolution that the screen doesn't have is replaced by its largest one.
        SettingUIOptions._graphicResolution = 99;
        // Index 99 lies past the last index, 2. Loading the options turns it into 0, and the
        // window becomes 1280 by 720.
        SettingUIOptions.LoadOptionInfo_EnterGameZone();
        game.Settle();
        Assert.Equal((0, (1280, 720)), (SettingUIOptions._graphicResolution, (game.Platform.Width, game.Platform.Height)));
        // Set directly, the same index leads to the last entry instead, 1600 by 900.
        sizes.SetResolution(99, false);
        game.Until(() => game.Platform.Width == 1600, "the larger window");

        // A change in the settings is applied at once.
        GameUIWndMgr.instance.OpenWindow(eMenuType.Setting, false);
        game.Tap("btn_Tab_Graphic");
        game.Settle();
        SceneObject.FindActive("SettingUIWnd/page").GetInChildren<DropDown>().Index = 1;
        game.Until(() => game.Platform.Width == 1366, "the chosen window");
        Assert.Equal(1, SettingUIOptions._graphicResolution);
        GameUIWndMgr.instance.CloseWindow();

        // In full-screen mode only the world is drawn in the chosen resolution.
        game.Platform.FullScreen = true;
        // The list is made again after the change to full screen. From here the resolution changes
        // the height of the drawn world, while the window keeps its width of 1366.
        sizes.MakeResolutionList(0);
        sizes.SetResolution(0, true);
        game.Until(() => Quality.WorldHeight == 720, "a smaller world");
        Assert.Equal(1366, game.Platform.Width);

        // The levels are applied one after another, so the check below sees the state after -1.
        // None of the values may throw.
        foreach (var level in (int[])[0, 3, 7, -1])
            SettingUIOptions.SetValue(SettingUIOptions.GRAPHIC_QUALITY, level);
        Assert.Equal(40, Quality.Now.ShadowDistance);
        (SettingUIOptions._isBloom, SettingUIOptions._isColorGrading, SettingUIOptions._isAntialiasing) = (true, false, false);
        game.Settle();
        Assert.Equal(0.8f, Camera.Main.Blit.GetFloat("_BloomThreshold"));
        SettingUIOptions._isBloom = false;
        game.Settle();
        // The camera keeps an effect only while one is in use: with bloom, colour grading and
        // antialiasing all off, there is none.
        Assert.Null(Camera.Main.Blit);
    }

    [Fact]
    public void FogChangesAndGatesOpenNearTheHero()
    {
        using var game = new Game();
        game.Enter();
        // The value is read before the hero moves, since the last fog check needs it for an exact
        // comparison.
        var outside = Environment3D.FogEnd;
        void Go(float x, float z) => BattleInfoMgr.MyPlayer.SetEntityPosImmediately(GetNavPos(new(x, 25, z)));
        Go(252, 262);
        // The fog in this place comes and goes, so both a near and a far end must be seen, in this
        // order.
        game.Until(() => Environment3D.FogEnd < 40, "a breath", 20);
        game.Until(() => Environment3D.FogEnd > 60, "the next one", 20);
        Go(300, 300);
        game.Until(() => Environment3D.FogEnd == outside, "the village's air", 20);

        Go(300, 332);
        // The gate is the volume nearest to the given point. At z 332 the hero is 8 from it and it
        // must open; at z 290 he is 50 away and it must close.
        bool Gate(string state) =>
            SceneObject
                .FindAll<MapObjectAnimationVolume>()
                .MinBy(gate => Vector3.Distance(gate.Transform.Position, new(300, 21, 340)))
                .targetAnimation.Current()
                .Is(state);
        game.Until(() => Gate("Open"), "the gate's wings", 20);
        Go(300, 290);
        game.Until(() => Gate("Close"), "the gate behind me", 20);
    }
}
