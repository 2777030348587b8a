/*
 * Loads a zone's placement, draws its shapes once in the constructor and writes the text labels on
 * each Write call. The plan text and the list of rounds are fixed at construction, while marker
 * positions and the camera are read anew for every label.
 */
using System.Numerics;
using Vandor.Client;
using Vandor.Engine;
using Vandor.GameData;

namespace Vandor.Look;

/// <summary>Draws a zone's placed objects over its picture: shapes in the level, with names and numbers beside those that are
/// near.</summary>
sealed class LevelMarks
{
    /// <summary>
    /// Greatest distance from the camera, in world units, at which a label is still written.
    /// </summary>
    const float Readable = 90;
    const int FontSize = 13;

    readonly SceneObject _root;
    readonly RoundVolume[] _rounds;
    readonly Camera _camera;
    readonly FontManager _font;
    readonly string _plan;

    public LevelMarks(string zone, Camera camera, List<SceneObject> bodies)
    {
        // Comes before Markers.Place, whose label function looks up names in EntityTable.
        GExcelTableMgr.LoadAllDataTableImmediately();
        var path = Path.Combine(Resources.ContentFolder, "server", "zone_" + zone);
        if (!File.Exists(path))
            throw new FileNotFoundException($"there is no zone {zone}: write its number, or NUMBER_DIFFICULTY for a dungeon");
        var placement = Placement.Read(File.ReadAllBytes(path), "zone_" + zone);
        _camera = camera;
        // Labels a marker with the last part of its entity name, so "A_B_C" gives "C"; an unknown
        // id gives an empty label.
        _root = Markers.Place(placement, static id => (GExcelTableMgr.EntityTable.TryGetData(id)?.Name ?? "").Split('_')[^1]);
        Gizmos.LineWidth = 0.06f;
        Gizmos.Draw(_root);
        bodies.ForEach(Gizmos.Draw);
        _rounds = [.. bodies.SelectMany(body => body.GetAllInChildren<RoundVolume>())];
        _font = new SceneObject("font").Add<FontManager>();
        _font.SetAlign(HAlign.Left, VAlign.Top);
        // Keep this order: Reset, one Take per marker, and only then the Free calls below, which
        // depend on the numbers taken.
        DisposeID.Reset();
        foreach (var marker in _root.GetAllInChildren<DisposeBase>())
            DisposeID.Take((eEntityType)marker.EntityType, marker.DisposeID);
        _plan =
            string.Join('\n', InGameMode_Dungeon.Read(placement).Missions)
            + $"\nnext free numbers: NPCs {DisposeID.Free(eEntityType.NPC)}, monsters {DisposeID.Free(eEntityType.Monster)}, triggers {DisposeID.Free(eEntityType.Trigger)}";
    }

    public void Write()
    {
        _font.DrawText(FontManager.NonmalFont, _plan.Trim(), new(12, 12, 900, 700), Color.White, FontSize);
        foreach (var marker in _root.GetAllInChildren<DisposeBase>())
            Name(marker, marker.Title);
        foreach (var round in _rounds)
            Name(round, round.RoundNameToTrigger);
    }

    void Name(Component marker, string title)
    {
        var place = marker.Transform.Position + new Vector3(0, 1.4f, 0);
        var screen = _camera.WorldToScreen(place);
        // Skips points without positive depth. The text's vertical position is flipped: at height
        // 1080, a screen.Y of 1000 becomes 80.
        if (screen.Z > 0 && Vector3.Distance(place, _camera.Transform.Position) < Readable)
            _font.DrawText(
                FontManager.NonmalFont,
                title,
                new(screen.X, Runtime.Platform.Height - screen.Y, 400, 60),
                new Color(1, 1, 0.7f, 1),
                FontSize
            );
    }
}
