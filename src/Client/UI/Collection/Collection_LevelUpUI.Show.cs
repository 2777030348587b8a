/*
 * Plays the result of a granted level-up in the panel. PlayEffect checks that the answer belongs
 * to the item on show, then starts a routine that sends lights from the materials to the item,
 * fills the gauge from the level and fill saved before the request, adds any bonus, and ends in a
 * refresh or, at the top level, by closing the panel. Meanwhile OnUpdate moves the lights in
 * _trails by the clock. Refresh and OnClick_Close return at once while _playingEffect is set, so
 * the routine must clear it before it calls either.
 */
namespace Vandor.Client;

// The animation after leveling up: the materials fly to the item, the gauge fills level by level, and sometimes the server grants bonus
// experience.
public sealed partial class Collection_LevelUpUI
{
    const int MostTrails = 7,
        BonusTrails = 5;
    const float FastFill = 2.5f,
        BonusFill = 1;

    /// <summary>Seconds that the materials take to fly to the item.</summary>
    public float effectMoveTime = 1;

    /// <summary>
    /// From and To are local to this panel, Time is the flight in seconds, and Bow is the exponent
    /// that bends the path.
    /// </summary>
    readonly List<(SceneObject Light, Vector3 From, Vector3 To, float Time, float Bow)> _trails = [];
    /// <summary>
    /// Start time shared by all trails; it is set only when a trail joins an empty list, so trails
    /// are launched together.
    /// </summary>
    double _trailsSince;
    SceneObject mGoLevelMaxEffect,
        mGoMultiplyEffect;

    Panel Above => strip.Panel;

    public void PlayEffect(float multiply_exp)
    {
        if (!ActiveAndEnabled)
            return;
        // The panel was closed and reopened since the request: skip the animation.
        if (_itemInfo == null || _asked != _itemInfo.serial_number)
        {
            Refuse();
            return;
        }
        _asked = 0;
        // StopShow resets _playingEffect, so it must run before the flag is set. The panel stays
        // locked although _asked is already 0, because IsBusy reads both.
        StopShow();
        _playingEffect = true;
        StartRoutine(PlayEffectRoutine(multiply_exp), nameof(PlayEffectRoutine));
    }

    /// <summary>Unlocks the panel, for example after the server refused; the player may try again.</summary>
    public void Refuse()
    {
        // Cleared before Refresh, because ShowPrice reads IsBusy to decide whether the button is
        // ready.
        _asked = 0;
        if (ActiveAndEnabled)
            Refresh();
    }

    void StopShow()
    {
        StopAllRoutines();
        ClearEffect();
        HideBonus();
        _playingEffect = false;
    }

    public void ClearEffect()
    {
        foreach (var trail in _trails)
            GUtilCore.SafeDestroy(trail.Light);
        _trails.Clear();
    }

    void HideBonus()
    {
        if (mGoMultiplyEffect != null)
            GUtilCore.SafeDestroy(mGoMultiplyEffect);
        mGoMultiplyEffect = null;
    }

    /// <summary>First plays the growth that was previewed before the request, then any bonus on top of it, which is read from the item's
    /// record.</summary>
    IEnumerator PlayEffectRoutine(float multiply_exp)
    {
        // _growth is the preview made with the materials, while the item's record already holds
        // the result, so the first part of the animation runs on these copies.
        var (before, start) = (_growth, _startLevel);
        ShowLevels(start, start + 1, start);
        gauge.Value = _startFilled;
        // Only the last seven materials send a light: with 20 of them, i runs from 13 to 19. This
        // must happen before the list is cleared, since the positions come from the strip's rows.
        for (var i = Math.Max(0, mRegistedItemList.Count - MostTrails); i < mRegistedItemList.Count; i++)
            if (strip.RowOf(i).Is(out var row))
                Fly(row.Transform.Position, target.Transform.Position);
        SoundMgr.instance.PlaySoundEffect("UI_Casting");
        mRegistedItemList.Clear();
        mPrevRegistedItemCount = 0;
        strip.UpdateScrollView(0);
        txt_count.Text = "0";
        btn_level_up.Interactable = false;
        yield return Wait.Seconds(effectMoveTime);
        UIEffects.Play("UI_Item_Upgrade_Result", target.Owner, Vector3.Zero, Above, 0.7f);

        var collection = GExcelTableMgr.ItemCollectionTable.TryGetData(_itemInfo.item_id);
        var isGrown = collection != null && _itemInfo.equipment_level >= collection.MaxLevel;
        var canMax = before.CanMax;
        // Next is the level that the gauge is filling toward. With start 3 and Next 6, levels 4
        // and 5 fill to 1 and reset, then level 6 fills to before.Filled at half speed.
        for (var level = start + 1; level <= before.Next; level++)
        {
            ShowLevels(level - 1, level, start);
            var isLast = level == before.Next;
            foreach (var step in Fill(isLast ? before.Filled : 1, isLast ? FastFill / 2 : FastFill))
                yield return step;
            if (!isLast)
                gauge.Value = 0;
        }
        // A multiplier of 1 means no bonus, and a preview that already reached the maximum leaves
        // no room for one. After a bonus, the record's level decides whether the maximum was
        // reached.
        if (multiply_exp > 1 && !canMax)
        {
            canMax = isGrown;
            ShowBonus(multiply_exp);
            yield return Wait.Seconds(effectMoveTime);
            UIEffects.Play("UI_Item_Upgrade_Gauge", gauge.Owner, Vector3.Zero, Above);
            yield return Wait.Seconds(1);
            var now = ConstCollection.PreviewGrowth(_itemInfo, []);
            // Starts at before.Next because that gauge is already partly full. From level 6 at 0.4
            // to level 7 at 0.2, it fills 0.4 to 1, resets, then fills to 0.2.
            for (var level = before.Next; level <= now.Next; level++)
            {
                ShowLevels(level - 1, level, start);
                var isLast = level == now.Next;
                foreach (var step in Fill(isLast ? now.Filled : 1, isLast ? BonusFill / 2 : BonusFill))
                    yield return step;
                if (!isLast)
                    gauge.Value = 0;
            }
        }

        _playingEffect = false;
        if (!canMax)
        {
            Refresh();
            Window.WndRefresh(true);
            yield break;
        }
        PopupWhiteEffect.Show(0.1f, 1.5f);
        yield return Wait.Seconds(0.1f);
        // The delay belongs to Window, because closing deactivates this panel and OnDisabled stops
        // its routines.
        Window.Delay(ShowModelMaxLevelEffect, 0.5f);
        OnClick_Close();
    }

