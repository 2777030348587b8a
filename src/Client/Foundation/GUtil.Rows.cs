namespace Vandor.Client;

public static partial class GUtil
{
    /// <summary>Shows one row for each entry. The parent's first child is the template; rows are reused, and surplus ones are
    /// hidden.</summary>
    public static void FillRows<T>(SceneObject parent, IReadOnlyList<T> entries, Action<SceneObject, T> fill)
    {
        if (parent == null || parent.Transform.Children.Count == 0)
            return;
        var pattern = parent.Transform.Children[0].Owner;
        while (parent.Transform.Children.Count < entries.Count)
            GUtilCore.NewPrefabGameObj(pattern, parent, pattern.Name);
        for (var i = 0; i < parent.Transform.Children.Count; i++)
        {
            var row = parent.Transform.Children[i].Owner;
            row.SetActive(i < entries.Count);
            if (i < entries.Count)
                fill(row, entries[i]);
        }
        var grid = parent.Get<Grid>();
        if (grid != null)
            grid.Reposition();
        var table = parent.Get<Table>();
        if (table != null)
            table.Reposition();
    }
}
