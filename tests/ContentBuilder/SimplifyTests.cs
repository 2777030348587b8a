/*
 * Checks that Simplify makes two coarser forms of a flat grid without losing its outline or a thin
 * coloured line. The triangles of the coarse forms refer to the vertices of the full mesh, so
 * their area, colours and places are all looked up there.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder.Tests;

public class SimplifyTests
{
    [Fact]
    public void SimplifiedMeshesCoverTheSameAreaAndKeepThinEdges()
    {
        const int wide = 21;
        const uint White = uint.MaxValue,
            Red = 0xff0000ff;
        var mesh = new Mesh
        {
            Positions = new Vector3[wide * wide],
            Normals = new Vector3[wide * wide],
            Colors = new uint[wide * wide],
            TexturePlaces = new Vector2[wide * wide],
        };
        // The red line is a single column of vertices, at X 19, right beside the edge at 20. A
        // careless merge would swallow it or pull it aside.
        for (var i = 0; i < wide * wide; i++)
            (mesh.Positions[i], mesh.Normals[i], mesh.Colors[i]) = (
                new(i % wide, 0, i / wide),
                Vector3.UnitY,
                i % wide == wide - 2 ? Red : White
            );
        // Each square gives two triangles whose corners are ordered so that they face up. The last
        // column and row start no square, which leaves 20 * 20 * 2 = 800 triangles.
        mesh.Triangles =
        [
            .. Enumerable
                .Range(0, wide * wide)
                .Where(i => i % wide < wide - 1 && i / wide < wide - 1)
                .SelectMany(i => (int[])[i, i + wide, i + 1, i + 1, i + wide, i + wide + 1]),
        ];

        Simplify.Coarsen(mesh, 0.4f, 0.15f);

        static Vector3 Cross(Mesh mesh, int[] corners, int t) =>
            Vector3.Cross(
                mesh.Positions[corners[t + 1]] - mesh.Positions[corners[t]],
                mesh.Positions[corners[t + 2]] - mesh.Positions[corners[t]]
            ) / 2;
        // The Y part has a sign, so a triangle that faces down is subtracted.
        static float Area(Mesh mesh, int[] corners) => Enumerable.Range(0, corners.Length / 3).Sum(t => Cross(mesh, corners, t * 3).Y);
        Assert.Equal((wide - 1) * (wide - 1), Area(mesh, mesh.Triangles), 0.01f);
        Assert.Equal(2, mesh.Coarse.Length);
        // The limits lie a little above the requested 0.4 and 0.15, as the result needn't meet
        // them exactly: at most 360 and 160 of the 800 triangles.
        foreach (var (form, most) in mesh.Coarse.Zip([0.45f, 0.2f]))
        {
            Assert.InRange(form.Triangles.Length, 3, mesh.Triangles.Length * most);
            Assert.Equal((wide - 1) * (wide - 1), Area(mesh, form.Triangles), 0.01f);
            Assert.All(
                form.Triangles.Where(corner => mesh.Colors[corner] == Red),
                corner => Assert.Equal(wide - 2, mesh.Positions[corner].X)
            );
            // Without a red corner left, the check above would pass with nothing to look at.
            Assert.Contains(form.Triangles, corner => mesh.Colors[corner] == Red);
        }
        Assert.True(mesh.Coarse[1].Vertices < mesh.Coarse[0].Vertices);
    }
}
