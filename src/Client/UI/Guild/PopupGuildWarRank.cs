/*
 * Ranks the players of both teams in a guild war next to each other, with the player's own rank in
 * a separate row. Open shows the popup and then fills it once from the rank lists in ConstDungeon;
 * nothing here refreshes it afterwards. GuildWarRankScroll draws both kinds of row and hides a
 * side that has no member.
 */
namespace Vandor.Client;

/// <summary>Popup with the ranking of both teams in a guild war, side by side.</summary>
public sealed class PopupGuildWarRank : ZonePopup<PopupGuildWarRank>
{
    const int Most = 15;

    public GuildWarRankScroll mMyRankScroll;
    public UIScrollViewRecycle list;

    public static void Open()
    {
        if (!Self.Is(out var popup))
            return;
        popup.Show();
        popup.ShowRank();
    }

    void ShowRank()
    {
        var (own, other) = (ConstDungeon.GetGuildRankList(true), ConstDungeon.GetGuildRankList(false));
        // My hero may be missing from the list, and the separate row is then hidden. That row
        // takes the rank from progress_info, whereas the rows of the list below take it from their
        // position.
        var me = own.Find(static member => member.char_id == GetMyCharInfo()._charId);
        mMyRankScroll.Owner.SetActive(me != null);
        if (me != null)
            mMyRankScroll.SetRankInfo(me.progress_info.ranking, me, null);
        // The longer team sets the number of rows, up to Most. With 12 own and 18 enemy players
        // there are 15 rows, and in the last three ElementAtOrDefault returns null for the left
        // side.
        list.Show(
            [.. Enumerable.Range(0, Math.Min(Most, Math.Max(own.Count, other.Count)))],
            (row, i) => row.Get<GuildWarRankScroll>().SetRankInfo(i + 1, own.ElementAtOrDefault(i), other.ElementAtOrDefault(i))
        );
        list.ResetPosition();
    }
}

/// <summary>List row for the players who hold a rank on each side. Either side may be empty.</summary>
public sealed class GuildWarRankScroll : Component
{
    public Sprite spr_rank;
    public Label txt_rank;
    public SceneObject left,
        right;

    public void SetRankInfo(int rank, TEAM_MEMBER_INFO leftMemberInfo, TEAM_MEMBER_INFO rightMemberInfo)
    {
        // Ranks up to 3 are shown by a sprite and later ones by a number. The clamp keeps the
        // sprite name among the three used for medals even while the sprite is hidden: rank 5
        // names sprite 3 but shows the text 5.
        spr_rank.Owner.SetActive(rank <= 3);
        spr_rank.SpriteName = $"07_dungeon_rank_{Math.Clamp(rank, 1, 3)}";
        txt_rank.Text = rank <= 3 ? "" : rank.ToString();
        ShowMember(left, leftMemberInfo);
        // A row layout with only one side leaves this field unset.
        if (right != null)
            ShowMember(right, rightMemberInfo);
    }

    static void ShowMember(SceneObject side, TEAM_MEMBER_INFO member)
    {
        side.SetActive(member != null);
        if (member == null)
            return;
        // A member without progress is shown with a fresh, empty record instead of failing.
        var progress = member.progress_info ?? new();
        GUtil.SetUILabelText(side, "txt_class_name", GameUtilCore.GetCharacterName((ePlayerClassId)member.class_id));
        GUtil.SetUILabelText(side, "txt_name", $"{GUtilCore.Literal(member.name)}  Lv.{member.level}");
        GUtil.SetUILabelText(side, "txt_contribution_point", StringFormatKey("UI_GuildWar_StatusInfo_BuildingPoints", progress.score));
        GUtil.SetUILabelText(side, "txt_kill_count", $"{progress.kill_player}/{progress.death}");
    }
}
