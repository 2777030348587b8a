using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder.Tests;

public class SimplifyTests
{
    [Fact]
    public void TheCoarseFormCoversTheSameGroundAndKeepsAThinHem()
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
        for (var i = 0; i < wide * wide; i++)
            (mesh.Positions[i], mesh.Normals[i], mesh.Colors[i]) = (
                new(i % wide, 0, i / wide),
                Vector3.UnitY,
                i % wide == wide - 2 ? Red : White
            );
        mesh.Triangles =
        [
            .. Enumerable
                .Range(0, wide * wide)
                .Where(i => i % wide < wide - 1 && i / wide < wide - 1)
                .SelectMany(i => (int[])[i, i + wide, i + 1, i + 1, i + wide, i + wide + 1]),
        ];

        Simplify.Coarsen(mesh, 0.4f);

        static Vector3 Cross(Mesh mesh, int[] corners, int t) =>
            Vector3.Cross(
                mesh.Positions[corners[t + 1]] - mesh.Positions[corners[t]],
                mesh.Positions[corners[t + 2]] - mesh.Positions[corners[t]]
            ) / 2;
        static float Area(Mesh mesh, int[] corners) => Enumerable.Range(0, corners.Length / 3).Sum(t => Cross(mesh, corners, t * 3).Y);
        Assert.InRange(mesh.Coarse.Length, 3, mesh.Triangles.Length * 0.45f);
        Assert.Equal((wide - 1) * (wide - 1), Area(mesh, mesh.Triangles), 0.01f);
        Assert.Equal((wide - 1) * (wide - 1), Area(mesh, mesh.Coarse), 0.01f);
        Assert.Equal(mesh.Coarse.Max() + 1, mesh.CoarseVertices);
        Assert.All(mesh.Coarse.Where(corner => mesh.Colors[corner] == Red), corner => Assert.Equal(wide - 2, mesh.Positions[corner].X));
        Assert.Contains(mesh.Coarse, corner => mesh.Colors[corner] == Red);
    }
}
