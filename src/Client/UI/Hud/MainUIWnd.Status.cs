/*
 * Draws my hero's numbers on the main screen and keeps them current by polling. WatchRecord runs
 * on the screen's repeating tick, compares the record with the values kept in _known and _power,
 * and calls the redraw methods only when something differs. Experience is not polled:
 * RefreshStatInfoExp redraws it when my hero is refreshed or has gained some, and mOldExp lets it
 * skip an unchanged amount. The party methods remember who was coloured as a member, so that
 * players who leave can be redrawn too.
 */
namespace Vandor.Client;

// My hero's health, mana, rage and experience, and messages about gold and experience gained.
public partial class MainUIWnd
{
    const float SPEED_WARNING = 0.5f,
        RATE_HP_WARNING = 0.3f,
        RATE_HP_WARNING_EMERGENCY = 0.6f;

    public Sprite spr_exp,
        spr_danger;
    public Label txt_exp_name,
        txt_exp;

    /// <summary>
    /// Starts at -1, which no real amount equals, so the first draw goes through even at 0
    /// experience.
    /// </summary>
    long mOldExp = -1;
    (int, int, int, int, int) _known;
    int _power;

    /// <summary>
    /// Cuts the stat to a whole number, so a change of less than one point does not count as a
    /// change in WatchRecord.
    /// </summary>
    static int Stat(STAT_TYPE type) => (int)GetMyCharInfo().GetStatValue(type);

    public void RefreshStatInfoHP()
    {
        _mMainUI_CharInfo.RefreshHP();
        RefreshHpWarning();
        ItemActions.DrinkInTime();
    }

    public void RefreshStatInfoMP()
    {
        _mMainUI_CharInfo.RefreshMP();
        ItemActions.DrinkInTime();
    }

    // These stats are polled, because no notice arrives when equipment or a new level changes them.
    void WatchRecord()
    {
        var now = (Stat(STAT_TYPE.HP), Stat(STAT_TYPE.MaxHP), Stat(STAT_TYPE.Shield), Stat(STAT_TYPE.MP), Stat(STAT_TYPE.MaxMP));
        // Battle power is compared on its own, before the return below, because it can change
        // while the five stats stay the same.
        if (_power != GetCurrentBattlePower())
        {
            _power = GetCurrentBattlePower();
            RefreshBattlePower(true);
        }
        if (_known == now)
            return;
        // All five stats share one comparison, so a change in mana alone also redraws health, and
        // the other way round.
        _known = now;
        RefreshStatInfoHP();
        RefreshStatInfoMP();
    }

    /// <summary>Makes the edge of the screen glow at low health.</summary>
    public void RefreshHpWarning()
    {
        var most = GetMyStatInfo(STAT_TYPE.MaxHP);
        // A maximum of 0 counts as full health, so the edge does not glow before the stats are
        // there. With 150 of 1000 the rate is 0.15, which shows the glow at strength 0.3; with 50
        // of 1000 it is 0.05 and the strength rises to 0.6.
        var rate = most > 0 ? GetMyStatInfo(STAT_TYPE.HP) / most : 1;
        var glow = spr_danger.Get<TweenAlpha>();
        spr_danger.Owner.SetActive(rate <= 0.2f);
        if (glow == null)
            return;
        if (rate is > 0.1f and <= 0.2f)
            glow.To = RATE_HP_WARNING;
        else if (rate < 0.1f)
            glow.To = RATE_HP_WARNING_EMERGENCY;
        glow.Duration = SPEED_WARNING;
        glow.PlayForward();
    }

    public void RefreshStatInfoRage()
    {
        if (BattleUIWnd.instance != null)
            BattleUIWnd.instance.RefreshUltimateRage();
    }

    // ---- Experience

