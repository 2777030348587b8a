/*
 * Lets the player stake gold, coins or both on one runner of a pet race. Open shows the popup and
 * hands the runner to SetData, which draws what is already known and sends a request for betting
 * data if it needs an update. Amounts entered on the number pad wait in the two purses until
 * OnBetting has checked them and the player has confirmed; only OnConfirmBetting sends them.
 * RefreshUI redraws from the managers and the purses, so a change to either has to be followed by
 * it.
 */
namespace Vandor.Client;

/// <summary>Popup for betting on a runner, in gold, in coins or in both.</summary>
public sealed class PopupPetBetting : BasePopup
{
    public const string AssetName = nameof(PopupPetBetting);

    /// <summary>A currency of the bet: the amount that is being added, and its limits.</summary>
    sealed class Purse(int item, string keyMin, string keyMax, string row)
    {
        public int Item => item;
        public string Row => row;
        /// <summary>
        /// Entered on the number pad but not sent yet. It comes on top of the amount already
        /// staked.
        /// </summary>
        public long Chosen;

        public static long Of(string key) => ConstDataMgr.GetDesignerConfigLongValue(key, 0);

        public long Max => Of(keyMax);

        /// <summary>
        /// The lower limit drops to 1 when the room left does not exceed the configured minimum, so
        /// that the rest can still be staked. With a minimum of 100, a maximum of 1000 and 950
        /// staked, room is 50 and the range is 1 to 50, or less if the hero owns less.
        /// </summary>
        public (long Min, long Max) Limits(long staked)
        {
            var room = Math.Max(0, Max - staked);
            return (Of(keyMin) < room ? Of(keyMin) : 1, Math.Min(room, ConstUtil.GetCurrency(item, false)));
        }
    }

    readonly Purse _gold = new((int)eCurrencyType.Currency_Gold, "PetRaceBettingMinNumber", "PetRaceBettingMaxNumber", "gold"),
        _coin = new((int)eCurrencyType.Currency_ContentsCoin, "PetRaceBettingTcoinMinNumber", "PetRaceBettingTcoinMaxNumber", "coin");

    const float PadBeside = 440,
        AsideForPad = -180;

    static readonly Vector3 Turned = new(0, -160, 0);

    public SceneObject frame,
        figure;

    /// <summary>
    /// The runner shown, and the runner whose model is loaded, 0 for none.
    /// </summary>
    int _entityId,
        _modelId;

    static PetBetInfo BetOf(int entityId) => PetRaceMgr.GetCurBettingInfo(entityId);

    public static void Open(int entityId)
    {
        if (!PopupUIWnd.TryGetPopupUI<PopupPetBetting>(AssetName).Is(out var popup))
            return;
        popup.isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(popup.Owner);
        popup.SetData(entityId);
    }

    protected override void OnEnabled() => (_gold.Chosen, _coin.Chosen) = (0, 0);

    /// <summary>
    /// Clearing _modelId makes ShowModel load the model again at the next opening, even for the
    /// same runner, since the view that held it is hidden here.
    /// </summary>
    protected override void OnDisabled()
    {
        _modelId = 0;
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture_False();
        PopupNumberPad.Dismiss();
        Transform.LocalPosition = Vector3.Zero;
    }

    void ShowModel()
    {
        // RefreshUI calls this at each redraw, so a model that is already loaded is left alone. If
        // the table has no row, _modelId stays unchanged and the next redraw tries again.
        if (_modelId == _entityId || GExcelTableMgr.EntityTable.TryGetData(_entityId) is not { } row)
            return;
        _modelId = _entityId;
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture(
            ConstUIModelTexPos.Key_UICameraPosDefault,
            new(ConstUIModelTexPos.Key_Pos_PetBetting, 0)
        );
        UIModelObjRenderTextureMgr.LoadUIModel(row);
        UIModelObjRenderTextureMgr.SetUIModelRotation(Turned);
        MoveTo(Transform.LocalPosition.X);
    }

    /// <summary>Moves the popup aside for the number pad, together with the runner's 3D model.</summary>
    void MoveTo(float x)
    {
        // The popup has to move first, because the model is placed at the world position that
        // figure has after the move.
        Transform.LocalPosition = new(x, 0, 0);
        UIModelObjRenderTextureMgr.SetRenderTextureWorldPos(figure.Transform.Position);
    }

    /// <summary>Moves back when the number pad has closed, with or without an answer.</summary>
    protected override void OnUpdate()
    {
        if (Transform.LocalPosition.X != 0 && !PopupUIMgr.instance.IsOpen(nameof(PopupNumberPad)))
            MoveTo(0);
    }

    public void SetData(int entityId)
    {
        _entityId = entityId;
        RefreshUI();
        if (!ConstPetRace._RaceInfoHolder.NeedBettingInfoUpdate())
            return;
        GamePacket.instance.SendReq_PetRaceBettingInfo();
        Unanswered.ShowWait();
    }

