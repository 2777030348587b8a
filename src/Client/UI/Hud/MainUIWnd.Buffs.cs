/*
 * Fills a row of five icons and a sixth slot that says there are more. RefreshBuffInfoIcon redraws
 * the whole row, while UpdateBuffIconFillRate only moves the time masks. Both choose the buffs
 * afresh through ChooseBuffs and let EachDoubledSet use the slots left over, so a slot means the
 * same in both. CreateBuffSlots has to run first, since it finds the slot objects.
 */
namespace Vandor.Client;

// Icons of my hero's buffs and debuffs, with their remaining time.
public partial class MainUIWnd
{
    const int MAX_BUFF_BUTTON = 6,
        BuffIcons = MAX_BUFF_BUTTON - 1,
        KeepsLongest = 3;

    public SceneObject BuffInfo;

    readonly SceneObject[] mBuffGo = new SceneObject[MAX_BUFF_BUTTON];
    readonly Sprite[] mBuffSpriteList = new Sprite[BuffIcons],
        mBuffCoolList = new Sprite[BuffIcons];
    List<NetBuffInfo> mDrawBuffList = [];
    /// <summary>
    /// Number of sets drawn by the last full redraw. UpdateBuffIconFillRate compares with it to
    /// notice that one has ended.
    /// </summary>
    int _doubledSets;

    void CreateBuffSlots()
    {
        for (var i = 0; i < MAX_BUFF_BUTTON; i++)
        {
            mBuffGo[i] = BuffInfo.Find($"spr_buff_{i}");
            mBuffGo[i].SetActive(false);
            // The last slot only marks that there are more, so no sprite or mask is looked up for
            // it.
            if (i < BuffIcons)
                (mBuffSpriteList[i], mBuffCoolList[i]) = (mBuffGo[i].Get<Sprite>(), mBuffGo[i].Find("spr_mask_cool").Get<Sprite>());
        }
    }

    // ---- Choosing the buffs

    public static void GetDrawBuffList(ref List<NetBuffInfo> draw, ref List<NetBuffInfo> all)
    {
        (draw ??= []).Clear();
        // Only buffs flagged with _isNoti get an icon.
        foreach (var buff in all)
            if (buff._isNoti)
                draw.Add(buff);
    }

    /// <summary>The buff to show for a status effect: the one that ends last if the effect can be active several times, else the
    /// first.</summary>
    public static NetBuffInfo GetBuffLongest_byBuffId(List<NetBuffInfo> list, int statusEffectId)
    {
        NetBuffInfo longest = null;
        foreach (var buff in list)
        {
            if (buff == null || buff._buffInfo.status_effect_id != statusEffectId)
                continue;
            // A buff without table data also ends the search here, as null differs from
            // KeepsLongest.
            if (buff._buffData?.StatusEffectStackType != KeepsLongest)
                return buff;
            // On equal end times the later entry in the list wins.
            if (longest == null || buff._realDestroyTime >= longest._realDestroyTime)
                longest = buff;
        }
        return longest;
    }

    /// <summary>Keeps one buff of each status effect, in the order in which the effects began.</summary>
    public static void CheckSameBuffException(ref List<NetBuffInfo> draw)
    {
        // Packs the list in place: effects A, B, A, C become A, B, C and the last entry is cut
        // off. kept never passes i, so a write only replaces entries already handled, and the
        // search for the longest still finds all buffs of a new effect.
        var kept = 0;
        for (var i = 0; i < draw.Count; i++)
        {
            var id = draw[i]._buffInfo.status_effect_id;
            var known = false;
            for (var k = 0; k < kept && !known; k++)
                known = draw[k]._buffInfo.status_effect_id == id;
            if (!known)
                draw[kept++] = GetBuffLongest_byBuffId(draw, id) ?? draw[i];
        }
        draw.RemoveRange(kept, draw.Count - kept);
    }

    int ChooseBuffs()
    {
        var all = GetCurrentPlayer()._netObjectInfo._buffList;
        GetDrawBuffList(ref mDrawBuffList, ref all);
        CheckSameBuffException(ref mDrawBuffList);
        // The result is capped at five, but the list keeps its full length, which
        // RefreshBuffInfoIcon needs for the sixth slot.
        return Math.Min(mDrawBuffList.Count, BuffIcons);
    }

