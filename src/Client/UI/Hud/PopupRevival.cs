/*
 * Takes my hero from death to a choice of how to go on. ShowRevivalUI stores the circumstances in
 * _fall and starts a delay, after which AskForRevival hands them to PopupRevival.SetRevival. The
 * popup then lays out the buttons that the zone allows. A click sends a request and locks the
 * request buttons until AnswerAgain unlocks them, either after a refusal or when the popup is set
 * up for the next death.
 */
namespace Vandor.Client;

// Opens the revival popup some time after my hero's death.
public partial class MainUIWnd
{
    (eEntityType Kind, string Killer, DEATH_PENALTY_ITEM_INFO Worn) _fall;

    /// <summary>Opens the popup after a delay. A routine wouldn't do: the main screen is inactive during dialogues, and its routines would
    /// pause.</summary>
    public void ShowRevivalUI(BaseEntity attacker, float delay, DEATH_PENALTY_ITEM_INFO durData)
    {
        // The name is resolved now and kept as text, so the attacker needn't exist any more when
        // the delay is over.
        _fall = (attacker == null ? eEntityType.None : attacker._entityType, NameOf(attacker), durData);
        // A second call replaces the waiting one, so the popup is asked for once, with the latest
        // data.
        Cancel(AskForRevival);
        Delay(AskForRevival, delay);
    }

    /// <summary>
    /// Players carry their own name, while other entities are looked up in the table by ID. An
    /// entity without a row shows its ID instead.
    /// </summary>
    static string NameOf(BaseEntity attacker) =>
        attacker == null ? "unknown"
        : attacker._entityType == eEntityType.PlayerCharacter ? attacker._objectName
        : GExcelTableMgr.EntityTable.TryGetData(attacker._entityId) is { } row ? GetLanguageText(row.Name)
        : $"unknown ({attacker._entityId})";

    void AskForRevival()
    {
        // The hero may have been revived or removed during the delay, so the death is checked
        // again.
        if (GetCurrentPlayer() != null && GetCurrentPlayer().IsDead())
            PopupRevival.SetRevival(_fall.Kind, _fall.Killer, _fall.Worn);
    }
}

/// <summary>Popup after my hero's death: revive on the spot or at the camp, leave, or curse the killer. The buttons show the
/// costs.</summary>
public sealed class PopupRevival : ZonePopup<PopupRevival>
{
    /// <summary>
    /// CountsDays and NeverHere are values of a zone's ZoneReviveType: the first allows daily free
    /// revivals and the feather, the second rules out reviving on the spot.
    /// </summary>
    const int CountsDays = 1,
        NeverHere = 3,
        Tolen = (int)eCurrencyType.Currency_BlueTolen,
        ButtonHeight = 74;
    /// <summary>
    /// In these instances the exit button stays hidden.
    /// </summary>
    static readonly HashSet<eInstanceType> NoWayOut =
    [
        eInstanceType.Raid,
        eInstanceType.Arena,
        eInstanceType.BattleField,
        eInstanceType.GuildFort_Pillage,
    ];

    public Sprite back,
        spr_item,
        spr_currency;
    public Label txt_killer,
        txt_here,
        txt_item,
        txt_cost;
    public Button btn_here,
        btn_camp,
        btn_exit,
        btn_curse;

    string mKillerName = "";
    /// <summary>
    /// Set once the player has asked to leave, so that OwesSomething no longer holds although the
    /// hero is still dead.
    /// </summary>
    bool _leaves;

    /// <summary>Whether the dungeon has ended and my hero leaves it soon: the result is then shown instead of this popup.</summary>
    static bool IsFightOver => MyDungeon.LeavesIn > 0;

    /// <summary>Whether the popup is open and nothing covers it.</summary>
    public static bool IsInFront => IsOpen && PopupUIMgr.instance.IsInLast(Self);

    public override bool MayBeClosed => false;
    /// <summary>
    /// True while a dead hero still has to choose: not after asking to leave, and not when the
    /// dungeon is about to end.
    /// </summary>
    public override bool OwesSomething => !_leaves && !IsFightOver && GetCurrentPlayer().Is(out var me) && me.IsDead();
    Vector3 _top;

    static int FreeRevivals => (int)ConstDataMgr.GetDesignerConfigValue("Revive_Instant_DailyCount", 0f);
    static int Feather => (int)ConstDataMgr.GetDesignerConfigValue("Revive_Instant_ItemID", 0f);
    static int Cost => (int)ConstDataMgr.GetDesignerConfigValue("Revive_Instant_TolenCost", 0f);
    static int UsedToday => GetMyCharInfo()._myCharSpecificInfo._dailyInstantRevive;
    static long Feathers => ConstItem.GetItemAmount(Feather, true, true, true, 0);
    static TData_Zone Zone => GExcelTableMgr.ZoneTable.TryGetData(GetCurrentZoneID());

