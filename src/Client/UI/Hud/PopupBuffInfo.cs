/*
 * Fills one recycled list with either the hero's buffs or the doubled collection sets, depending
 * on mTabType. ShowPopupBuffInfo picks the page, opens the popup and draws it at once; a click on
 * a tab changes the page. While the popup is enabled, Refresh repeats every second, so that the
 * remaining times count down and expired entries drop out.
 */
namespace Vandor.Client;

/// <summary>Popup that lists my hero's buffs, and collection sets whose bonus is doubled, with their effects and remaining time.</summary>
public sealed class PopupBuffInfo : ZonePopup<PopupBuffInfo>
{
    enum TabType
    {
        Buff,
        X2Set,
    }

    public TabRow tabs;
    public UIScrollViewRecycle list;
    public Label txt_none,
        txt_sum;

    TabType mTabType;
    List<NetBuffInfo> mDrawBuffList = [];

    /// <summary>
    /// The tab index is cast to TabType, so the order of the tabs must match the order of the enum.
    /// </summary>
    protected override void OnCreated() =>
        tabs.Chose = tab =>
        {
            mTabType = (TabType)tab;
            Refresh();
            list.ResetPosition();
        };

    public static void ShowPopupBuffInfo()
    {
        if (!Self.Is(out var popup))
            return;
        if (IsOpen)
        {
            Close();
            return;
        }
        // The icon that was clicked may belong to the other page.
        var hasDoubled = DoubledSets().Count > 0;
        // If both pages have entries, the page chosen last stays. With only doubled sets it
        // becomes X2Set; without any, it becomes Buff, even if there are no buffs either.
        if (!hasDoubled || popup.Buffs().Count == 0)
            popup.mTabType = hasDoubled ? TabType.X2Set : TabType.Buff;
        popup.Show();
        popup.tabs.Mark((int)popup.mTabType);
        popup.Refresh();
        popup.list.ResetPosition();
    }

    protected override void OnEnabled() => Repeat(Refresh, 1, 1);

    protected override void OnDisabled() => Cancel(Refresh);

    /// <summary>
    /// Rebuilds mDrawBuffList and returns that same list, so the result of an earlier call changes
    /// with the next one.
    /// </summary>
    List<NetBuffInfo> Buffs()
    {
        var all = GetMyCharInfo()._buffList;
        MainUIWnd.GetDrawBuffList(ref mDrawBuffList, ref all);
        MainUIWnd.CheckSameBuffException(ref mDrawBuffList);
        // ShowBuff reads the table data of a buff without a null check, so buffs lacking it must
        // be gone before the list is shown.
        mDrawBuffList.RemoveAll(static buff => buff._buffData == null);
        return mDrawBuffList;
    }

    /// <summary>
    /// A set counts as doubled while it has seconds left, so it leaves the page by itself when its
    /// time runs out.
    /// </summary>
    static List<COLLECTION_SET_INFO> DoubledSets() =>
        ConstCollection.GetCurrentCollectionSetList().FindAll(static set => ConstCollection.GetDoubledSeconds(set) > 0);

    void Refresh()
    {
        if (GetCurrentPlayer() == null)
            return;
        if (mTabType == TabType.Buff)
        {
            list.Show(Buffs(), ShowBuff);
            txt_sum.Text = string.Join("   ", ((STAT_TYPE[])[STAT_TYPE.ExpRate, STAT_TYPE.GoldRate, STAT_TYPE.ItemDropRate]).Select(Rate));
        }
        else
        {
            var doubled = DoubledSets();
            list.Show(doubled, ShowSet);
            // The total covers the sets meant for my class; the unapplied count is this total less
            // the doubled sets.
            var all = GExcelTableMgr.CollectionSetTable.dicData.Values.Count(set => IsForMyClass(set.RequireClassID));
            txt_sum.Text =
                $"{StringFormatKey("UI_CollectionSet_DoubleOption_Apply_Count", doubled.Count)}   {StringFormatKey("UI_CollectionSet_DoubleOption_Unapplied_Count", all - doubled.Count)}";
        }
        // Read after Show has filled the list, so that the "none" text matches the page just
        // drawn.
        txt_none.Owner.SetActive(list.itemCount == 0);
    }

    static string Rate(STAT_TYPE type)
    {
        if (GExcelTableMgr.CharacterStatTypeTable.TryGetData((int)type) is not { } row)
            return "";
        // Zero and positive values get a plus sign in front; a stat without a table row gives an
        // empty string.
        var value = GetMyCharInfo().GetStatValue(type);
        return $"{GetLanguageText(row.Name)} {(value >= 0 ? "+" : "")}{ConstItem.GetStatValue(row.isRateStat, value, true)}";
    }

    static void ShowBuff(SceneObject row, NetBuffInfo buff)
    {
        // Counts equal effects in the hero's whole buff list, not in the drawn one, so an effect
        // present three times reads "Name (3)".
        var (data, same) = (
            buff._buffData,
            GetMyCharInfo()._buffList.Count(other => other._buffInfo.status_effect_id == buff._buffInfo.status_effect_id)
        );
        GUtil.SetUISpriteAtlasSpr(row, "spr_icon", data.IconAtlas, data.IconSprite);
        GUtil.SetUILabelText(row, "txt_name", same > 1 ? $"{GetLanguageText(data.Name)} ({same})" : GetLanguageText(data.Name));
        GUtil.SetUILabelText(row, "txt_desc", GameUtil.GetBuffInfoDescription(data, buff._buffInfo.skill_level));
        // An end time of zero or less has no countdown and shows dashes. Otherwise the rest is
        // rounded up, so 0.2 seconds still read as 1, and a time already past reads as 0.
        GUtil.SetUILabelText(
            row,
            "txt_remain_time",
            buff._realDestroyTime <= 0
                ? "--" + GetLanguageText("UI_CommonText_Sec")
                : ChangeTimeSecToTwoString((int)Math.Ceiling(Math.Max(0, buff._realDestroyTime - Clock.Real)))
        );
    }

    static void ShowSet(SceneObject row, COLLECTION_SET_INFO set)
    {
        GUtil.SetUISpriteAtlasSpr(row, "spr_icon", "ItemSkill_Class", "buff_x2");
        GUtil.SetUILabelText(
            row,
            "txt_name",
            GetLanguageText(GExcelTableMgr.CollectionSetTable.TryGetData(set.collection_set_id)?.Name ?? "")
        );
        // Level 0 is raised to 1, so such a set shows the options of its first level. If there are
        // none, the description is empty.
        var options = GExcelTableMgr.CollectionSetOptionTable.TryGetDataList(set.collection_set_id, Math.Max(1, set.collection_set_level));
        // The table holds the plain bonus, hence the factor 2: an option of 5 is shown as 10.
        GUtil.SetUILabelText(
            row,
            "txt_desc",
            string.Join(
                ", ",
                (options ?? []).Select(option =>
                    $"{ConstItem.GetStatName((STAT_TYPE)option.StatType)} +{ConstItem.GetStatValue((STAT_TYPE)option.StatType, 2 * option.StatValue, true)}"
                )
            )
        );
        GUtil.SetUILabelText(
            row,
            "txt_remain_time",
            ChangeTimeSecToTwoString((int)Math.Ceiling(Math.Max(0, ConstCollection.GetDoubledSeconds(set))))
        );
    }
}
