/*
 * Keeps a pooled name plate over one entity and decides each frame how visible it is.
 * SetFollowTarget binds the plate to a transform and its ids, and SetText gives it the name and
 * the entity type that later choices go by. From then on OnLateUpdate moves the plate to the
 * projected position and Fade works out its opacity from distance, line of sight and overlap.
 * Enabled plates share the static list Plates, through which each compares its screen area and
 * rank with the others. Giving a plate back to its pool clears the target and the look, so that
 * the next entity starts clean.
 */
namespace Vandor.Client;

/// <summary>Name plate above an entity: name, health, guild, speech bubble and bounty. It has the same size on the screen at any
/// distance.</summary>
[UpdateOrder(100)]
public sealed partial class EntityHUD : BaseHUD
{
    public enum eIconType
    {
        None,
        Hero,
        Unbeatable,
    }

    const string SPR_HP_BAR_RED = "00_spr_bar_enemy_hp",
        SPR_HP_BAR_ORANGE = "00_spr_bar_enemy_hp_02";
    /// <summary>
    /// Times are in seconds and distances in metres of the world. Rows is the height of name plus
    /// guild line, measured in name heights; MarkWidth widens the guild line's half width for the
    /// guild mark.
    /// </summary>
    const float UnbeatableTime = 5,
        Reach = 30,
        BossReach = 60,
        FadeOver = 4,
        CoverTime = 0.15f,
        Rows = 2.2f,
        MarkWidth = 28;
    /// <summary>
    /// LooksEvery counts frames between two line-of-sight tests. Mine must stay above the other
    /// Kind values in Fade, or my own name would win overlaps.
    /// </summary>
    const int LooksEvery = 16,
        Mine = 3;
    static readonly Vector3 DialogIconPos = new(0, 0.8f, 0);

    public Widget body;
    public Label txt_name;
    public SceneObject hp;
    public Sprite spr_hp,
        spr_shield,
        spr_icon,
        spr_dialog;

    eEntityType mEntityType;
    bool mIsMyAvatar,
        _isGuild,
        _isInPicture,
        _isHidden;
    Vector3 mTargetPosition;
    /// <summary>
    /// Identifies this one object in the zone, whereas mEntityID is the key of its row in the data
    /// tables.
    /// </summary>
    long mObjectID;
    int mEntityID,
        mBountyCoin;
    eIconType mIconType;

    public bool _isMyAvatar => mIsMyAvatar;
    public Transform SprDialogIcon => spr_dialog.Transform;
    public Sprite SprDialogIconUI => spr_dialog;

    bool IsNameShown => txt_name.Owner.Active;

    /// <summary>
    /// Holds the enabled plates only: OnEnabled adds and OnDisabled removes. Being static, it
    /// outlives the plates, hence ResetStatics.
    /// </summary>
    static readonly List<EntityHUD> Plates = [];

    static void ResetStatics() => Plates.Clear();

    // Screen area of the name, and its rank. Where names overlap, the one with the lowest rank stays visible.
    Vector3 mLow,
        mHigh;
    (int Kind, float Away) mRank;

    protected override void OnEnabled() => Plates.Add(this);

    protected override void OnCreated()
    {
        (mGuildPos, mPKPos) = (guild.Transform.LocalPosition, spr_icon.Transform.LocalPosition);
        InitHUD();
    }

    // Plates are pooled: delayed calls of this one must not reach its next entity.
    protected override void OnDisabled()
    {
        Plates.Remove(this);
        // The owner's own flag is still set when only a parent was switched off. The plate then
        // keeps its target and goes on when the parent returns.
        if (Owner.Active)
            return;
        CancelAll();
        TargetTransform = null;
        InitHUD();
    }

    /// <summary>
    /// Resets the look only. The target, the name and the bounty are left to the callers.
    /// </summary>
    public void InitHUD()
    {
        spr_hp.SpriteName = SPR_HP_BAR_RED;
        mIconType = eIconType.None;
        _isInPicture = true;
        spr_icon.Owner.SetActive(false);
        spr_dialog.Owner.SetActive(false);
        SetHpHUDActive(false);
        SetChatVisible(false);
        spr_dialog.Transform.LocalPosition = DialogIconPos;
    }

    /// <summary>
    /// Runs the same reset as on despawning, so a plate starts clean however it was last left.
    /// </summary>
    public override void OnSpawned() => OnDespawned();

    public override void OnDespawned()
    {
        mBountyCoin = 0;
        SetBountyCoinVisible(false);
        InitHUD();
    }

    // ---- Following the entity

    public override void SetFollowTarget(Transform target, bool isMyAvatar, int entityId, long objectId)
    {
        (TargetTransform, mIsMyAvatar, mEntityID, mObjectID) = (target, isMyAvatar, entityId, objectId);
        // Places the plate at once, so that it isn't seen at its spawn position until the next
        // OnLateUpdate. It reads TargetTransform, which therefore has to be set first.
        UpdatePosition();
        mBountyCoin = 0;
        SetBountyCoinVisible(false);
        // Red is the default, because SetMonsterHpBackground changes the sprite only for ids that
        // have a monster row.
        spr_hp.SpriteName = SPR_HP_BAR_RED;
        SetMonsterHpBackground(entityId);
        IsBoss = GExcelTableMgr.EntityMonsterTable.TryGetData(entityId) is { MonsterGradeType: >= (int)eMonsterGradeType.Boss };
        SetHUDActive(true);
        SetHpHUDActive(false);
    }