    public override void PopupRefresh() => RefreshUI();

    public void RefreshUI()
    {
        // Without participant data nothing is redrawn. Without betting data, further down, name,
        // record and model are shown, but odds, amounts and button keep their last state.
        if (ConstPetRace.GetParticipationDataByEntityId(_entityId) is not { } pet)
            return;
        GUtil.SetUILabelText(frame, "txt_name", GetLanguageText(pet.Name));
        GUtil.SetUILabelText(frame, "txt_attribute", GetLanguageText(pet.Attribute_Txt));
        ShowModel();
        var record = PetRaceMgr.GetRecordInfo(_entityId);
        GUtil.SetUILabelText(frame, "txt_record", $"{PetRaceUIWnd.Won(record)}  {PetRaceUIWnd.Lost(record)}");
        if (BetOf(_entityId) is not { } bet)
            return;
        PetRaceUIWnd.ShowCondition(frame, bet.condition);
        GUtil.SetUILabelText(frame, "txt_win", $"{bet.winRate * 100:F2} %");
        Show(_gold, bet.myBetCoin, bet.bettingRate);
        Show(_coin, bet.myBetCoinTCoin, bet.bettingRateTCoin);
        var (button, hasStake) = (GUtilCore.GetChild<Button>(frame, "btn_ok"), _gold.Chosen + _coin.Chosen > 0);
        GUtil.SetGoldButton(button, hasStake);
        WhyNot.Set(button, hasStake, "UI_PetRace_StakeFirst");
    }

    void Show(Purse purse, long staked, float rate)
    {
        var row = GUtilCore.GetChild(frame, purse.Row);
        GUtil.SetUILabelText(row, "txt_rate", $"x {rate:F2}");
        GUtil.SetUILabelText(row, "txt_bet", GUtilCore.NumberToCommaText(staked + purse.Chosen));
        // Looks only at the sent stake, so the player can still change an entered amount that
        // fills the limit.
        var isFull = staked >= purse.Max;
        GUtilCore.SetActive(row, "txt_limit", isFull);
        var button = GUtilCore.GetChild<Button>(row, "btn_amount");
        GUtil.SetUIButtonEnable(button, !isFull);
        WhyNot.Set(button, !isFull, "UI_PetRace_Limit");
    }

    [Callable]
    public void OnClick_InputGold() => Enter(_gold, BetOf(_entityId)?.myBetCoin ?? 0);

    [Callable]
    public void OnClick_InputTCoin() => Enter(_coin, BetOf(_entityId)?.myBetCoinTCoin ?? 0);

    void Enter(Purse purse, long staked)
    {
        // The limits are fixed when the pad opens and reused in the callback. Math.Clamp throws if
        // min exceeds max, which is the case for a full purse (1 and 0); Show disables the amount
        // button then.
        var (min, max) = purse.Limits(staked);
        if (!ConstUtil.CanPay(purse.Item, min))
            return;
        MoveTo(AsideForPad);
        PopupNumberPad.Ask(
            min,
            min,
            max,
            amount =>
            {
                purse.Chosen = Math.Clamp(amount, min, max);
                RefreshUI();
            },
            PadBeside
        );
    }

    [Callable]
    public void OnBetting()
    {
        if (!PetRaceMgr.IsCreated() || !PetRaceMgr.instance.IsBetState() || _gold.Chosen + _coin.Chosen <= 0)
            return;
        if (!ConstPetRace.IsBettingAble(_entityId))
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_PetRace_DontBettingTitle", "UI_PetRace_DontBettingMaxPetNumberDesc");
            return;
        }
        // Checked again here, since the balance may have fallen after the amount was entered.
        foreach (var purse in (ReadOnlySpan<Purse>)[_gold, _coin])
            if (!ConstUtil.CanPay(purse.Item, purse.Chosen))
                return;
        GameMsgCore.Ask(
            GetLanguageText("UI_PetRace_BettingRequest"),
            StringFormatKey(
                "UI_PetRace_BettingRequest_Desc",
                GUtilCore.NumberToCommaText(_gold.Chosen),
                GUtilCore.NumberToCommaText(_coin.Chosen)
            ),
            OnConfirmBetting
        );
        // Betting ends a minute before the race, which closes this popup. The confirmation must close with it, or the bet would count for
        // the next race.
        MsgBox.instance.LastsWhile(() => Owner.Active);
    }

    // Sends the bet. The answer closes the popup.
    void OnConfirmBetting()
    {
        // The amounts are taken out before sending, so a second call finds 0 and sends nothing.
        var (gold, coins) = (_gold.Chosen, _coin.Chosen);
        (_gold.Chosen, _coin.Chosen) = (0, 0);
        if (gold + coins <= 0)
            return;
        GamePacket.instance.SendReq_PetRaceBetting((int)gold, (int)coins, ConstPetRace._RaceInfoHolder.raceIndex, _entityId);
        Unanswered.ShowWait();
    }
}
