namespace Vandor.Client;

/// <summary>Panel with my hero's name, level, health, mana, battle power and PK mode.</summary>
public sealed class MainUI_CharInfo : Component
{
    const string HP_MP_FORMAT = "{0} / {1}",
        SPR_BG_BLUE = "00_spr_pvp_back_blue",
        SPR_BG_YELLOW = "00_spr_pvp_back_yellow",
        SPR_BG_RED = "00_spr_pvp_back_red";
    const float TrailTime = 0.5f,
        ChangeStays = 3,
        ChangeFades = 1;

    /// <summary>Icons of the PK modes, by mode number.</summary>
    static readonly string[] lstPKModeTypeName =
    [
        "none",
        "00_pk_icon_defence",
        "00_pk_icon_peace",
        "00_pk_icon_lawful",
        "00_pk_icon_chaotic",
        "00_pk_icon_hostile",
        "00_pk_icon_all",
        "00_pk_icon_selecttarget",
    ];

    public Label txt_name,
        txt_level,
        txt_mastery,
        txt_hp,
        txt_hp_value,
        txt_mp,
        txt_mp_value,
        txt_bp_change;
    public Sprite spr_class,
        spr_hp,
        spr_shield,
        spr_trail,
        spr_mp,
        spr_pk_back,
        spr_pk;
    public NumberLabel txt_bp;

    int BeforeBp;
    bool _isCreated;

    public void InitRefresh()
    {
        CreateUI();
        RefreshPKMode();
        // My hero's data is known before the zone has loaded. Show it at once instead of the layout's placeholders.
        if (!string.IsNullOrEmpty(GetMyCharInfo()._charName))
            Refresh();
    }

    void CreateUI()
    {
        if (_isCreated)
            return;
        _isCreated = true;
        txt_bp.setTextFormat("{0:#,##0}");
        txt_bp_change.Alpha = 0;
        SetActvieHpMpRealResourceValue();
    }

    public void Refresh()
    {
        txt_name.Text = GetMyCharInfo()._charName;
        GUtil.SetUISpriteAtlasSpr(
            spr_class,
            "MainUI_Atlas2",
            GExcelTableMgr.ClassTable.TryGetData(GetMyCharInfo()._classId)?.IconSprite ?? ""
        );
        SetCharLevel(GetMyCharInfo()._level);
        SetCharMasteryLevel(GetMyCharInfo()._masteryLevel);
        RefreshHP();
        RefreshMP();
        UpdateLevelVisible();
    }

    public void SetCharNameAndClass(string charName, int classId) => txt_name.Text = charName;

    public void SetCharLevel(int nLevel) => txt_level.Text = GUtilCore.GetShowLevel(nLevel).ToString();

    public void SetCharMasteryLevel(int masteryLevel) => txt_mastery.Text = masteryLevel.ToString();

    public void UpdateLevelVisible() => txt_mastery.Owner.SetActive(GetCurrentMasteryLevel() > 0);

    // ---- Health and mana

    static int Stat(STAT_TYPE type) => (int)GetMyCharInfo().GetStatValue(type);

    public void RefreshHP() => SetCharHP(Stat(STAT_TYPE.HP), Stat(STAT_TYPE.MaxHP), Stat(STAT_TYPE.Shield));

    public void RefreshMP() => SetCharMP(Stat(STAT_TYPE.MP), Stat(STAT_TYPE.MaxMP));

    /// <summary>Sets the health bar. The shield continues after the health; if both exceed the maximum, the bar is scaled to fit
    /// them.</summary>
    public void SetCharHP(int hpCur, int hpMax, int shieldCur)
    {
        float total = Math.Max(hpMax, hpCur + shieldCur);
        var fill = hpMax < 1 ? 0 : hpCur / total;
        spr_hp.Fill = fill;
        txt_hp.Text = $"{(hpMax < 1 ? 0 : (int)MathF.Floor((float)hpCur / hpMax * 100))}%";
        txt_hp_value.Text = string.Format(HP_MP_FORMAT, hpCur, hpMax);
        spr_shield.Owner.SetActive(shieldCur > 0);
        if (shieldCur > 0)
            spr_shield.Fill = hpMax < 1 ? fill : shieldCur / total + fill;
        AnimationHpBar(fill);
    }

    /// <summary>Lets the bar behind the health follow slowly, which shows how much was lost.</summary>
    public void AnimationHpBar(float rate)
    {
        if (spr_trail != null)
            TweenValue.Begin(spr_trail.Owner, TrailTime, spr_trail.Fill, rate, fill => spr_trail.Fill = fill).Easing = TweenEase.Linear;
    }

    public void SetCharMP(int mpCur, int mpMax)
    {
        spr_mp.Fill = mpMax < 1 ? 0 : (float)mpCur / mpMax;
        txt_mp.Text = $"{(int)(spr_mp.Fill * 100)}%";
        txt_mp_value.Text = string.Format(HP_MP_FORMAT, mpCur, mpMax);
    }

    public void SetActvieHpMpRealResourceValue()
    {
        var exact = SettingUIOptions._isUIRealResourceValue;
        txt_hp_value.Owner.SetActive(exact);
        txt_mp_value.Owner.SetActive(exact);
    }

    // ---- PK mode

    public void RefreshPKMode()
    {
        var mode = (int)GetMyCharInfo()._pkModeType;
        if (!GExcelTableMgr.PKModeTable.TryGetData(mode, out _))
            return;
        spr_pk.SpriteName = lstPKModeTypeName[mode < lstPKModeTypeName.Length ? mode : 1];
        spr_pk_back.SpriteName =
            mode < 3 ? SPR_BG_BLUE
            : mode < 5 ? SPR_BG_YELLOW
            : SPR_BG_RED;
    }

    // ---- Battle power

    public void RefreshBattlePower(bool isBattlePower)
    {
        var power = GetCurrentBattlePower();
        if (BeforeBp == 0)
        {
            txt_bp.setNumber(power);
            txt_bp.setNumberTo(power);
            if (BattlePowerUI.instance != null)
                BattlePowerUI.instance.SetBattlePower(power);
            BeforeBp = power;
            return;
        }
        if (MainUIWnd.instance.IsMainMenuOpen)
            txt_bp.setNumber(power);
        txt_bp.setNumberTo(power);
        if (power != BeforeBp)
        {
            RefreshBattlePowerChangeValue(power - BeforeBp);
            // A popup that still shows an earlier change would show an outdated value, so it follows unannounced changes, too.
            if (BattlePowerUI.instance.Is(out var popup) && (isBattlePower || popup.Owner.Active))
                popup.RefreshBattlePower(power, power - BeforeBp);
        }
        BeforeBp = power;
        // The name colour of a monster shows how strong it is compared to my hero.
        foreach (var entity in NetObjectMgr.instance.objectCaching)
            if (entity.Is(out BaseAIEntity foe) && foe._objectType == eNetObjectType.Monster)
                foe.RefreshHUDColor();
    }

    public void RefreshBattlePowerChangeValue(int bpChange)
    {
        txt_bp_change.Color = bpChange >= 1 ? COLOR_GREEN : COLOR_RED;
        txt_bp_change.Text = $"{(bpChange >= 1 ? "▲" : "▼")}{GUtilCore.NumberToCommaText(Math.Abs(bpChange))}";
        txt_bp_change.Alpha = 1;
        TweenAlpha.Begin(txt_bp_change.Owner, ChangeFades, 0).StartDelay = ChangeStays;
    }
}