    public void UpdatePosition()
    {
        if (TargetTransform == null)
            return;
        mTargetPosition = TargetTransform.Position;
        // A point off the screen parks the plate at TEMP_SPAWN_POS instead of deactivating it, so
        // its updates go on and bring it back.
        Transform.Position = WorldUI.Project(mTargetPosition, out var place) ? place : TEMP_SPAWN_POS;
    }

    protected override void OnLateUpdate()
    {
        // A target without a parent counts as gone: the plate stays where it is until it gets a
        // new target or is given back.
        if (TargetTransform == null || TargetTransform.Parent == null)
            return;
        // Must come before Fade, which measures from mTargetPosition and from the label's new
        // world matrix.
        UpdatePosition();
        Fade();
        if (Clock.Frame % 16 == 0)
            RefreshQuestMark();
    }

    // Fades out distant names: a crowd far away would be an unreadable mass of them.
    void Fade()
    {
        if (!_isInPicture)
        {
            body.Alpha = 0;
            return;
        }
        var me = GetCurrentPlayer();
        if (me == null)
        {
            body.Alpha = 1;
            return;
        }
        var away = Vector3.Distance(me.Pos, mTargetPosition);
        if (away >= (IsBoss ? BossReach : Reach))
        {
            body.Alpha = 0;
            return;
        }
        // The area spans the wider of the two lines. A name 100 wide and a guild 80 wide give half
        // widths of 50 and 40 + 28 = 68, so 68 counts.
        var half = new Vector3(Math.Max(txt_name.PrintedSize.X / 2, guild.Active ? txt_guild.PrintedSize.X / 2 + MarkWidth : 0), 0, 0);
        (mLow, mHigh) = (
            Vector3.Transform(-half, txt_name.Transform.World),
            Vector3.Transform(half with { Y = txt_name.PrintedSize.Y * (guild.Active ? Rows : 1) }, txt_name.Transform.World)
        );
        // My own name gets the highest rank number: it is the least important to read.
        mRank = (
            mIsMyAvatar ? Mine
            : AutoPlayUtil.instance.GetFocusEntity().Is(out var focus) && focus._objectId == mObjectID ? 0
            : mEntityType == eEntityType.PlayerCharacter ? 2
            : 1,
            away
        );
        // Adding the object id spreads the costly sight tests of different plates over 16 frames.
        // The focused entity, Kind 0, is exempt and keeps its name behind walls.
        if (away < Reach && (Clock.Frame + mObjectID) % LooksEvery == 0)
            _isHidden = mRank.Kind > 0 && !mIsMyAvatar && WorldUI.IsHidden(mTargetPosition);
        // My own name gives way only to other names, and not while my speech bubble is open.
        var covered = mIsMyAvatar ? IsBehindAnother() && !chat.Active : _isHidden || CoversNames.Touch(mLow, mHigh) || IsBehindAnother();
        // The lower of two limits wins: a fade over the last 4 metres, and a step towards hidden
        // or shown that takes 0.15 s in full. At 28 m with a reach of 30, the first gives (30 -
        // 28) / 4 = 0.5.
        body.Alpha = Math.Min(
            Maths.Clamp01(((IsBoss ? BossReach : Reach) - away) / FadeOver),
            Maths.MoveTowards(body.Alpha, covered ? 0 : 1, Clock.Delta / CoverTime)
        );
    }

    // Whether another name with a lower rank overlaps this one.
    bool IsBehindAnother()
    {
        foreach (var other in Plates)
            if (IsBehind(other))
                return true;
        return false;
    }

    /// <summary>
    /// Ranks compare by Kind, then by distance: (0, 25) beats (1, 3), and (1, 12) beats (1, 15).
    /// The strict comparison also keeps a plate from hiding itself, as it is in the list too.
    /// Nearly faded names cover nothing.
    /// </summary>
    bool IsBehind(EntityHUD other) =>
        other.body.Alpha > 0.1f
        && mLow.X < other.mHigh.X
        && mHigh.X > other.mLow.X
        && mLow.Y < other.mHigh.Y
        && mHigh.Y > other.mLow.Y
        && other.IsNameShown
        && other.mRank.CompareTo(mRank) < 0;

    // ---- Name

    public override void SetText(string text, eEntityType type)
    {
        mEntityType = type;
        txt_name.Text = text;
        ShowDialog();
    }

