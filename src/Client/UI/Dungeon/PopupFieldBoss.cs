/*
 * Shows the boss that FieldBossClock names, and reads its data from the entity, monster, loot and
 * item tables. Opening or refreshing the popup fills in the texts and loot through SetBossInfo,
 * while a repeat updates the remaining time every second. The 3D figure is drawn by
 * UIModelObjRenderTextureMgr, which other popups share, so OnLateUpdate checks it again and again
 * and OnDisabled gives it up. The button hands the journey to AutoPlayMgr.
 */
namespace Vandor.Client;

/// <summary>Popup about the zone's boss: its stats, its loot, and a button to go there while it is alive.</summary>
public sealed class PopupFieldBoss : ZonePopup<PopupFieldBoss>
{
    public Label txt_monster_name,
        txt_lv,
        txt_BP,
        txt_DP,
        txt_HP,
        txt_time;
    public SceneObject Reward,
        figure;
    public Button btn_claim;

    /// <summary>
    /// Entity whose model this popup loaded last, or 0 after closing, so that the next opening
    /// loads it again.
    /// </summary>
    int _shownId;

    public override eMoment AsMoment => eMoment.SidePopup;

    public override void OpenFromMenu()
    {
        // Without a known boss there is nothing to fill in, so the popup stays closed.
        if (!FieldBossClock.IsKnown)
            return;
        Show();
        SetBossInfo();
    }

    public override void PopupRefresh() => SetBossInfo();

    protected override void OnEnabled() => Repeat(SetTimerText, 0, 1);

    protected override void OnDisabled()
    {
        // Ends the repeat that OnEnabled started. Without this, each reopening would add another
        // one.
        CancelAll();
        _shownId = 0;
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture_False();
    }

    void ShowModel(int bossEntityId)
    {
        // Skips the load when this boss's model is still on show, which makes the call cheap
        // enough to repeat. If another popup has hidden the figure, IsShown is false and the model
        // loads again. An unknown entity leaves _shownId as it was, so a later call tries again.
        if (
            _shownId == bossEntityId && UIModelObjRenderTextureMgr.IsShown
            || GExcelTableMgr.EntityTable.TryGetData(bossEntityId) is not { } row
        )
            return;
        _shownId = bossEntityId;
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture(
            ConstUIModelTexPos.Key_UICameraPosDefault,
            new(ConstUIModelTexPos.Key_Pos_FieldBoss, 0)
        );
        UIModelObjRenderTextureMgr.LoadUIModel(row);
        UIModelObjRenderTextureMgr.SetUIModelRotation(ConstUIModelTexPos.Key_UIModelRotBoss);
    }

    /// <summary>The 3D model must follow the popup, which moves with the window's left edge when the window is resized. A popup in front of
    /// this one, such as that about another hero, uses the same figure and hides it when it closes.</summary>
    protected override void OnLateUpdate()
    {
        // Also picks up a change of boss while the popup is open, but only for the figure: the
        // texts wait for SetBossInfo.
        ShowModel(FieldBossClock.BossId);
        // The position is set only while the figure belongs to this popup, so that one in front
        // keeps its own placement.
        if (UIModelObjRenderTextureMgr.IsShownIn(this))
            UIModelObjRenderTextureMgr.SetRenderTextureWorldPos(figure.Transform.Position);
    }

    void SetBossInfo()
    {
        ShowModel(FieldBossClock.BossId);
        SetTimerText();
        txt_monster_name.Text = GetLanguageText(GExcelTableMgr.EntityTable.TryGetData(FieldBossClock.BossId)?.Name ?? "");
        // Without a monster row, the name and time are already set, but the stats and loot keep
        // their previous content.
        if (GExcelTableMgr.EntityMonsterTable.TryGetData(FieldBossClock.BossId) is not { } row)
            return;
        txt_lv.Text = row.Level.ToString();
        txt_BP.Text = $"{GUtilCore.NumberToCommaText(row.MinDamage)} ~ {GUtilCore.NumberToCommaText(row.MaxDamage)}";
        (txt_DP.Text, txt_HP.Text) = (GUtilCore.NumberToCommaText(row.Armor), GUtilCore.NumberToCommaText(row.MaxHP));
        QuestReward.Fill(Reward, SortItemRewardList(row));
    }

    /// <summary>The boss's possible loot, the most expensive items first.</summary>
    static List<ITEM_AMOUNT> SortItemRewardList(TData_EntityMonster row) =>
        [
            .. (GExcelTableMgr.LootRewardTable.TryGetDataListById(row.LootID) ?? [])
                .Where(static loot => loot.DropChance > 0)
                .Select(static loot => GExcelTableMgr.ItemTable.TryGetData(loot.ItemID))
                .Where(static item => item != null)
                .OrderByDescending(static item => item.BasePrice)
                .Select(static item => new ITEM_AMOUNT { item_id = item.ItemID, amount = 1 }),
        ];

    void SetTimerText()
    {
        var remain = FieldBossClock.Remain;
        // Below one second the boss counts as present and the text turns red. Otherwise the time
        // is blue, with a suffix only above an hour: 3601 gets it, 3600 doesn't.
        txt_time.Text =
            remain < 1
                ? $"[d05546]{GetLanguageText("UI_FieldBoss_Appearance")}[-]"
                : $"[42a3fe]{ChangeTimeSecToOneString(remain, -1)} {(remain > 3600 ? GetLanguageText("UI_CommonText_More") : "")}[-]";
        // Runs with each timer update, so the button becomes usable while the popup is open, as
        // soon as the wait ends.
        WhyNot.Set(btn_claim, remain < 1, "UI_FieldBoss_Away");
    }

    [Callable]
    public void OnClick_GotoBoss()
    {
        var place = ZoneDisposeDataMgr.instance.GetZoneDisposePos(eEntityType.Monster, FieldBossClock.BossId);
        // The clock is read again at the click, because the button's state can be up to a second
        // old. A default place means that no position was found for the boss.
        if (place == default || FieldBossClock.Remain > 0)
            return;
        AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Battle, GetCurrentZoneID(), FieldBossClock.BossId, place);
    }
}