    /// <summary>
    /// Must be taken before the first layout, because ShowRevival_SubWindow moves the buttons and
    /// measures their places from here.
    /// </summary>
    protected override void OnCreated() => _top = btn_here.Transform.LocalPosition;

    public static void SetRevival(eEntityType kind, string killerName, DEATH_PENALTY_ITEM_INFO report)
    {
        var popup = Self;
        if (popup == null)
            return;
        // When the dungeon is ending there is nothing to choose, so only auto play is stopped and
        // an open popup closed.
        if (IsFightOver)
        {
            MainUIWnd.instance.SetAutoPlay(false, false);
            Close();
            return;
        }
        // Only a player can be cursed. An empty name hides the curse button.
        popup.mKillerName = kind == eEntityType.PlayerCharacter ? killerName : "";
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.CloseAllPopup();
        GameUIWndMgr.instance.SetMainUICloseType(eMainUICloseType.Init, false);
        popup.Show();
        // After a login with a dead hero the killer isn't known.
        var reason =
            kind == eEntityType.None
                ? GetLanguageText("UI_Resurrection_Fallen")
                : StringFormatKey("UI_Resurrection_DeathReason", GUtilCore.Literal(killerName));
        popup.txt_killer.Text = WornLine(report) is { Length: > 0 } worn ? $"{reason}\n{worn}" : reason;
        // Clears what an earlier death may have left behind: locked buttons and _leaves.
        AnswerAgain();
        popup.ShowRevival_SubWindow();
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.SetAutoPlay(false, false);
    }

    /// <summary>Says how much durability a piece of equipment has lost by the death; empty if none has.</summary>
    static string WornLine(DEATH_PENALTY_ITEM_INFO report)
    {
        // No line without a report, with serial number 0, with negative durability, or if the item
        // or its table row can't be found.
        if (
            report is not { serial_number: not 0, now_durability: >= 0 }
            || ConstItem.GetItemInfoBySN(report.serial_number) is not { } item
            || !GExcelTableMgr.ItemTable.TryGetData(item.item_id, out var row)
        )
            return "";
        var name = ConstItem.GetItemColorName(row);
        // A drop from 30 to 25 is reported as a loss of 5; at 0 the other text says that the item
        // is used up.
        return report.now_durability > 0
            ? StringFormatKey("UI_DeathScreen_Item_DurabilityWarning", name, report.old_durability - report.now_durability)
            : StringFormatKey("UI_DeathScreen_Item_DurabilityExhauted_Unequip", name);
    }

    /// <summary>Shows the buttons again after the curse popup has closed. A killer who was cursed can't be cursed again.</summary>
    public static void ShowChoicesAgain(string cursed = null)
    {
        if (!IsOpen || !Self.Is(out var popup))
            return;
        if (popup.mKillerName == cursed)
            popup.mKillerName = "";
        popup.ShowRevival_SubWindow();
    }

    /// <summary>Refreshes the choices: a new day brings free revivals, and a letter may contain the item that pays for one.</summary>
    public override void PopupRefresh() => ShowRevival_SubWindow();

    void ShowRevival_SubWindow()
    {
        var zone = Zone;
        // ZoneReviveType 0, or a missing zone row, means that there is no choice, and then none of
        // the buttons is shown.
        var chooses = zone is { ZoneReviveType: not 0 };
        // In zones where heroes revive automatically, the countdown is shown in place of the skull.
        GUtilCore.SetActive(Owner, "skull", chooses);
        // NeverHere wins even if the zone is flagged as instantly revivable.
        var here = chooses && zone.IsInstantRevivable == 1 && zone.ZoneReviveType != NeverHere;
        btn_here.Owner.SetActive(here);
        if (here)
            ShowInstantRevivable(zone);
        btn_curse.Owner.SetActive(chooses && mKillerName.Length > 0);
        btn_camp.Owner.SetActive(chooses && zone.IsSpawnPointRevivable == 1 && !GUtilCore.IsPhaseChange());
        GUtil.SetUIButtonLabel(
            btn_camp,
            GetLanguageText(ConstUtil.IsDungeon(GetCurrentZoneID()) ? "UI_Revive_Entrance" : "UI_Revive_Spawn")
        );
        // Leaving needs a dungeon or a phase space to leave, and an instance type outside
        // NoWayOut.
        btn_exit.Owner.SetActive(
            chooses
                && (ConstUtil.IsDungeon(GetCurrentZoneID()) || GUtilCore.IsPhaseChange())
                && !NoWayOut.Contains(ConstDungeon.GetDungeonInstanceType(GetCurrentZoneID()))
        );
        // Stacks the visible buttons without gaps. With two of them, the second sits 74 below the
        // first and the background is 74 * 2 + 26 = 174 high.
        var shown = 0;
        foreach (var button in new[] { btn_here, btn_camp, btn_exit, btn_curse })
            if (button.Owner.Active)
                button.Transform.LocalPosition = _top - new Vector3(0, ButtonHeight * shown++, 0);
        back.Owner.SetActive(shown > 0);
        back.Height = ButtonHeight * shown + 26;
    }

