/*
 * Shows gained items in two ways, both with pooled objects. SetHuntItemList spawns a card per item
 * and stacks the cards; each runs its own timer, flies off and returns itself to the pool.
 * SetUIItemList queues notices, of which only the head is shown: when it ends, it calls
 * UIItemListRemove, which starts the next. Both entry points call Init first, to drop lists left
 * over from another zone.
 */
namespace Vandor.Client;

/// <summary>Manager of notices about items gained: a stack of small cards for loot, and larger notices, one at a time, for
/// rewards.</summary>
public sealed class ItemNotifyMgr : Component
{
    /// <summary>
    /// 264 / 66 leaves room for four full steps, so up to five cards keep their full spacing.
    /// </summary>
    const float CardHeight = 66,
        AboveSkills = 264;
    static readonly Vector3 mPos = new(140, 200, 0);

    readonly List<HuntItemNotify> mHuntItemList = [];
    readonly List<UIItemNotify> mUIItemList = [];
    int mZoneID;
    /// <summary>
    /// True while a notice is being shown; its End then carries the queue on, so SetUIItemList must
    /// not start another.
    /// </summary>
    bool mIsUIItemShow;

    public static ItemNotifyMgr instance { get; private set; }

    static void ResetStatics() => instance = null;

    protected override void OnCreated() => instance = this;

    protected override void OnDestroyed()
    {
        mHuntItemList.Clear();
        mUIItemList.Clear();
        // A newer manager may have registered itself before this one is destroyed, and its
        // reference must survive.
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    /// <summary>
    /// Horizontal positions are multiplied by this, so they keep their share of the screen's width:
    /// at 16:9, 140 becomes about 249.
    /// </summary>
    public static float Aspect => UIRoot.WidthNow / UIRoot.Height;

    public void Init()
    {
        // Leaving a zone removes its notices. My hero may be back in the same zone since.
        var areRemoved =
            mUIItemList.Exists(static notice => notice == null || !notice.Owner.Active)
            || mHuntItemList.Exists(static card => card == null || !card.Owner.Active);
        // In the same zone with all entries alive, the lists are kept, so new items join those
        // still showing.
        if (mZoneID == GetCurrentZoneID() && !areRemoved)
            return;
        mZoneID = GetCurrentZoneID();
        // Cards are only forgotten here: one that is still active returns itself to the pool
        // through Move and MoveEnd.
        mHuntItemList.Clear();
        // Notices that were never shown must be returned to their object pool here.
        foreach (var waiting in mUIItemList)
            if (waiting != null && !waiting._isActive)
                SpawnerMgr.DeSpawn(waiting.Owner);
        mUIItemList.Clear();
        // A removed notice won't call End, so without this reset the new queue would never start.
        mIsUIItemShow = false;
    }

    /// <summary>
    /// Returns null if there is no spawner, no object or no such component; callers skip the item
    /// then. The pool's name must be the one used in UISpawn.Register.
    /// </summary>
    static T Spawn<T>(eSpawnPoolType pool)
        where T : Component
    {
        var made = SpawnerMgr.instance == null ? null : SpawnerMgr.instance.Spawn(pool.ToString(), TEMP_SPAWN_POS);
        return made == null ? null : made.Get<T>();
    }

    public void SetHuntItemList(List<ITEM_AMOUNT> itemList)
    {
        if (itemList == null)
            return;
        Init();
        foreach (var item in itemList)
        {
            // Checked before spawning, so that an unknown item doesn't take a card out of the
            // pool.
            if (!GExcelTableMgr.ItemTable.TryGetData(item.item_id, out _))
                continue;
            var card = Spawn<HuntItemNotify>(eSpawnPoolType.UI_HuntItemNotify);
            if (card == null)
                continue;
            // Move shrinks a card to 0.3, and a reused one would still be that small.
            card.Transform.LocalScale = Vector3.One;
            card.SetItem(item.item_id, item.amount);
            mHuntItemList.Add(card);
        }
        RePosition();
    }

    public void RePosition()
    {
        // Cards flying away no longer take a place. With seven staying, the step is 264 / 6 = 44
        // instead of 66; the lower limit of 1 avoids dividing by zero for a single card.
        var staying = mHuntItemList.FindAll(static card => card != null && !card.mIsMove);
        // Many cards overlap, so that they don't reach the skill buttons below.
        var height = Math.Min(CardHeight, AboveSkills / Math.Max(1, staying.Count - 1));
        for (var place = 0; place < staying.Count; place++)
            staying[place].Transform.LocalPosition = new(Aspect * mPos.X, mPos.Y - height * place, 0);
    }

    /// <summary>
    /// No new layout is needed, as the card left the stack when Move began.
    /// </summary>
    public void HuntItemListRemove(HuntItemNotify notice) => mHuntItemList.Remove(notice);

    public void SetUIItemList(List<ITEM_AMOUNT> itemList)
    {
        if (itemList == null)
            return;
        Init();
        foreach (var item in itemList)
        {
            var notice = GExcelTableMgr.ItemTable.TryGetData(item.item_id, out _)
                ? Spawn<UIItemNotify>(eSpawnPoolType.UI_UIItemNotify)
                : null;
            if (notice == null)
                continue;
            // Only stores the item. The notice waits at TEMP_SPAWN_POS until ShowNext reaches it.
            notice.Init(item);
            mUIItemList.Add(notice);
        }
        if (!mIsUIItemShow)
            ShowNext();
    }

    public void UIItemListRemove(UIItemNotify notice)
    {
        mUIItemList.Remove(notice);
        ShowNext();
    }

    void ShowNext()
    {
        // Set before SetItem, because an unknown item ends at once and calls back into ShowNext.
        // Setting it afterwards would overwrite the result of that inner call.
        mIsUIItemShow = mUIItemList.Count > 0;
        if (mIsUIItemShow)
            mUIItemList[0].SetItem();
    }
}

/// <summary>Card for a looted item: it stays for a few seconds, then flies away.</summary>
public sealed class HuntItemNotify : Component
{
    const float Stay = 3,
        mMoveTime = 0.3f,
        Small = 0.3f;
    static readonly Vector2 Goal = new(204, 324);

