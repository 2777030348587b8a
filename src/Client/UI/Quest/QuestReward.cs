namespace Vandor.Client;

/// <summary>The cells of a quest's rewards, as far as they go round.</summary>
static class QuestReward
{
    const int Step = 72;

    /// <summary>In the middle of their place, or from its left side on.</summary>
    public static void Fill(SceneObject cells, List<ITEM_AMOUNT> rewards, bool fromLeft = false)
    {
        var count = Math.Min(cells.Transform.ChildCount, rewards?.Count ?? 0);
        var middle = ((fromLeft ? cells.Transform.ChildCount : count) - 1) / 2f;
        for (var i = 0; i < cells.Transform.ChildCount; i++)
        {
            var cell = cells.Transform.GetChild(i).Owner;
            cell.Transform.LocalPosition = new((i - middle) * Step, 0, 0);
            var shown = i < count && GExcelTableMgr.ItemTable.IsValidData(rewards[i].item_id);
            cell.SetActive(shown);
            if (shown)
                cell.Get<ItemSlotBasic>().SetItemID(rewards[i].item_id, rewards[i].amount);
        }
    }
}