    // ---- Drawing the icons

    public void RefreshBuffInfoIcon()
    {
        // The first slot is null until CreateBuffSlots has run.
        if (GetCurrentPlayer() == null || mBuffGo[0] == null)
            return;
        var count = ChooseBuffs();
        for (var i = 0; i < count; i++)
        {
            mBuffGo[i].SetActive(true);
            if (mDrawBuffList[i]._buffData is { } row)
                Paint(i, row.IconAtlas, row.IconSprite);
            Fill(i, LeftOf(mDrawBuffList[i]));
        }
        _doubledSets = EachDoubledSet(
            count,
            slot =>
            {
                mBuffGo[slot].SetActive(true);
                Paint(slot, "ItemSkill_Class", "buff_x2");
            }
        );
        // With three buffs and one doubled set, slots 0 to 3 are in use and slot 4 is hidden.
        for (var i = count + _doubledSets; i < BuffIcons; i++)
            mBuffGo[i].SetActive(false);
        // Sets only take free slots and never push the sum above five, so this shows only when
        // there are more than five buffs.
        mBuffGo[BuffIcons].SetActive(mDrawBuffList.Count + _doubledSets > BuffIcons);
        mDrawBuffList.Clear();
    }

    public void UpdateBuffIconFillRate()
    {
        // Doubled sets count as well, since their masks must move even when my hero has no buffs.
        if (GetCurrentPlayer() == null || GetCurrentPlayer()._netObjectInfo._buffList.Count + _doubledSets == 0)
            return;
        var count = ChooseBuffs();
        for (var i = 0; i < count; i++)
            if (mDrawBuffList[i]._buffData != null)
                Fill(i, LeftOf(mDrawBuffList[i]));
        mDrawBuffList.Clear();
        // No notice arrives when the doubled bonus of a collection set ends.
        if (EachDoubledSet(count, null) != _doubledSets)
            RefreshBuffInfoIcon();
    }

    /// <summary>Shows collection sets whose bonus is temporarily doubled in the slots that the buffs leave free. Returns their
    /// number.</summary>
    int EachDoubledSet(int from, Action<int> show)
    {
        var shown = 0;
        if (from >= BuffIcons)
            return 0;
        foreach (var set in ConstCollection.GetCurrentCollectionSetList())
        {
            if (from + shown >= BuffIcons)
                break;
            if (set.double_expiry_time <= 0 || !GExcelTableMgr.CollectionSetTable.TryGetData(set.collection_set_id, out var row))
                continue;
            // Rounded up, so a set less than a second past its end still counts as 0 left and
            // keeps its slot.
            var left = Math.Ceiling(GTimeMgr.TimeUntil(set.double_expiry_time).TotalSeconds);
            if (left < 0)
                continue;
            // show is null when only the masks are to be moved. The same slot is then filled
            // below, before the count goes up.
            show?.Invoke(from + shown);
            // DoubleStatTime is turned from hours into seconds: 1800 seconds left of 2 hours give
            // 0.25. The lower bound keeps a row with 0 from dividing by zero.
            Fill(from + shown++, (float)left / Math.Max(1, row.DoubleStatTime * 3600));
        }
        return shown;
    }

    /// <summary>
    /// Share of the time left: 5 seconds of 20 give 0.25. A buff without a duration or an end time
    /// counts as full, so its icon stays unmasked.
    /// </summary>
    static float LeftOf(NetBuffInfo buff) =>
        buff._buffData is { Duration: > 0 } row && buff._realDestroyTime > 0
            ? Math.Max(0, (float)(buff._realDestroyTime - Clock.Real) / row.Duration)
            : 1;

    void Paint(int slot, string atlas, string sprite) => GUtil.SetUISpriteAtlasSpr(mBuffSpriteList[slot], atlas, sprite);

    /// <summary>
    /// The mask covers the time already gone, so 0.25 left fills 0.75 of it.
    /// </summary>
    void Fill(int slot, float left) => mBuffCoolList[slot].Fill = 1 - left;

    /// <summary>Opens the list of buffs with their effects and remaining time.</summary>
    [Callable]
    public void OnClick_BuffInfo() => PopupBuffInfo.ShowPopupBuffInfo();
}
