/*
 * Follows one selected entity and shows its numbers until it is deselected or gone.
 * ShowFocusEntityInfo stores the entity and draws what rarely changes, such as name, icons and
 * level, then hands over to UpdateFocusEntityInfo. That method also runs on the screen's repeating
 * tick, where it hides the panel without a target, starts over after a level change, and otherwise
 * redraws health only if the numbers differ from the stored ones.
 */
namespace Vandor.Client;

// Panel with name, level and health of the selected entity.
public partial class MainUIWnd
{
    static readonly Vector3 BesideTheScore = new(-20, -92, 0);

    public SceneObject TargetInfo;
    public Label txt_target_name,
        txt_target_level,
        txt_target_hp;
    public Sprite spr_target_rank,
        spr_target_grade,
        spr_target_class,
        spr_target_hp,
        spr_target_shield;
    public SceneObject target_hp;

    BaseEntity mContextMenuTargetEntity;
    /// <summary>
    /// The values drawn last, against which each tick compares. A current health of -1 means that
    /// nothing has been drawn for this target yet.
    /// </summary>
    int mFocusEntityHpCur = -1,
        mFocusEntityHpMax,
        mFocusEntityLevel,
        mFocusEntityShield;

    /// <summary>
    /// Gives a plain null whenever the == comparison counts the entity as null, so callers get the
    /// same answer from "is null" or "?." as from "==".
    /// </summary>
    public BaseEntity _contextMenuTargetEntity => mContextMenuTargetEntity == null ? null : mContextMenuTargetEntity;

    public void ShowFocusEntityInfo(BaseEntity entity)
    {
        mContextMenuTargetEntity = null;
        // Forces a redraw even if the new target has the same numbers as the last one.
        mFocusEntityHpCur = -1;
        if (entity == null || ConstDungeon.GetDungeonInstanceType(GetCurrentZoneID()) == eInstanceType.BattleField)
        {
            TargetInfo.SetActive(false);
            return;
        }
        mContextMenuTargetEntity = entity;
        var info = entity._netObjectInfo;
        // Must be stored before UpdateFocusEntityInfo runs below. That method calls back here when
        // the levels differ, so a stale level would make the two call each other without end.
        mFocusEntityLevel = info._level;
        txt_target_name.Text = GUtilCore.Literal(info._objectName);
        var (isPlayer, isMonster) = (entity._entityType == eEntityType.PlayerCharacter, entity._entityType == eEntityType.Monster);
        // Entities that are neither players nor monsters show only their name, without health or
        // level.
        target_hp.SetActive(isPlayer || isMonster);
        txt_target_level.Owner.SetActive(isPlayer || isMonster);
        spr_target_rank.Owner.SetActive(isPlayer);
        spr_target_grade.Owner.SetActive(isMonster);
        txt_target_level.Text = $"Lv.{GUtilCore.GetShowLevel(info._level)}";
        SetMonsterHpBackground(info._entityId);
        // Monster grades count from 1: grade 1 takes the first icon, and a grade outside the list
        // takes the nearest end of it.
        if (isPlayer)
        {
            spr_target_rank.SpriteName = GetLevelIconSpriteName(info._level);
            spr_target_class.SpriteName = GetCharClassIcon(info._classId, true);
        }
        else if (isMonster)
            spr_target_grade.SpriteName = lstSprMonsterGrade[Math.Clamp(info._grade - 1, 0, lstSprMonsterGrade.Length - 1)];
        UpdateFocusEntityInfo();
    }

    public void UpdateFocusEntityInfo()
    {
        if (mContextMenuTargetEntity == null)
        {
            if (TargetInfo.Active)
                TargetInfo.SetActive(false);
            return;
        }
        if (!TargetInfo.Active)
        {
            // The place is chosen only when the panel goes from hidden to shown, not on each tick.
            TargetInfo.Transform.LocalPosition = ConstUtil.IsGuildWarZone() ? BesideTheScore : default;
            TargetInfo.SetActive(true);
        }
        var entity = mContextMenuTargetEntity;
        if (entity._netObjectInfo._level != mFocusEntityLevel)
        {
            ShowFocusEntityInfo(entity);
            return;
        }
        var now = (
            (int)entity.GetStatValue(STAT_TYPE.HP),
            (int)entity.GetStatValue(STAT_TYPE.MaxHP),
            (int)entity.GetStatValue(STAT_TYPE.Shield)
        );
        if (now == (mFocusEntityHpCur, mFocusEntityHpMax, mFocusEntityShield))
            return;
        (mFocusEntityHpCur, mFocusEntityHpMax, mFocusEntityShield) = now;
        SetMonsterHP(mFocusEntityHpCur, mFocusEntityHpMax, mFocusEntityShield);
    }

    /// <summary>
    /// An id without a row in the monster table leaves the bar's sprite as it is.
    /// </summary>
    public void SetMonsterHpBackground(int entityId)
    {
        if (GExcelTableMgr.EntityMonsterTable.TryGetData(entityId) is { } row)
            spr_target_hp.SpriteName = row.IsHostile == 1 ? "00_spr_bar_enemy_hp" : "00_spr_bar_enemy_hp_02";
    }

    public void SetMonsterHP(int hpCur, int hpMax, int shieldCur)
    {
        txt_target_hp.Text = $"{GUtilCore.NumberToCommaText(Math.Max(hpCur, 0))} / {GUtilCore.NumberToCommaText(hpMax)}";
        // The bar's full width is the maximum health, or health plus shield if that is more, so
        // the two never run past the end. With health 800, maximum 1000 and shield 400 the width
        // stands for 1200.
        float total = Math.Max(hpMax, hpCur + shieldCur);
        spr_target_hp.Fill = hpMax < 1 ? 0 : hpCur / total;
        spr_target_shield.Owner.SetActive(shieldCur > 0);
        // The shield's fill includes the health's, so that it ends where both together end. In the
        // example, health fills 0.67 and the shield 0.33 + 0.67 = 1; with health 500 and shield
        // 200 the fills are 0.5 and 0.7.
        if (shieldCur > 0)
            spr_target_shield.Fill = (hpMax < 1 ? 0 : shieldCur / total) + spr_target_hp.Fill;
    }

    [Callable]
    public void OnClick_FocusInfoUI_Exit()
    {
        AutoPlayUtil.instance.SetFocusEntity(null);
        if (SceneObject.FindAny<TouchObject>().Is(out var touch))
            touch.ChangeTargetShader(null);
        if (IsAutoBattle())
            SetAutoBattle(false);
    }
}
