/*
 * Shades the same small scene of a wall and a floor twice with VertexAO.Dirt, once without lights
 * and once with a fire near the wall, and compares the green channel of the floor's vertices. Dirt
 * changes the colours of the meshes it gets, so the painted values are read before it runs and
 * each run has a scene of its own.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder.Tests;

public class VertexAOTests
{
    [Fact]
    public void GroundNearWallsIsDarkerUnlessAFireLightsIt()
    {
        static Mesh[] Place()
        {
            var s = new Shape().With(new Color(0.5f, 0.5f, 0.5f));
            s.Box(0, 0, 0, 4, 4, 0.4f);
            var floor = new Shape().With(new Color(0.5f, 0.5f, 0.5f));
            // The floor gets two triangles, at z 0.3 and z 6, so index 0 below is a corner near
            // the wall and index 3 one far from it.
            foreach (var away in (float[])[0.3f, 6])
                floor.Join(
                    floor.Corner(new(0, 0.02f, away), Vector3.UnitY),
                    floor.Corner(new(0.1f, 0.02f, away), Vector3.UnitY),
                    floor.Corner(new(0, 0.02f, away + 0.1f), Vector3.UnitY)
                );
            return [s.ToMesh("wall"), floor.ToMesh("floor")];
        }
        static uint[] Greens(Mesh mesh) => [.. mesh.Colors.Select(color => color >> 8 & 255)];
        var (dark, lit) = (Place(), Place());
        var painted = Greens(dark[1]);
        VertexAO.Dirt([dark], (_, _) => 0, [], VertexAO.Buildings);
        VertexAO.Dirt([lit], (_, _) => 0, [(new(0, 1, 0.8f), 3, Color.White)], VertexAO.Buildings);
        var (shade, shine) = (Greens(dark[1]), Greens(lit[1]));
        Assert.True(shade[0] < painted[0] * 0.85f, $"{shade[0]} of {painted[0]}");
        Assert.True(shade[3] > painted[3] * 0.95f, $"{shade[3]} of {painted[3]}");
        Assert.True(shine[0] > shade[0] + 20, $"{shine[0]} beside a fire, {shade[0]} without");
        Assert.Equal(shade[3], shine[3]);
    }
}
