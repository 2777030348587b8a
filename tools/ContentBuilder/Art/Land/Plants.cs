/*
 * Builds plants from simple triangles and tubes, written into meshes that the caller owns and
 * shares among many plants. Grow picks the builder for a kind of tree and, if there is a mesh for
 * it, adds a simple twin for the distance. Crown joins the two layers of foliage: a closed clump
 * in one mesh and loose frills in another. The shapes remember their paint, so a colour has to be
 * set before the parts that use it. Variety comes from one shared Random, and adding or removing a
 * single draw changes the plants built after it.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

enum Tree
{
    Oak,
    Birch,
    Fir,
    Willow,
    Dead,
    Crooked,
}

/// <summary>Builds trees and small plants. The alpha of leaves says how far the wind may move them.</summary>
/// <param name="wood">Mesh for parts that don't move.</param>
/// <param name="leaves">Mesh for parts that sway.</param>
/// <param name="fine">Mesh for swaying parts that are only drawn from near.</param>
/// <param name="far">Mesh for the simple trees that replace whole ones in the distance.</param>
sealed class Plants(Shape wood, Shape leaves, Shape fine, Random random, Shape? far = null)
{
    /// <summary>
    /// A draw of 0.5 between 2 and 4 gives 3. Each call uses up one value of the shared Random.
    /// </summary>
    float Next(float from, float to) => from + random.NextSingle() * (to - from);

    /// <summary>
    /// The angle is in radians and starts at X, turning towards Z. Levels uses degrees that start
    /// at Z, so angles can't be passed between them unchanged. Only the distance is scaled by
    /// "away"; "up" is taken as it is.
    /// </summary>
    Vector3 Round(float angle, float away, float up) => new(MathF.Cos(angle) * away, up, MathF.Sin(angle) * away);

    /// <summary>
    /// One draw mixes the whole colour, so the result lies on the line between the two, and a plant
    /// that calls this once has a single tone.
    /// </summary>
    Color Tone(string dark, string light) => Color.Lerp(C(dark), C(light), random.NextSingle());

    public void Grow(Tree kind, Vector3 at, float size)
    {
        // The public builders call Home on the shapes they write to. Crown, Trunk and Bough don't,
        // and rely on their caller for it.
        wood.Home();
        leaves.Home();
        fine.Home();
        // Distant draws from the same Random, so the same seed grows other trees when there is no
        // mesh for the distance.
        if (far is not null)
            Distant(far, at, size, kind);
        switch (kind)
        {
            case Tree.Oak:
                Oak(at, size);
                break;
            case Tree.Birch:
                Birch(at, size);
                break;
            case Tree.Fir:
                Fir(at, size);
                break;
            case Tree.Willow:
                Willow(at, size);
                break;
            case Tree.Dead:
                wood.With(Tone("6e655a", "8d8474"));
                // The foot starts 0.3 below the ground, as with the other trees, so that no gap
                // shows on a slope. Three levels of forks make 31 tubes: 1 + 3 + 9 + 18.
                Bough(at - new Vector3(0, 0.3f, 0), new Vector3(Next(-0.2f, 0.2f), 1, Next(-0.2f, 0.2f)), 2.3f * size, 0.26f * size, 3);
                break;
            case Tree.Crooked:
                Crooked(at, size);
                break;
        }
    }

    void Crown(Vector3 center, Vector3 radius, Vector3 heart, float loose, int frills, float leaf)
    {
        leaves.Clump(center, radius, heart, loose, random);
        // The frills take the paint that the leaves have at this moment, so the caller sets only
        // the colour of the leaves, and must do so first. They are looser than the clump, which
        // breaks up its smooth outline from near.
        fine.With(leaves.Paint).Frills(center, radius, heart, frills, leaf, loose + 0.2f, random);
    }

    /// <summary>
    /// Widens towards the ground: a radius of 0.32 gives 0.48 at the foot, 0.32 at 14% of the
    /// height and 0.18 at the top. The ends stay open, as they are hidden in the ground and in the
    /// crown.
    /// </summary>
    void Trunk(Vector3 foot, Vector3 top, float radius, int sides = 6) =>
        wood.Tube(foot, top, [(0, radius * 1.5f), (0.14f, radius), (1, radius * 0.55f)], sides, closed: false);

    /// <summary>A broad, low tree with visible boughs.</summary>
    void Oak(Vector3 at, float size)
    {
        var top = at + new Vector3(Next(-0.3f, 0.3f), 2.3f, Next(-0.3f, 0.3f)) * size;
        // Handed to all clumps of the tree, so that they are formed round one common middle
        // instead of each round its own.
        var heart = at + new Vector3(0, 3 * size, 0);
        wood.With(Tone("5d4936", "6f5a44"));
        Trunk(at - new Vector3(0, 0.3f, 0), top, 0.32f * size);
        leaves.With(Tone("476f38", "74924a"));
        // The main clump sits 1.75 above the top of the trunk, about 4 sizes above the ground. The
        // smaller ones below are set round it.
        Crown(top + new Vector3(0, 1.75f, 0) * size, new Vector3(1.65f, 1.15f, 1.65f) * size, heart, 0.4f, 26, 0.34f * size);
        var turn = Next(0, 6);
        // Five steps of 1.26 radians make a full circle, and the random part keeps it from looking
        // regular.
        for (var i = 0; i < 5; i++)
        {
            var center = top + Round(turn + i * 1.26f + Next(-0.2f, 0.2f), Next(1.35f, 1.75f), Next(0.35f, 1.15f)) * size;
            // Only clumps 0, 2 and 4 get a visible bough. It starts a little below the top of the
            // trunk, so that its open end is inside the wood.
            if (i % 2 == 0)
                wood.Tube(top - new Vector3(0, 0.4f * size, 0), center, [(0, 0.15f * size), (1, 0.06f * size)], 4, closed: false);
            Crown(center, new Vector3(1.25f, 0.85f, 1.25f) * size * Next(0.85f, 1.1f), heart, 0.45f, 20, 0.32f * size);
        }
    }

    /// <summary>A slender tree with light bark.</summary>
    void Birch(Vector3 at, float size)
    {
        var top = at + new Vector3(Next(-0.5f, 0.5f), 5.2f, Next(-0.5f, 0.5f)) * size;
        wood.With(C("d9d6c8"));
        Trunk(at - new Vector3(0, 0.3f, 0), top, 0.15f * size, 5);
        wood.With(C("4a463f"));
        for (var i = 0; i < 5; i++)
        {
            // The marks climb from 10% to 58% of the trunk. Their angle comes from the tree's
            // position, so neighbours differ without a draw from Random.
            var (place, a) = (Vector3.Lerp(at, top, 0.1f + i * 0.12f), i * 2.1f + at.X);
            // About the radius of the trunk, 0.15, so that the marks sit on the bark.
            var side = Round(a, 0.155f * size, 0);
            // Swapping X and Z and changing one sign turns "side" by a right angle, so the mark
            // runs along the bark: a flat, dark triangle.
            wood.Leaf(
                place + side - new Vector3(side.Z, 0.02f, -side.X) * 0.7f,
                place + side + new Vector3(side.Z, 0.05f, -side.X) * 0.7f,
                place + side * 1.02f + new Vector3(0, 0.12f, 0),
                side,
                1,
                1,
                0
            );
        }
        leaves.With(Tone("7c9a4a", "9aa852"));
        var heart = Vector3.Lerp(at, top, 0.75f);
        for (var i = 0; i < 5; i++)
        {
            // The clumps wind upwards from half the height to just past the top, at 1.04. A step
            // of 2.4 radians keeps one from standing right above the last, and the distance
            // shrinks from 0.55 to 0.23, which makes the crown pointed.
            var center = Vector3.Lerp(at, top, 0.5f + i * 0.135f) + Round(i * 2.4f + at.Z, (0.55f - i * 0.08f) * size, 0);
            Crown(center, new Vector3(0.85f - i * 0.09f, 0.8f, 0.85f - i * 0.09f) * size, heart, 0.6f, 15, 0.25f * size);
        }
    }

    /// <summary>A fir: tiers of hanging branches, each in the shade of the one above.</summary>
    void Fir(Vector3 at, float size)
    {
        var (high, tiers) = (Next(6.4f, 8.2f) * size, 6);
        wood.With(C("54412f"));
        // The trunk ends at 40% of the height, since the tiers cover the rest.
        Trunk(at - new Vector3(0, 0.3f, 0), at + new Vector3(0, high * 0.4f, 0), 0.2f * size, 5);
        leaves.With(Tone("2f5a3a", "4a7440"));
        for (var i = 0; i < tiers; i++)
        {
            // From one tier to the next the rim rises by 0.145 of the height, while a tier is
            // 0.235 high, so they overlap and hide the inside. The width falls from 1.85 at the
            // bottom to 0.45 at the top.
            var (up, wide) = (high * (0.13f + 0.145f * i), (1.85f - i * 0.28f) * size * Next(0.92f, 1.08f));
            var (tip, points, turn) = (at + new Vector3(0, up + high * 0.235f, 0), 7, Next(0, 3));
            // The tip of a tier is darker than its rim, which gives the shade of the tier above.
            // Higher tiers get lighter.
            var middle = leaves.Corner(tip, Vector3.UnitY, 0.62f + i * 0.06f, 0.1f);
            // The corners of the rim must follow the tip directly in the mesh. Adding anything to
            // the leaves in between would shift the numbers that Join uses.
            var first = middle + 1;
            for (var p = 0; p < points * 2; p++)
            {
                // Even corners are the tips of branches: they reach further out and hang 0.16
                // lower. Odd ones lie at two thirds of the width and 0.14 higher, so the rim
                // becomes a star with seven points.
                var (outer, a) = (p % 2 == 0, turn + MathF.PI * p / points);
                var reach = outer ? wide * Next(0.9f, 1.1f) : wide * 0.66f;
                leaves.Corner(
                    at + Round(a, reach, up - (outer ? 0.16f * size : -0.14f * size)),
                    Round(a, 1, 0.7f),
                    outer ? 1.16f : 0.72f,
                    outer ? 0.3f : 0.15f
                );
            }
            for (var p = 0; p < points * 2; p++)
                leaves.Join(middle, first + p, first + (p + 1) % (points * 2));
        }
    }

    /// <summary>A willow, whose twigs hang down to the water.</summary>
    void Willow(Vector3 at, float size)
    {
        var top = at + new Vector3(Next(-0.6f, 0.6f), 2.7f, Next(-0.6f, 0.6f)) * size;
        var heart = top;
        wood.With(C("6a5a44"));
        Trunk(at - new Vector3(0, 0.3f, 0), top, 0.34f * size);
        leaves.With(Tone("69864a", "82964e"));
        Crown(top + new Vector3(0, 0.9f, 0) * size, new Vector3(2, 1, 2) * size, heart, 0.4f, 14, 0.4f * size);
        // Four clumps a quarter turn apart, turned by the tree's position, widen the crown to all
        // sides.
        for (var i = 0; i < 4; i++)
            Crown(
                top + Round(i * 1.57f + at.X, 1.3f * size, 0.35f * size),
                new Vector3(1.1f, 0.8f, 1.1f) * size,
                heart,
                0.5f,
                8,
                0.4f * size
            );
        // 34 steps of 0.74 radians go round the tree four times, at random distances, so the twigs
        // form a loose curtain and not a single ring.
        for (var i = 0; i < 34; i++)
        {
            var (a, away, long_) = (i * 0.74f, Next(1.5f, 2.4f) * size, Next(1.5f, 2.8f) * size);
            // "side" is half the twig's width, at a right angle to its direction from the trunk.
            var (place, side) = (top + Round(a, away, 0.5f * size), Round(a + 1.57f, 0.17f * size, 0));
            // A single triangle, broad above and pointed below. It starts 3.2 sizes above the
            // ground and is at most 2.8 long, so it ends at least 0.4 above the foot of the tree.
            fine.With(leaves.Paint)
                .Leaf(place - side, place + side, place + Round(a, 0.35f * size, -long_), Round(a, 1, 0.5f), 0.82f, 1.12f, 0.95f);
        }
    }

    /// <summary>A bare branch that forks again and again.</summary>
    void Bough(Vector3 from, Vector3 way, float length, float radius, int parts)
    {
        // The direction is brought to length 1 here, so callers may pass one of any length but
        // zero.
        var to = from + Maths.Unit(way) * length;
        // The thin last two levels get three sides instead of five, because they are the most
        // numerous.
        wood.Tube(from, to, [(0, radius), (1, radius * 0.55f)], parts > 1 ? 5 : 3, closed: false);
        // Tested after drawing, so the last level still has its branch.
        if (parts == 0)
            return;
        var turn = Next(0, 6);
        // The first branch goes on from the tip, the others leave the side between 60% and 95%.
        // Their radius of 0.52 fits the parent's end of 0.55, so the joint doesn't bulge. The
        // level before the last forks in two, to save triangles.
        for (var i = 0; i < (parts == 1 ? 2 : 3); i++)
            Bough(
                Vector3.Lerp(from, to, i == 0 ? 0.98f : Next(0.6f, 0.95f)),
                Maths.Unit(way) * 0.8f + Round(turn + i * 2.1f, 0.85f, Next(-0.1f, 0.5f)),
                length * Next(0.52f, 0.7f),
                radius * 0.52f,
                parts - 1
            );
    }

    /// <summary>A crooked tree with flat, dark clumps of leaves and hanging moss.</summary>
    void Crooked(Vector3 at, float size)
    {
        var (place, way, radius) = (at - new Vector3(0, 0.3f, 0), new Vector3(Next(-0.5f, 0.5f), 1, Next(-0.5f, 0.5f)), 0.36f * size);
        var heart = at + new Vector3(0, 2.6f * size, 0);
        wood.With(Tone("3f3a36", "544a42"));
        leaves.With(Tone("3a5440", "5a6a3c"));
        // "place", "way" and "radius" are carried from piece to piece, so each piece of the trunk
        // starts where the last one ended.
        for (var i = 0; i < 4; i++)
        {
            var next = place + Maths.Unit(way) * Next(1.1f, 1.5f) * size;
            // The end is 0.74 times as thick as the start, and that becomes the next start, so the
            // pieces meet without a step. Only the first one widens at the foot.
            wood.Tube(place, next, [(0, radius * (i == 0 ? 1.5f : 1)), (1, radius * 0.74f)], 6, closed: false);
            (place, radius) = (next, radius * 0.74f);
            // Turns the lean round and makes it a little stronger, which gives the zigzag: a lean
            // of 0.4 becomes -0.44, plus up to 0.7 either way. This comes before the test below,
            // so that the first piece bends too.
            way = new Vector3(-way.X * 1.1f + Next(-0.7f, 0.7f), 0.75f, -way.Z * 1.1f + Next(-0.7f, 0.7f));
            // The lowest piece stays bare; the other three carry a branch with a pad of leaves.
            if (i == 0)
                continue;
            var pad = place + Round(Next(0, 6), Next(0.9f, 1.8f), Next(0.1f, 0.6f)) * size;
            wood.Tube(place, pad, [(0, radius * 0.6f), (1, radius * 0.2f)], 4, closed: false);
            Crown(pad, new Vector3(1.3f, 0.6f, 1.3f) * size, heart, 0.3f, 10, 0.45f * size);
            for (var m = 0; m < 5; m++)
            {
                // Five strands of moss start just under the pad and hang down as narrow triangles.
                var hang = pad + Round(Next(0, 6), Next(0.4f, 1.2f) * size, -0.25f * size);
                fine.With(leaves.Paint)
                    .Leaf(
                        hang - new Vector3(0.1f, 0, 0.06f) * size,
                        hang + new Vector3(0.1f, 0, 0.06f) * size,
                        hang - new Vector3(0, Next(0.6f, 1.5f) * size, 0),
                        Vector3.UnitY,
                        0.8f,
                        0.95f,
                        0.9f
                    );
            }
        }
        // After the loop "place" is the end of the trunk, so this crown covers its open top.
        Crown(place + new Vector3(0, 0.2f * size, 0), new Vector3(1.5f, 0.8f, 1.5f) * size, heart, 0.35f, 12, 0.45f * size);
    }

    public void Bush(Vector3 at, float size, Color green, Color? berries = null)
    {
        // The colour comes from the caller and isn't drawn, so bushes set with the same colour
        // match.
        leaves.Home().With(green);
        fine.Home();
        // Three clumps, 2.1 radians or a third of a circle apart and each a little higher than the
        // last, so the bush isn't a plain ball.
        for (var i = 0; i < 3; i++)
            Crown(
                at + Round(i * 2.1f + at.X, 0.4f * size, (0.3f + i * 0.08f) * size),
                new Vector3(0.62f, 0.5f, 0.62f) * size,
                at,
                0.25f,
                12,
                0.26f * size
            );
        if (berries is not { } paint)
            return;
        fine.With(paint);
        // Large bushes get berries by the square of the size, as their surface grows that way:
        // size 2 gives 64, each 1.8 times as large. Up to size 1.5 there are 14.
        var (amount, large) = size > 1.5f ? ((int)(16 * size * size), 1.8f) : (14, 1);
        for (var i = 0; i < amount; i++)
        {
            // Spread round the outer half of the bush, so that most of them show among the leaves.
            var place = at + Round(Next(0, 6.3f), Next(0.5f, 0.95f) * size, Next(0.3f, 0.85f) * size);
            fine.Leaf(
                place,
                place + new Vector3(0.09f, 0, 0.03f) * large,
                place + new Vector3(0.03f, 0.1f, -0.03f) * large,
                Vector3.UnitY,
                1,
                1.1f,
                0.25f
            );
        }
    }

    public void Fern(Vector3 at, float size)
    {
        fine.Home().With(Tone("4f7c3a", "7c9a48"));
        // Eight steps of 0.8 radians go just past a full circle, so the fronds spread evenly to
        // all sides.
        for (var i = 0; i < 8; i++)
        {
            var a = i * 0.8f + at.X;
            // The bend is higher than the tip, 0.42 against 0.24, so the frond rises and then
            // droops.
            var (bend, tip, side) = (
                at + Round(a, 0.42f, 0.42f) * size,
                at + Round(a, 0.95f, 0.24f) * size,
                Round(a + 1.57f, 0.12f * size, 0)
            );
            // A frond has four corners in a fixed order: root, both sides of the bend, tip. The
            // two triangles below share the edge across the bend, and count from this first
            // corner.
            var first = fine.Corner(at, Vector3.UnitY, 0.6f, 0);
            fine.Corner(bend - side, Vector3.UnitY, 0.95f, 0.3f);
            fine.Corner(bend + side, Vector3.UnitY, 1.05f, 0.3f);
            fine.Corner(tip, Vector3.UnitY, 1.25f, 0.5f);
            fine.Join(first, first + 1, first + 2);
            fine.Join(first + 1, first + 3, first + 2);
        }
    }

    /// <summary>
    /// The caps go to a mesh of the caller's choice, so they can have another material than the
    /// stalks.
    /// </summary>
    public void Mushrooms(Shape caps, Vector3 at, float size, Color paint)
    {
        fine.Home();
        caps.Home();
        for (var i = 0; i < 4; i++)
        {
            // The first one stands at the place itself, and each further one 0.13 further out on a
            // spiral.
            var (foot, high) = (at + Round(i * 1.9f + at.Z, i * 0.13f, 0) * size, Next(0.14f, 0.34f) * size);
            fine.With(C("d8ccb0"))
                .Tube(
                    foot - new Vector3(0, 0.05f, 0),
                    foot + new Vector3(0, high, 0),
                    [(0, 0.045f * size), (1, 0.035f * size)],
                    4,
                    closed: false
                );
            // The cap starts at 85% of the stalk's height, so it hides the open top. It narrows to
            // almost a point, which makes a lid unnecessary.
            caps.With(paint)
                .Tube(
                    foot + new Vector3(0, high * 0.85f, 0),
                    foot + new Vector3(0, high * 1.3f, 0),
                    [(0, 0.15f * size), (0.5f, 0.12f * size), (1, 0.01f)],
                    6,
                    closed: false
                );
        }
    }

    /// <summary>A blossom on its stalk. Many of them together look like a patch of colour.</summary>
    public void Flower(Vector3 at, float size, Color petals)
    {
        // The size scales the height of the stalk, but not its lean, so large flowers stand
        // straighter.
        var (top, turn) = (at + new Vector3(Next(-0.1f, 0.1f), Next(0.26f, 0.46f) * size, Next(-0.1f, 0.1f)), Next(0, 6));
        fine.Home()
            .With(C("5f8a40"))
            .Leaf(at - new Vector3(0.025f, 0, 0), at + new Vector3(0.025f, 0, 0), top, Vector3.UnitY, 0.8f, 1, 0.5f);
        fine.With(petals);
        for (var i = 0; i < 3; i++)
        {
            // Petals are a third of a circle apart and 1.25 radians wide, which leaves gaps
            // between them. Their outer corners lie 0.035 above the middle, so the blossom is a
            // shallow cup.
            var (a, b) = (Round(turn + i * 2.09f, 0.1f * size, 0.035f), Round(turn + i * 2.09f + 1.25f, 0.1f * size, 0.035f));
            fine.Leaf(top + a, top + b, top, Vector3.UnitY, 1.05f, 0.78f, 0.5f);
        }
    }

    public void Reeds(Vector3 at, float size)
    {
        fine.Home();
        for (var i = 0; i < 6; i++)
        {
            var (a, high) = (Next(0, 6.3f), Next(0.9f, 1.7f) * size);
            // The foot is 0.15 below the given place, so the blades come out of the ground or
            // water without a visible end.
            var foot = at + Round(a, 0.16f, -0.15f);
            fine.With(Tone("6f8a40", "a0a055"))
                .Leaf(foot, foot + Round(a + 1.2f, 0.07f, 0), foot + Round(a, 0.3f * size, high), Vector3.UnitY, 0.7f, 1.15f, 0.55f);
        }
        // About one clump in three gets a brown head on a level with the blades.
        if (random.Next(3) == 0)
            fine.Home()
                .With(C("6b4a2f"))
                .Tube(at + new Vector3(0, 1.05f * size, 0), at + new Vector3(0.03f, 1.42f * size, 0), [(0, 0.05f), (1, 0.045f)], 4);
    }

    public void Barley(Vector3 at, float size, bool flat)
    {
        fine.Home();
        // One direction for the whole clump, so that flattened stalks lie the same way. It is
        // drawn for standing barley too, and both forms use equally many draws, so "flat" doesn't
        // change the plants that follow.
        var lies = Next(0, 6.3f);
        for (var i = 0; i < 6; i++)
        {
            var (a, foot) = (i * 1.05f, at + Round(i * 1.05f, 0.2f, -0.04f));
            // A flattened stalk reaches 0.7 sideways and only 0.08 up. A standing one leans out by
            // 0.14 and is 0.62 to 0.85 high.
            var top = foot + (flat ? Round(lies + Next(-0.4f, 0.4f), 0.7f * size, 0.08f) : Round(a, 0.14f, Next(0.62f, 0.85f) * size));
            fine.With(Tone("c8a24a", "e0bc60")).Leaf(foot, foot + Round(a + 1.2f, 0.06f, 0), top, Vector3.UnitY, 0.7f, 1.1f, 0.3f);
            fine.With(Tone("e8c468", "f4dc90"))
                .Leaf(
                    top - new Vector3(0.05f, 0.1f, 0),
                    top + new Vector3(0.05f, -0.1f, 0),
                    top + Round(a, 0.1f, 0.14f),
                    Vector3.UnitY,
                    0.9f,
                    1.2f,
                    0.3f
                );
        }
    }

    public void Lilies(Vector3 at, float size)
    {
        fine.Home();
        for (var i = 0; i < 4; i++)
        {
            // The first leaf lies in the middle and the others round it. Each is 0.004 higher than
            // the last, so that overlapping leaves don't flicker.
            var (center, radius, turn) = (
                at + Round(i * 1.7f + at.X, i == 0 ? 0 : Next(0.5f, 0.9f), 0.025f + i * 0.004f),
                Next(0.24f, 0.42f) * size,
                Next(0, 6)
            );
            fine.With(Tone("4f8a4a", "86a850"));
            var first = fine.Corner(center, Vector3.UnitY, 0.85f);
            // Eight corners, but only seven triangles: the last corner is at 5.74 radians, and the
            // rest of the circle stays open as the notch of a lily leaf. So the loop below has no
            // remainder that would close it, unlike the one for firs.
            for (var s = 0; s <= 7; s++)
                fine.Corner(center + Round(turn + s * 0.82f, radius, 0), Vector3.UnitY, 1.1f);
            for (var s = 0; s < 7; s++)
                fine.Join(first, first + 1 + s, first + 2 + s);
        }
        // About half of the groups stay without a blossom.
        if (random.Next(2) == 0)
            return;
        fine.With(Tone("f6e8f0", "f0a8c4"));
        for (var i = 0; i < 7; i++)
            fine.Leaf(
                at + Round(i * 0.9f, 0.02f, 0.05f),
                at + Round(i * 0.9f + 0.7f, 0.07f, 0.06f),
                at + Round(i * 0.9f + 0.35f, 0.17f, 0.17f),
                Vector3.UnitY,
                0.85f,
                1.1f,
                0
            );
    }

    public void Log(Vector3 at, float size, float yaw)
    {
        // Half the length of the log, which is 3 sizes long. The yaw is in radians from X, as in
        // Round. The small rise lifts one end, so the log doesn't lie perfectly level.
        var way = Round(yaw, 1.5f * size, 0.06f);
        wood.Home()
            .With(C("65503b"))
            .Tube(at - way + new Vector3(0, 0.2f, 0), at + way + new Vector3(0, 0.2f, 0), [(0, 0.31f * size), (1, 0.25f * size)], 8);
        // The cut face: a lighter disc just beyond the thinner end, narrower than the log's 0.25
        // there, so that a rim of bark is left round it.
        wood.With(C("c2a67c"))
            .Tube(
                at + way * 1.02f + new Vector3(0, 0.2f, 0),
                at + way * 1.05f + new Vector3(0, 0.2f, 0),
                [(0, 0.19f * size), (1, 0.18f * size)],
                7
            );
        leaves
            .Home()
            .With(C("6a8a3c"))
            .Clump(at + new Vector3(0, 0.36f * size, 0) - way * 0.3f, new Vector3(0.5f, 0.14f, 0.42f) * size, at, 0, random, 6, 3);
    }

    /// <summary>
    /// The bark is an open tube up to 0.42 of the size. The lighter disc closes it and ends at
    /// 0.425, a little higher, so that the two surfaces don't lie in one plane.
    /// </summary>
    public void Stump(Vector3 at, float size) =>
        wood.Home()
            .With(C("5f4a36"))
            .Tube(
                at - new Vector3(0, 0.2f, 0),
                at + new Vector3(0, 0.42f * size, 0),
                [(0, 0.5f * size), (0.4f, 0.34f * size), (1, 0.32f * size)],
                8,
                closed: false
            )
            .With(C("c2a67c"))
            .Tube(at + new Vector3(0, 0.4f * size, 0), at + new Vector3(0, 0.425f * size, 0), [(0, 0.31f * size), (1, 0.31f * size)], 8);

    /// <summary>Thorny stems that arch over and root again where they touch the ground.</summary>
    public void Bramble(Vector3 at, float size, float yaw)
    {
        wood.Home();
        leaves.Home();
        fine.Home();
        for (var i = 0; i < 3; i++)
        {
            // The three stems differ by at most 0.7 radians from the yaw, so the bramble as a
            // whole arches one way and can be set across a path.
            var (a, high, wide) = (yaw + Next(-0.7f, 0.7f), Next(1.3f, 2.5f) * size, Next(1, 1.9f) * size);
            var (foot, side) = (at + Round(yaw, Next(-0.7f, 0.7f), -0.3f), Round(a + 1.57f, Next(-0.5f, 0.5f), 0));
            // "side" is added at the second point and taken away at the third, which twists the
            // arch. First and last point are both 0.3 below the given place, so the stem is rooted
            // at both ends.
            Vector3[] bow =
            [
                foot,
                foot + Round(a, wide * 0.3f, high) + side,
                foot + Round(a, wide * 0.95f, high * 0.8f) - side,
                foot + Round(a, wide * 1.5f, 0),
            ];
            wood.With(Tone("4a3540", "5f4a3c"));
            for (var part = 0; part < 3; part++)
            {
                // The radii go from 0.13 to 0.1, to 0.07, to 0.04, so a part starts as thick as
                // the one before it ends. They don't grow with the size.
                wood.Tube(bow[part], bow[part + 1], [(0, 0.13f - part * 0.03f), (1, 0.1f - part * 0.03f)], 4, closed: false);
                for (var thorn = 0; thorn < 3; thorn++)
                {
                    // Thorns sit at 20%, 50% and 80% of a part, which makes nine for a stem.
                    var place = Vector3.Lerp(bow[part], bow[part + 1], 0.2f + thorn * 0.3f);
                    fine.With(C("a8505c"))
                        .Leaf(
                            place - new Vector3(0.05f, 0.04f, 0),
                            place + new Vector3(0.05f, 0.04f, 0.03f),
                            place + new Vector3(Next(-0.35f, 0.35f), Next(0.05f, 0.35f), Next(-0.35f, 0.35f)),
                            Vector3.UnitY,
                            0.8f,
                            1.2f,
                            0
                        );
                }
            }
        }
        leaves.With(Tone("33482f", "4f5f34"));
        // Low leaves at the middle of the bramble hide where the stems leave the ground.
        Crown(at + new Vector3(0, 0.45f * size, 0), new Vector3(1, 0.65f, 1) * size, at, 0.1f, 14, 0.3f * size);
    }

    /// <summary>Glowing mushrooms, as high as a child.</summary>
    public void Glowcaps(Shape caps, Vector3 at, float size, Color shine)
    {
        wood.Home();
        caps.Home();
        for (var i = 0; i < 4; i++)
        {
            // The first mushroom is the tall one, 1.5 sizes high at the place itself. The others
            // are lower and stand further out by 0.42 sizes a step.
            var (foot, high) = (at + Round(i * 1.9f + at.X, i * 0.42f * size, -0.1f), (i == 0 ? 1.5f : Next(0.4f, 1)) * size);
            var top = foot + new Vector3(Next(-0.15f, 0.15f), high, Next(-0.15f, 0.15f));
            wood.With(C("a8b0a0")).Tube(foot, top, [(0, 0.1f * high), (0.5f, 0.06f * high), (1, 0.07f * high)], 5, closed: false);
            // The cap is measured by the height of its own stalk, so small ones keep the same
            // form. At a height of 1.5 its radius is 0.66, and it reaches from 0.15 below the top
            // to 0.39 above.
            caps.With(shine)
                .Tube(
                    top - new Vector3(0, 0.1f * high, 0),
                    top + new Vector3(0, 0.26f * high, 0),
                    [(0, 0.44f * high), (0.35f, 0.38f * high), (0.75f, 0.2f * high), (1, 0.01f)],
                    8,
                    closed: false
                );
        }
    }

    /// <summary>A boulder with moss on its upper sides.</summary>
    public void Boulder(Vector3 at, Vector3 radius, Color stone, Color? moss)
    {
        // Stone and moss share one seed, so the moss has the same bumps as the stone under it.
        var seed = random.Next(10000);
        wood.Home().With(stone).Rock(at, radius, seed);
        if (moss is { } green)
            wood.With(green).Rock(at + new Vector3(0, radius.Y * 0.24f, 0), radius * new Vector3(0.9f, 0.82f, 0.9f), seed);
    }

    /// <summary>A simple tree for the distance, with the outline and colours of its kind and very few vertices.</summary>
    public void Distant(Shape s, Vector3 at, float size, Tree kind)
    {
        // The colours are those of the whole trees, but drawn again, so a tree and its twin may
        // differ a little in tone.
        s.Home()
            .With(
                kind switch
                {
                    Tree.Fir => Tone("2f5a3a", "4a7440"),
                    Tree.Birch => Tone("7c9a4a", "9aa852"),
                    Tree.Crooked => Tone("3a5440", "5a6a3c"),
                    Tree.Dead => C("7d7468"),
                    Tree.Willow => Tone("69864a", "82964e"),
                    _ => Tone("476f38", "74924a"),
                }
            );
        // Firs and dead trees are made of pointed tiers and get no trunk; the other kinds are a
        // clump on a stem.
        if (kind is Tree.Fir or Tree.Dead)
        {
            var (high, wide, tiers) = kind == Tree.Fir ? (7.6f, 1.9f, 3) : (4.2f, 0.35f, 1);
            for (var tier = 0; tier < tiers; tier++)
            {
                // For a fir the tiers begin at 12%, 38% and 64% of the height and reach 1, 0.73
                // and 0.46 of the width.
                var (foot, reach) = (high * (0.12f + 0.26f * tier), wide * (1 - 0.27f * tier));
                // The last tier goes up to the full height, the others end 0.42 above their foot,
                // inside the next one. A dead tree has one tier, which is also the last, so it is
                // a single thin spike.
                var top = s.Corner(
                    at + new Vector3(0, (tier == tiers - 1 ? high : foot + high * 0.42f) * size, 0),
                    Vector3.UnitY,
                    0.66f + 0.12f * tier
                );
                // Six corners, 60 degrees apart. Odd ones lie further in and higher, so the rim
                // looks ragged, and adding the tier's number turns the tiers against each other.
                for (var i = 0; i < 6; i++)
                    s.Corner(
                        at + Round(i * 1.047f + at.X + tier, reach * (i % 2 == 0 ? 1 : 0.78f) * size, (foot + i % 2 * 0.4f) * size),
                        Round(i * 1.047f + at.X + tier, 1, 0.7f),
                        i % 2 == 0 ? 1.12f : 0.85f
                    );
                for (var i = 0; i < 6; i++)
                    s.Join(top, top + 1 + i, top + 1 + (i + 1) % 6);
            }
            return;
        }
        var (up, round) =
            kind == Tree.Birch ? (4.3f, new Vector3(1, 1.9f, 1))
            : kind == Tree.Crooked ? (3.8f, new Vector3(2.1f, 1.25f, 2.1f))
            : (3.4f, new Vector3(2.5f, 1.6f, 2.5f));
        // The lowest detail for the clump and no looseness, as only the outline counts from afar.
        s.Clump(at + new Vector3(0, up * size, 0), round * size, at, 0, random, 6, 3);
        // Three sides are enough here. The stem runs to the middle of the clump, which hides its
        // open end.
        s.With(C(kind == Tree.Birch ? "cfccbe" : "55463a"))
            .Tube(at - new Vector3(0, 0.3f, 0), at + new Vector3(0, up * size, 0), [(0, 0.3f * size), (1, 0.12f * size)], 3, closed: false);
    }
}
