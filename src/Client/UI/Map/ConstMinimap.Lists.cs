/*
 * Fills a map's marks and the list beside it from field objects, reusing components from pools
 * that the caller owns. Both builders switch the whole pool off, let Grow add what is missing and
 * then fill entry i with object i, so surplus entries stay hidden.
 */
namespace Vandor.Client;

// Creates the marks on a map and the rows of the list beside it.
public static partial class ConstMinimap
{
    public static void BuildFieldMarkList(
        SceneObject goController,
        List<FieldObjData> lstFieldObjData,
        List<MinimapFieldMark> lstFieldMark,
        SceneObject goMarkList,
        Vector3 mapCenterPos,
        float mapSizeRate,
        bool isSmallMinimap
    )
    {
        // Done before the test for null, so that a missing list empties the map.
        foreach (var mark in lstFieldMark)
            mark.SetIsUse(false);
        if (lstFieldObjData == null || !Grow(lstFieldMark, lstFieldObjData.Count, "MinimapFieldMark", goMarkList))
            return;
        for (var i = 0; i < lstFieldObjData.Count; i++)
            lstFieldMark[i]
                .SetFieldMarkInfo(
                    goController,
                    lstFieldObjData[i],
                    Convert_WorldPosToMapPos(lstFieldObjData[i].posWorld, mapCenterPos, mapSizeRate),
                    isSmallMinimap
                );
    }

    public static void BuildFieldScrollItemList(
        SceneObject goController,
        List<FieldObjData> lstFieldObjData,
        List<MinimapScrollItem> lstScrollItem,
        ScrollView scrollView,
        Grid grid
    )
    {
        if (scrollView == null || grid == null)
            return;
        foreach (var row in lstScrollItem)
            row.SetIsUse(false);
        // If a row can't be made, none is filled, but the empty list is still laid out below.
        if (Grow(lstScrollItem, lstFieldObjData.Count, "MinimapScrollItem", grid.Owner))
            for (var i = 0; i < lstFieldObjData.Count; i++)
                lstScrollItem[i].SetScrollItemInfo(goController, lstFieldObjData[i]);
        grid.Reposition();
        scrollView.ResetPosition();
    }

    static bool Grow<T>(List<T> pool, int count, string template, SceneObject parent)
        where T : Component
    {
        // The pool never shrinks: with 5 entries and 8 needed, 3 are made; with 3 needed, none.
        // After a failure the ones already made stay for the next call.
        while (pool.Count < count)
        {
            var made = GUtilCore.NewPrefabGameObj<T>(template, parent);
            if (made == null)
                return false;
            pool.Add(made);
        }
        return true;
    }
}

/// <summary>
/// The order matters: marks and rows draw an icon only for values above Channel, so a new kind with
/// an icon belongs after it.
/// </summary>
public enum eMinimapIconType
{
    None,
    Region,
    Zone,
    Channel,
    Me,
    Party,
    PK,
    NPC,
    Monster,
    Gather,
    Portal,
    Quest,
    QuestTrigger,
    GuildWar_User,
    GuildWar_Building,
}
