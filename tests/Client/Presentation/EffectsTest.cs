/*
 * Checks visual effects by building them from scene objects and stepping frames: a volley of
 * projectiles that spreads and hits a wall, static meshes merged by material, and a ball thrown in
 * an arc. The volley and the ball are played twice, because their components are reused and must
 * not carry anything over from the previous run. The merging has no such cycle and is complete as
 * soon as CombineChildren is added.
 */
namespace Vandor.Client.Tests;

public class EffectsTest : ClientTest
{
    [Fact]
    public void AVolleyFansOutAndSplintersAtObstacles()
    {
        var volley = new SceneObject("volley");
        // The volley stays off while it is built, so its components start only once the arrows,
        // the impacts and the wall exist.
        volley.SetActive(false);
        volley.Transform.Euler = new(90, 0, 0);
        // SizeBottom 1 and SizeUp 4 are distances from the middle at the start and after Offset
        // 10, so an outer arrow drifts 0.3 per metre. At 19.16 metres it is 1 + 19.16 * 0.3 = 6.75
        // to the side, as checked at the end.
        var handler = volley.Add<GE_CompositeEffectHandler>();
        (handler.SizeBottom, handler.SizeUp, handler.Offset, handler.TargetDistance, handler.ShowProjectileEffect) = (1, 4, 10, 20, true);
        var arrows = new[] { -1f, 0, 1 }
            .Select(side =>
            {
                var arrow = new SceneObject("arrow", volley.Transform);
                arrow.Add<BoxCollider>().Size = new(0.1f, 0.1f, 2);
                var detector = arrow.Add<GE_CompositeEffectCollisionDetector>();
                (detector.m_fBottomRandPos, detector.m_fSpeed) = (side, 30);
                return arrow.Transform;
            })
            .ToArray();
        var impacts = arrows.Select(_ => new SceneObject("impact", volley.Transform).Add<ParticleSystem>()).ToArray();
        // Impacts must not play by themselves, or the checks below could not tell that a collision
        // started them.
        foreach (var impact in impacts)
            impact.PlayOnStart = false;
        // The wall stands in the middle, so the outer arrows pass it and only the centre one can
        // hit.
        var wall = new SceneObject("wall") { Layer = GLayers.BlockingVolume };
        wall.Transform.Position = new(0, 0, 10.5f);
        wall.Add<BoxCollider>();
        volley.SetActive(true);
        // The second flight must start from the beginning, without anything left of the first.
        for (var flight = 0; flight < 2; flight++)
        {
            handler.Reset();
            handler.EffectStart();
            Steps(18);
            // After 18 steps no arrow has reached the wall yet, so no impact may play, not even
            // one left from the first flight.
            Assert.Equal([false, false, false], impacts.Select(impact => impact.Playing));
            Steps(60);
            Assert.Equal([false, true, false], impacts.Select(impact => impact.HasParticles));
            Assert.Equal(9.5f, arrows[1].Position.Z, 0.01f);
            // The impact appears on the front face of the wall at 10, half a metre before its
            // centre at 10.5, and not at the centre of the arrow.
            Assert.Equal(10, impacts[1].Transform.Position.Z, 0.01f);
            // The first ten metres spread the arrows from 1 to 4 metres, and the next ten by as much again.
            Assert.Equal(0, Vector3.Distance(new(-6.75f, 0, 19.16f), arrows[0].Position), 0.05f);
        }
    }

    [Fact]
    public void StaticObjectsOfOneMaterialAreMergedAndLookTheSame()
    {
        var root = new SceneObject("place");
        // The offset of 100 shows whether the merged mesh keeps the parts at their places in the
        // world.
        root.Transform.Position = new(100, 0, 0);
        var (stone, cloth) = (new Material(), new Material());
        var parts = new[] { stone, cloth, stone }
            .Select(
                (material, i) =>
                {
                    var part = new SceneObject("part", root.Transform);
                    part.Transform.LocalPosition = new(0, 0, i);
                    // Parts that are switched off are merged, too.
                    part.SetActive(i < 2);
                    var renderer = part.Add<MeshRenderer>();
                    renderer.SharedMaterials = [material];
                    renderer.Mesh = new()
                    {
                        Positions = [new(0, 0, 0), new(1, 0, 0), new(0, 1, 0), new(1, 1, 0)],
                        Normals = [Vector3.UnitZ, Vector3.UnitZ, Vector3.UnitZ, Vector3.UnitZ],
                        Triangles = [0, 1, 2, 1, 3, 2],
                        // Only one of the meshes has a simpler form.
                        Coarse = i == 0 ? [CoarseForm.Of([0, 1, 2])] : [],
                    };
                    return part;
                }
            )
            .ToArray();
        root.Add<CombineChildren>();
        // The originals are switched off because the merged meshes are drawn in their place;
        // otherwise each part would appear twice.
        Assert.All(parts, part => Assert.False(part.Active));
        var merged = root.GetAllInChildren<MeshRenderer>();
        // There is one mesh for each material, in the order in which the materials first appear:
        // stone from parts 0 and 2, then cloth.
        Assert.Equal(["CombineMesh01", "CombineMesh02"], merged.Select(renderer => renderer.Owner.Name));
        Assert.Equal([stone, cloth], merged.Select(renderer => renderer.SharedMaterials[0]));
        var mesh = merged[0].Mesh;
        // The second stone part follows the four vertices of the first, so its indices grow by 4:
        // 1, 3, 2 becomes 5, 7, 6.
        Assert.Equal([0, 1, 2, 1, 3, 2, 4, 5, 6, 5, 7, 6], mesh.Triangles);
        // At the coarser level, part 0 gives its single simple triangle. Part 2 has no simpler
        // form and gives its full triangles, or it would vanish from afar.
        Assert.Equal([0, 1, 2, 4, 5, 6, 5, 7, 6], mesh.TrianglesOf(1));
        // Vertex 7 is the last corner (1, 1, 0) of part 2, moved by 2 along Z and by the root's
        // 100 along X.
        Assert.Equal(new Vector3(101, 1, 2), Vector3.Transform(mesh.Positions[7], merged[0].Transform.World));
    }

    [Fact]
    public void ProjectilesInAnArcStartAgainAtTheirEffect()
    {
        var effect = new SceneObject("effect");
        var core = effect.Add<FXTimeDelete>();
        (core.FXTime, core.checkUpdateTime) = (1, true);
        var ball = new SceneObject("ball", effect.Transform);
        ball.Transform.LocalPosition = new(0, 1, 0);
        (ball.Add<FX_MoveArcBall>().arcHeightMin, ball.Get<FX_MoveArcBall>().arcHeightMax) = (2, 2);
        foreach (var place in (Vector3[])[new(5, 0, 0), new(-20, 0, 8)])
        {
            // The effect moves before each replay, so a ball that remembered its first starting
            // point would fail the next check.
            effect.Transform.Position = place;
            core.ResetAndPlay();
            Assert.Equal(place + new Vector3(0, 1, 0), ball.Transform.Position);
            Steps(29);
            // Both arc limits are 2 and the ball starts at height 1, so its peak is 3, reached
            // about halfway through the flight.
            Assert.InRange(ball.Transform.Position.Y, 2.9f, 3.01f);
            Steps(29);
            // Without a target, the ball lands five metres ahead.
            Assert.Equal(0, Vector3.Distance(place + new Vector3(0, 1, 5), ball.Transform.Position), 0.01f);
        }
    }
}