    public Sprite spr_bg,
        spr_item;
    public Label txt_name;

    public bool mIsMove { get; private set; }

    public void SetItem(int itemId, long amount)
    {
        if (!GExcelTableMgr.ItemTable.TryGetData(itemId, out var row))
            return;
        mIsMove = false;
        spr_bg.SpriteName = ConstItem.ItemQualityTypeSprName(row);
        GUtil.SetUISpriteAtlasSpr(spr_item, row.IconAtlas, row.IconSprite);
        var name = GetLanguageText(row.Name);
        txt_name.Text = amount > 1 ? $"{name} ({amount})" : name;
        // A reused card may still have a call pending; only the new timer may count.
        Cancel(Move);
        Delay(Move, Stay);
    }

    public void Move()
    {
        // Must precede RePosition, or the departing card would keep its place in the stack.
        mIsMove = true;
        ItemNotifyMgr.instance.RePosition();
        TweenPosition.Begin(Owner, mMoveTime, new(ItemNotifyMgr.Aspect * Goal.X, Goal.Y, 0)).Easing = TweenEase.Linear;
        TweenScale.Begin(Owner, mMoveTime, new(Small)).Easing = TweenEase.Linear;
        Cancel(MoveEnd);
        // Waits just as long as the two tweens run, so the card goes back to the pool when it
        // arrives.
        Delay(MoveEnd, mMoveTime);
    }

    public void MoveEnd()
    {
        if (ItemNotifyMgr.instance != null)
            ItemNotifyMgr.instance.HuntItemListRemove(this);
        SpawnerMgr.DeSpawn(Owner);
    }

    protected override void OnDisabled()
    {
        // Drops the timers only if the card itself was switched off; under a hidden parent they
        // continue.
        if (!Owner.Active)
            CancelAll();
    }
}

/// <summary>Notice for a reward: name and amount on the colour of the item's quality.</summary>
public sealed class UIItemNotify : Component
{
    const float Stay = 1.5f,
        mFadeTime = 0.3f;

    public Sprite spr_bg,
        spr_item_bg,
        spr_item;
    public Label txt_name;

    int mItemID,
        mCount;
    /// <summary>
    /// Seconds left on display. It counts down only while _isActive is true, so waiting in the
    /// queue costs no time.
    /// </summary>
    float mDeltaTime;

    /// <summary>
    /// True from SetItem until the fade starts. Init of the manager uses it to tell waiting notices
    /// from the shown one.
    /// </summary>
    public bool _isActive { get; private set; }

    public void Init(ITEM_AMOUNT amount)
    {
        (mItemID, mCount, _isActive, mDeltaTime) = (amount.item_id, (int)amount.amount, false, Stay);
        // The last fade left the background at 0.
        spr_bg.Alpha = 1;
        Cancel(End);
    }

    public void SetItem()
    {
        // An item that can't be shown ends immediately, which hands the turn to the next notice.
        if (mItemID == 0 || !GExcelTableMgr.ItemTable.GetData(mItemID, out var row))
        {
            End();
            return;
        }
        _isActive = true;
        InitPlace();
        spr_item_bg.SpriteName = ConstItem.ItemQualityTypeSprName(row);
        GUtil.SetUISpriteAtlasSpr(spr_item, row.IconAtlas, row.IconSprite);
        txt_name.Text = StringFormatKey("GameMsgText_Item", GetLanguageText(row.Name), mCount);
    }

    void InitPlace() => (Transform.LocalPosition, Transform.LocalScale) = (default, Vector3.One);

    protected override void OnUpdate()
    {
        if (!_isActive || (mDeltaTime -= Clock.Delta) > 0)
            return;
        // Cleared at once so that the fade and the delayed End start only once.
        _isActive = false;
        TweenAlpha.Begin(spr_bg.Owner, mFadeTime, 0);
        Delay(End, mFadeTime);
    }

    public void End()
    {
        _isActive = false;
        // Leaving the queue is what starts the next notice, so each way out has to pass through
        // here.
        if (ItemNotifyMgr.instance != null)
            ItemNotifyMgr.instance.UIItemListRemove(this);
        SpawnerMgr.DeSpawn(Owner);
    }
}