    public void RefreshStatInfoExp()
    {
        var mastery = IsUsingMasteryLevel();
        spr_exp.SpriteName = mastery ? "00_spr_bar_exp_mastery" : "00_spr_bar_exp";
        txt_exp_name.Text = GetLanguageText(mastery ? "UI_Char_Mastery" : "UI_Char_Exp");
        txt_exp_name.Color = mastery ? COLOR_YELLOW : COLOR_LIGHTGREEN;
        if (mastery)
            SetCharExp(GetCurrentMasteryExp(), GetCurrentMaxMasteryExp());
        else
            SetCharExp(GetCurrentExp(), GetCurrentMaxExp());
    }

    public void SetCharExp(long expCur, long expMax)
    {
        if (expCur == mOldExp)
            return;
        mOldExp = expCur;
        // A maximum below 1 fills the bar instead of dividing by zero. For example, 250 of 1000
        // gives a fill of 0.25 and a text made from 25.
        var rate = expMax >= 1 ? (float)expCur / expMax : 1;
        spr_exp.Fill = rate;
        txt_exp.Text = $"{GUtilCore.NumberToTextF2(rate * 100)}%";
    }

    public void RefreshGold(long gold) => TellGain("UI_Ingame_TakeGold", "[e8d90e]", gold);

    public void RefreshExp(long exp) => TellGain("UI_Ingame_TakeLevelExp", "[39e80e]", exp);

    /// <summary>
    /// Amounts of zero or less give no message, so spending gold stays silent. The colour tag and
    /// the amount with separators are filled into the text of the key.
    /// </summary>
    static void TellGain(string key, string color, long amount)
    {
        if (amount > 0 && PopupUIWnd.instance != null)
            PopupUIWnd.instance._popupMessageSub.UINotify(
                eNotifyType.MISSION_MSG,
                StringFormatKey(key, color, GUtilCore.NumberToCommaText(amount))
            );
    }

    /// <summary>Updates the main screen after my hero has gained experience, and announces new levels.</summary>
    public void UpdateCharGradeInfo(bool bLevel, bool bMasteryLevel, long exp, long masteryExp)
    {
        // The flags decide only about the announcements and what a new level unlocks; the redraws
        // at the end run for every gain.
        if (bLevel)
        {
            GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.LEVEL_UP, "");
            if (MainUI_QuestController.instance != null)
                MainUI_QuestController.instance.Refresh(false);
            GameUtil.UICategoryOpenNotify();
        }
        if (bMasteryLevel)
            GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.MASTERY_LEVEL_UP, "");
        RefreshStatInfoExp();
        RefreshBattlePower(true);
        _mMainUI_CharInfo.Refresh();
        QuestMarks.ShowSubQuestExclamationMark();
    }

    public void RefreshBattlePower(bool isBattlePower) => _mMainUI_CharInfo.RefreshBattlePower(isBattlePower);

    // ---- Party

    public void RefreshPartyInfo()
    {
        if (MainUI_PartyController.instance != null)
            MainUI_PartyController.instance.RefreshPartyInfo();
        RefreshPartyEntityHUDColor();
    }

    /// <summary>
    /// Character ids that were members at the last refresh. Without them a player who has left
    /// could not be found again, since the member list no longer names him.
    /// </summary>
    readonly HashSet<long> _namedAsParty = [];

    /// <summary>Updates the name colours of party members. Players who have left the party also lose their health bar.</summary>
    public void RefreshPartyEntityHUDColor()
    {
        var members = ConstParty.GetPartyInfo().member_list;
        foreach (var member in members)
            _namedAsParty.Add(member.char_id);
        // If members 1 and 2 become only member 1, the set still holds both. Player 2 is
        // recoloured and loses the health bar here, then drops out of the set below, so this
        // happens once. Ids without a player object nearby are passed over.
        foreach (var id in _namedAsParty)
            if (NetObjectMgr.instance.GetPlayerByCharId(id).Is(out var player))
            {
                player.RefreshHUDColor();
                if (!ConstParty.IsMyPartyMember(id))
                    RefreshRemovePartyHp(player);
            }
        _namedAsParty.RemoveWhere(static id => !ConstParty.IsMyPartyMember(id));
    }

    static void RefreshRemovePartyHp(BasePlayer gone)
    {
        if (gone._nameHUD != null)
            gone._nameHUD.SetHpHUDActive(false);
    }
}
