namespace Vandor.Client;

/// <summary>Fills a row of slots with a quest's rewards.</summary>
static class QuestReward
{
    const int Step = 72;

    /// <summary>Shows as many rewards as there are slots, centered or aligned to the left.</summary>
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
