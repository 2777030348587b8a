/*
 * Checks that faces of a Shape get a normal of full length even if they are pointed or tiny. All
 * corners lie in the plane Z = 0, so each normal must point along Z, to either side.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder.Tests;

public class ShapeTests
{
    /// <summary>A face without a normal is drawn black, or not at all.</summary>
    [Fact]
    public void PointedFacesHaveANormal()
    {
        Vector3 tip = new(0, 1, 0);
        var blade = new Shape();
        // The first two corners are the same, so the edge between them gives no direction.
        blade.Face(tip, tip, new(0.1f, 0, 0), new(-0.1f, 0, 0));
        blade.Face(new(0, 0, 0), new(0.002f, 0, 0), new(0, 0.002f, 0));
        // The sheet's width grows with v, so at v = 0 a whole row of points falls together in one
        // tip.
        blade.Sheet(2, 2, (u, v) => new((u - 0.5f) * v, -v, 0), static (_, _) => Color.White, static (_, _) => 0);
        Assert.All(blade.ToMesh("blade").Normals, static normal => Assert.Equal(1, MathF.Abs(normal.Z), 0.001f));
    }
}