    /// <summary>
    /// Raises the gauge a little each frame; from 0 to 1 at 2.5 per second takes 0.4 seconds. The
    /// last yield lets the end value be seen for a frame before the caller resets the gauge.
    /// </summary>
    IEnumerable Fill(float to, float perSecond)
    {
        while (gauge.Value < to)
        {
            gauge.Value = Math.Min(to, gauge.Value + perSecond * Clock.Delta);
            yield return null;
        }
        gauge.Value = to;
        yield return null;
    }

    void ShowBonus(float multiply)
    {
        // Floats are matched within 0.01. With the default settings, 1.5 gives VeryGood and 2
        // gives Great; another multiplier shows no title, but the lights still fly.
        var name =
            MathF.Abs(multiply - (float)ConstDataMgr.GetDesignerConfigValue("ItemCollectionLevelUpVeryGood", 1.5f)) < 0.01f
                ? "UI_Item_Upgrade_VeryGood"
            : MathF.Abs(multiply - (float)ConstDataMgr.GetDesignerConfigValue("ItemCollectionLevelUpGreat", 2)) < 0.01f
                ? "UI_Item_Upgrade_Great"
            : null;
        if (name != null)
            mGoMultiplyEffect = UIEffects.Play(name, strip.Transform.Parent.Owner, strip.Transform.LocalPosition, Above, stays: true);
        var (left, right) = (strip.Transform.Position, gauge.Transform.Position);
        // Spreads the starts evenly around the strip: the factors are -0.5, -0.25, 0, 0.25 and
        // 0.5, so at a distance of 400 the offsets run from -200 to 200.
        for (var i = 0; i < BonusTrails; i++)
            Fly(left + new Vector3((i / (BonusTrails - 1f) - 0.5f) * (right - left).Length(), 0, 0), right);
    }

    // ---- Trails

    void Fly(Vector3 from, Vector3 to)
    {
        var here = Transform.WorldToLocal(from);
        UIEffects.Play("UI_Item_Upgrade_Light", Owner, here, Above, 0.5f);
        var light = UIEffects.Play("UI_Item_Upgrade_PT", Owner, here, Above, 0.7f, stays: true);
        if (light == null)
            return;
        if (_trails.Count == 0)
            _trailsSince = Clock.Time;
        var spread = GUtilCore.Rand(-10, 11) / 100f;
        _trails.Add((light, here, Transform.WorldToLocal(to), effectMoveTime + spread, GUtilCore.Rand(5, 21) / 10f));
    }

    protected override void OnUpdate()
    {
        if (_trails.Count == 0)
            return;
        var passed = (float)(Clock.Time - _trailsSince);
        // Runs backward so that RemoveAt doesn't shift entries that are still to be visited.
        for (var i = _trails.Count - 1; i >= 0; i--)
        {
            var (light, from, to, time, bow) = _trails[i];
            if (passed > time)
            {
                GUtilCore.SafeDestroy(light);
                _trails.RemoveAt(i);
                continue;
            }
            // X and Y follow inverse powers of t, which curves the path but still ends at the
            // goal. With bow 2 and t 0.25, X has gone 0.0625 of the way and Y 0.5; bow 1 would be
            // a straight line.
            var t = passed / time;
            light.Transform.LocalPosition = new(
                from.X + (to.X - from.X) * MathF.Pow(t, bow),
                from.Y + (to.Y - from.Y) * MathF.Pow(t, 1 / bow),
                from.Z
            );
        }
    }

    // ---- Maximum level

    public void RemoveMaxLevelEffect()
    {
        if (mGoLevelMaxEffect != null)
            GUtilCore.SafeDestroy(mGoLevelMaxEffect);
        mGoLevelMaxEffect = null;
    }

    public void ShowModelMaxLevelEffect()
    {
        // Removes the previous effect first, since the field can hold only one and the effect is
        // played with stays on.
        RemoveMaxLevelEffect();
        var board = Window._currenctTabController.GetInChildren<CollectionBoard>(inactive: true);
        if (board != null)
            mGoLevelMaxEffect = UIEffects.Play(
                "UI_Item_Upgrade_Result_Buff",
                board.Owner,
                board.figure.Transform.LocalPosition,
                Window.Get<Panel>(),
                stays: true
            );
    }
}
