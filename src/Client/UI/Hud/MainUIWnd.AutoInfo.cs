/*
 * Keeps the auto play text up to date. UpdateAutoModeText decides whether the text is visible,
 * works out the remaining way for journeys and quests, and writes the label only when the mode or
 * the distance differs from what was last written. The war text fades after a few seconds through
 * ShowAutoModeForAWhile, while the others stay opaque.
 */
namespace Vandor.Client;

// Text that says what auto play is doing, and how far away its target is.
public partial class MainUIWnd
{
    const float FadesAfter = 5;

    public SceneObject AutoInfo;
    public Label txt_auto_mode;

    /// <summary>
    /// Mode and distance of the last text written. The distance is also what SteadyDistance
    /// compares with.
    /// </summary>
    eAutoMode mCurrentAutomodeForDesc;
    int mCurrentReaminDistForDesc;

    public void UpdateAutoModeText()
    {
        var mode = AutoPlayMgr.instance.autoMode;
        // Stands before the early return below, because the attack button must follow the mode
        // even while the text is hidden.
        if (BattleUIWnd.instance != null)
            BattleUIWnd.instance.SetToggleNormalAttackRot(mode == eAutoMode.RepeatNormalAttack || IsAutoBattle());
        var shown =
            GetCurrentPlayer() != null
            && !MyJoystickMgr.instance._isJoystickMovePressed
            && mode is not (eAutoMode.None or eAutoMode.AttackOnece or eAutoMode.RepeatNormalAttack)
            && !(BattlePowerUI.instance != null && BattlePowerUI.instance.Owner.Active);
        if (AutoInfo.Active != shown)
            AutoInfo.SetActive(shown);
        if (!shown)
            return;
        var (remain, dist) = (0, 0);
        // The pattern covers both modes, so steering by hand drops the distance for either and
        // leaves the bare text.
        if (!MyJoystickMgr.instance._isMoving && mode is eAutoMode.Journey or eAutoMode.Quest)
        {
            var way = GetCurrentPlayer().MyPlayerController.MyNavAgentController;
            remain = way.GetRemainPassZoneCount();
            // With 40 shown, 41 stays 40, while 42 and 39 are taken at once.
            dist = SteadyDistance((int)way.GetRemainDistance(), mCurrentReaminDistForDesc);
        }
        if (mode == mCurrentAutomodeForDesc && dist == mCurrentReaminDistForDesc)
            return;
        var isNewMode = mode != mCurrentAutomodeForDesc;
        (mCurrentAutomodeForDesc, mCurrentReaminDistForDesc) = (mode, dist);
        if (mode == eAutoMode.War)
        {
            if (!isNewMode)
                return;
            txt_auto_mode.Text = GetLanguageText("UI_MainScenes_War_Mode_State");
            ShowAutoModeForAWhile();
            return;
        }
        // A fade may still be pending from the war text or from switching on auto battle, and
        // would hide this text.
        Cancel(Invoke_AuotModeAlpha);
        txt_auto_mode.Alpha = 1;
        txt_auto_mode.Text = AutoModeText(
            GetLanguageText(mode == eAutoMode.Journey ? "UI_MainScenes_Journey_Mode_State" : "UI_MainScenes_Quest_Mode_State"),
            remain,
            dist
        );
    }

    void ShowAutoModeForAWhile()
    {
        // Starts the five seconds afresh, or an earlier call would fade the text too soon.
        Cancel(Invoke_AuotModeAlpha);
        txt_auto_mode.Alpha = 1;
        Delay(Invoke_AuotModeAlpha, FadesAfter);
    }

    void Invoke_AuotModeAlpha() => TweenAlpha.Begin(txt_auto_mode.Owner, 0.3f, 0);

    /// <summary>Smooths the distance shown: it falls at once but doesn't rise by a single metre, or it would flicker on winding
    /// paths.</summary>
    public static int SteadyDistance(int raw, int shown) => raw > shown && raw - shown <= 1 ? shown : raw;

    /// <summary>
    /// Gives "text (2F 35m)" with two zones to pass, "text (35m)" with none, and the bare text when
    /// there is no distance.
    /// </summary>
    public static string AutoModeText(string text, int remainZones, int dist) =>
        dist <= 0 ? text
        : remainZones < 1 ? $"{text} ({dist}m)"
        : $"{text} ({remainZones}F {dist}m)";
}