    /// <summary>
    /// Shows what a revival would cost, in order of preference: a free one, then a feather, then
    /// tolen. The first two apply only in CountsDays zones. With 3 free revivals and 1 used, the
    /// text gets 2 and 3. OnClick_RivivalNowPosition tests the same conditions, so the two must
    /// change together.
    /// </summary>
    void ShowInstantRevivable(TData_Zone zone)
    {
        // Both icons are hidden first, so that the one from an earlier refresh doesn't stay beside
        // another way to pay.
        spr_item.Owner.SetActive(false);
        spr_currency.Owner.SetActive(false);
        if (zone.ZoneReviveType == CountsDays && UsedToday < FreeRevivals)
            txt_here.Text = StringFormatKey("UI_Resurrection_InPlace", FreeRevivals - UsedToday, FreeRevivals);
        else if (zone.ZoneReviveType == CountsDays && Feathers > 0)
        {
            spr_item.Owner.SetActive(true);
            if (GExcelTableMgr.ItemTable.TryGetData(Feather) is { } row)
                GUtil.SetUISpriteAtlasSpr(spr_item, row.IconAtlas, row.IconSprite);
            txt_item.Text = GUtilCore.NumberToCommaText(Feathers);
            txt_here.Text =
                $"{GetLanguageText("Material_Resurrection_Feather")} x 1\n{GetLanguageText("UI_Regen_Popup_number")} {txt_item.Text}";
        }
        else
        {
            var poor = GetCurrencyTotalTolen() < Cost;
            spr_currency.Owner.SetActive(true);
            txt_cost.Text = poor ? $"[ff0000]{GUtilCore.NumberToCommaText(Cost)}[-]" : GUtilCore.NumberToCommaText(Cost);
            txt_here.Text = GetLanguageText(poor ? "GameMsgNotice_Resource_NotEnoughBlueTolen" : "UI_Resurrection_InPlace_UseTolen");
        }
    }

    /// <summary>Enables the buttons again, after the server has refused the request.</summary>
    public static void AnswerAgain()
    {
        if (!Self.Is(out var popup))
            return;
        popup.SetInteractable(true);
        popup._leaves = false;
        // If the popup was closed meanwhile but the hero still lies dead, it has to come back.
        if (popup.OwesSomething)
            popup.Show();
    }

    /// <summary>
    /// The curse button is left out, since cursing doesn't answer the question of how to revive.
    /// </summary>
    void SetInteractable(bool on) => btn_here.Interactable = btn_camp.Interactable = btn_exit.Interactable = on;

    void Revive(REVIVE_OPTION option)
    {
        // Locked before sending, so that a double click can't send a second request.
        SetInteractable(false);
        GamePacket.instance.SendReq_ReviveMyChar(option);
    }

    [Callable]
    public void OnClick_RivivalNowPosition()
    {
        if (Zone is not { ZoneReviveType: not 0 } zone)
            return;
        // The && binds first, so enough tolen is sufficient in any zone with a choice, while free
        // revivals and feathers count only in CountsDays zones. The request carries just the
        // option, not the means of payment.
        if (zone.ZoneReviveType == CountsDays && (UsedToday < FreeRevivals || Feathers > 0) || GetCurrencyTotalTolen() >= Cost)
            Revive(REVIVE_OPTION.STAND);
        else
            GameMsgCore.Show_Msg_CurrenyInsufficient(Tolen);
    }

    [Callable]
    public void OnClick_RivivalSafeZone() => Revive(REVIVE_OPTION.SPOT);

    [Callable]
    public void OnClick_Exit()
    {
        SetInteractable(false);
        // Set before the request goes out, so that the popup doesn't insist on a choice while the
        // hero is leaving.
        _leaves = true;
        if (GUtilCore.IsPhaseChange())
            GamePacket.instance.SendReq_LeavePhaseChange();
        else
            GamePacket.instance.SendReq_LeaveDungeon();
    }

    [Callable]
    public void OnClick_Curse()
    {
        if (mKillerName.Length > 0)
            PopupPvpCurse.ShowPopup(0, mKillerName);
    }

    protected override void OnEnabled()
    {
        if (AutoPlayMgr.IsCreated())
            AutoPlayMgr.instance.SetMoveTargetMark(false);
    }

    protected override void OnDisabled() => GameMsgCore.instance.Hide_GameMsgNotice();
}