    /// <summary>
    /// Needs mEntityID from SetFollowTarget. An NPC without a dialogue leaves the icon as it was,
    /// which is off after InitHUD.
    /// </summary>
    public void ShowDialog()
    {
        if (mEntityType != eEntityType.NPC)
            spr_dialog.Owner.SetActive(false);
        else if (GExcelTableMgr.EntityNpcTable.TryGetData(mEntityID) is { DefaultDialogID: not 0 })
            spr_dialog.Owner.SetActive(true);
    }

    public override void SetHUDColor(Color color) => txt_name.Color = color;

    public override void SetIsVisible(bool visible)
    {
        SetHUDActive(visible);
        // The owner stays active even when its contents are hidden; switching it off would run
        // OnDisabled and lose the target.
        Owner.SetActive(true);
    }

    /// <summary>
    /// Takes effect in the next Fade, which sets the opacity to 0 without a transition.
    /// </summary>
    public override void SetInPicture(bool visible) => _isInPicture = visible;

    public override void SetHUDActive(bool visible)
    {
        txt_name.Owner.SetActive(visible);
        SetGuildInfoVisible(visible);
        SetChatVisible(chat.Active);
        SetBountyCoinVisible(visible);
        if (visible)
            ShowWhoItIs();
        RefreshBountyCoinPosition();
    }

    /// <summary>
    /// Runs after SetGuildInfoVisible(true), to hide the guild line again where there is no guild,
    /// meaning an id below 1. My own data comes from the local character, other players' data from
    /// their network object; if that isn't found, nothing changes.
    /// </summary>
    void ShowWhoItIs()
    {
        var my = GetMyCharInfo();
        if (mIsMyAvatar)
        {
            if (GetCurrentGuildID() < 1)
                SetGuildInfoVisible(false);
            else
                SetGuildInfo(my._charId, GetCurrentGuildID(), my._guildInfo.guild_basic_info.guild_name, my._guildInfo.guild_mark_info);
            SetBountyCoin(my._MyNetPlayerInfo._bountyCoin);
        }
        else if (mEntityType != eEntityType.PlayerCharacter)
            SetGuildInfoVisible(false);
        else if (NetObjectMgr.instance.GetEntityByObjectId(mObjectID).Is(out BasePlayer player))
        {
            var info = player._netPlayerInfo;
            if (info._guildId < 1)
                SetGuildInfoVisible(false);
            else
                SetGuildInfo(info._charId, info._guildId, info._guildName, info._guildMarkInfo);
            SetBountyCoin(info._bountyCoin);
        }
    }

    // ---- Health

    public void SetMonsterHpBackground(int entityId)
    {
        if (GExcelTableMgr.EntityMonsterTable.TryGetData(entityId) is { } row)
            spr_hp.SpriteName = row.IsHostile == 1 ? SPR_HP_BAR_RED : SPR_HP_BAR_ORANGE;
    }

    public override void SetHpHUDActive(bool visible) => hp.SetActive(visible);

    /// <summary>Sets the health bar. The shield continues after the health; if both exceed the maximum, the bar is scaled to fit
    /// them.</summary>
    public override void SetSliderBarHp(int hp, int hpMax, int shield)
    {
        // With health 80 of 100 and shield 50, the total is 130, so health fills 0.62 and health
        // plus shield exactly 1. With health 50 and shield 20 the total stays 100, giving 0.5 and
        // 0.7.
        float total = Math.Max(hpMax, hp + shield);
        var (life, guard) = hpMax < 1 ? (0, 0) : (hp / total, shield / total);
        spr_hp.Fill = life;
        spr_shield.Owner.SetActive(shield > 0);
        // The shield's fill starts at the beginning of the bar, so it has to include the health
        // part.
        if (shield > 0)
            spr_shield.Fill = guard + life;
    }

    // ---- Status icon

    public override void SetIconActive(int iconType)
    {
        mIconType = (eIconType)iconType;
        if (mIconType == eIconType.None)
        {
            spr_icon.Owner.SetActive(false);
            return;
        }
        if (mIconType == eIconType.Hero)
            spr_icon.SpriteName = "00_pk_icon_chaotic";
        else if (mIconType == eIconType.Unbeatable)
        {
            spr_icon.SpriteName = "00_pk_icon_defence";
            Delay(HideIcon, UnbeatableTime);
        }
        spr_icon.Owner.SetActive(true);
        RefreshSprIconPos();
        RefreshBountyCoinPosition();
    }

    public void HideIcon()
    {
        // The delayed call for Unbeatable may arrive after the icon has changed to Hero, which
        // must stay.
        if (mIconType != eIconType.Hero)
            spr_icon.Owner.SetActive(false);
    }

    /// <summary>
    /// A visible guild line takes up a row, so the icon moves up from 0.35 to 0.7.
    /// </summary>
    public void RefreshSprIconPos() => spr_icon.Transform.LocalPosition = new(0, guild.Active ? 0.7f : 0.35f, 0);
}

/// <summary>
/// Inside EntityHUD the nested enum of the same name takes precedence. SetIconActive casts a plain
/// int to that one, so the values of both must agree.
/// </summary>
public enum eIconType
{
    None,
    Hero,
    Unbeatable,
}
