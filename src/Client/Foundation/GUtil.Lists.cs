/*
 * Fills parents with copies of a template, resets and measures scroll views, and sets the depth,
 * clip area, size and texture of panels and pictures. The methods keep no state and don't call one
 * another. A missing widget leads to a log line, a silent return or a result such as null, -1 or
 * false, so callers that use a result have to check it.
 */
namespace Vandor.Client;

public static partial class GUtil
{
    /// <summary>Creates a copy of a template for each item and fills it.</summary>
    public static List<SceneObject> FillItemUIObj<T>(
        string pathPrefab,
        SceneObject goParent,
        Action<SceneObject, T, int> funcSetItem,
        IReadOnlyList<T> lstItem,
        bool deleteChildAll
    )
    {
        List<SceneObject> made = null;
        if (goParent != null && lstItem != null)
        {
            // The old children have to go before the copies are made under the same parent, or the
            // new rows would be deleted with them.
            if (deleteChildAll)
                GUtilCore.SafeDestroyImmediateChildAll(goParent);
            made = GUtilCore.NewPrefabGameObj(pathPrefab, lstItem.Count, goParent);
        }
        // Null here means that the parent or the list was missing, or that no copies came back.
        // Copy i belongs to item i, so there must not be more copies than items.
        if (made == null)
            GUtilCore.Err_NoObj("Fail:FillItemUIObj", pathPrefab);
        else if (funcSetItem != null)
            for (var i = 0; i < made.Count; i++)
                funcSetItem(made[i], lstItem[i], i);
        return made;
    }

    public static T NewResourcesLoad<T>(string path)
        where T : class
    {
        // A failed load is only logged, and the caller still gets null.
        var loaded = Resources.Load<T>(path);
        if (loaded == null)
            GUtilCore.Err_NoObj(path, typeof(T).FullName);
        return loaded;
    }

    public static void SetUIScrollViewResetPosition(ScrollView scrView, Grid grid)
    {
        if (scrView != null)
            scrView.ResetPosition();
        if (grid != null)
            grid.Reposition();
        // Repositioning the grid moves the content, so the view is reset again on the new layout.
        if (scrView != null)
            scrView.ResetPosition();
    }

    /// <summary>Scroll position from 0 to 1; if inverted, 0 is the top. Returns -1 without a scroll view.</summary>
    public static float GetUIScrollViewAmount(ScrollView scrollView, bool inverted)
    {
        var panel = scrollView == null ? null : scrollView.Panel;
        if (panel == null)
            return -1;
        var (content, clip) = (scrollView.ContentBounds, panel.FinalClip);
        var half = (int)MathF.Round(clip.W / 2);
        // The visible half height is rounded down to an even number and shortened by the soft
        // edge: 201 with softness 4 gives 196.
        var seen = half - (half & 1) - panel.ClipSoftness.Y;
        // Content that fits gets a negative size, which turns the free space below and above it
        // into positive shares.
        var size = 2 * seen < content.Size.Y ? content.Size.Y : -content.Size.Y;
        var below = Maths.Clamp01((clip.Y - seen - content.Min.Y) / size);
        // With content from -1000 to 0, a clip centre at -200 and seen 200, below is 0.6 and above
        // is 0. That is the top: 1, or 0 if inverted.
        var above = Maths.Clamp01((content.Max.Y - clip.Y - seen) / size);
        var all = below + above;
        if (all <= 0.001f)
            return inverted ? 0 : 1;
        return inverted ? 1 - below / all : below / all;
    }

    public static void SetUIPanelDepth(Panel panel, int depth)
    {
        if (panel == null)
            GUtilCore.Err_NoObj("No UIPanel");
        else
            panel.Depth = depth;
    }

    /// <summary>Sets the panel's clip area by its lower left corner.</summary>
    public static void SetUIPanelRect(Panel panel, float x, float y, float width, float height)
    {
        // The clip area is stored as centre and size: a corner at 0, 0 with size 100 x 50 becomes
        // (50, 25, 100, 50).
        if (panel == null)
            GUtilCore.Err_NoObj("No UIPanel");
        else
            panel.ClipArea = new(x + width / 2, y + height / 2, width, height);
    }

    public static void SetUITextureSize(Picture tex, int width, int height)
    {
        if (tex == null)
            GUtilCore.Err_NoObj("No UITexture");
        else
            (tex.Width, tex.Height) = (width, height);
    }

    /// <summary>Sets the size and position of the widget by its lower left corner.</summary>
    public static void SetUITextureUVRect(Picture tex, float x, float y, float width, float height)
    {
        if (tex == null)
            return;
        (tex.Width, tex.Height) = ((int)width, (int)height);
        // The pivot offset is a share of the size: x 10, width 100 and offset 0.5 put the widget
        // at 60. Depth z is kept.
        tex.Transform.LocalPosition = new(x + width * tex.PivotOffset.X, y + height * tex.PivotOffset.Y, tex.Transform.LocalPosition.Z);
    }

    /// <summary>Sets the part of the texture that is shown.</summary>
    public static void SetUITextureUVRect(Picture tex, Vector4 rect)
    {
        if (tex != null)
            tex.Part = rect;
    }

    /// <summary>Loads the picture of a map or dungeon.</summary>
    public static bool SetUITexture(Picture uiTex, string path)
    {
        // Folder and extension are dropped before loading. If nothing is found, the picture keeps
        // its old texture.
        var texture = uiTex == null ? null : Resources.Load<Texture>("mapindun", GUtilCore.AssetPathNameOnly(path));
        if (texture != null)
            uiTex.Texture = texture;
        return texture != null;
    }
}
