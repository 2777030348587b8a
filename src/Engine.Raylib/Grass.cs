/*
 * Grows grass as one triangle per blade, in patches that are built only when they come into view.
 * Begin must run before each frame's Draw calls, since it resets the count of patches grown. Draw
 * splits a ground mesh once, remembers its patches, and for each one decides whether to drop,
 * skip, grow or draw it. Grow scatters the blades by the paint's alpha and shuffles them, so that
 * Draw can thin out a patch just by drawing fewer triangles.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Vandor.Engine.Window;

/// <summary>Blades of grass around the camera. Their colour and density come from the ground's texture; its alpha is the density.</summary>
sealed class Grass
{
    /// <summary>
    /// Side is the patch size aimed for, and PerMetre the number of places tried per square metre,
    /// before the paint's density rejects some.
    /// </summary>
    const float Side = 12.5f,
        Farthest = 38,
        PerMetre = 26;
    const int NewInFrame = 2;

    sealed class Patch(Bounds box)
    {
        public readonly Bounds Box = box;
        public GpuMesh? Blades;
        /// <summary>
        /// -1 means not grown yet; 0 means grown without any blades, so that Draw doesn't try
        /// again.
        /// </summary>
        public int Count = -1;
    }

    /// <summary>
    /// The weak keys let a ground mesh be collected, and its patches with it.
    /// </summary>
    readonly ConditionalWeakTable<Mesh, Patch[]> _patches = new();
    int _grown;

    public void Begin() => _grown = 0;

    /// <summary>
    /// A LodBias of 1 gives 0.675 * 38 = 25.65; from 2 upwards it is the full 38.
    /// </summary>
    static float Reach => Farthest * Math.Clamp(0.35f + Quality.Now.LodBias * 0.325f, 0.4f, 1);

    /// <summary>Draws the grass on one piece of ground, with fewer blades at larger distances.</summary>
    public void Draw(Mesh ground, Texture paint, Vector3 eye, Func<Bounds, bool> sees)
    {
        if (Away(ground.Bounds, eye) > Reach)
            return;
        if (!_patches.TryGetValue(ground, out var patches))
            _patches.Add(ground, patches = Split(ground.Bounds));
        foreach (var patch in patches)
        {
            var away = Away(patch.Box, eye);
            // Blades are kept between one and one and a half times the reach, so that moving back
            // and forth at the edge doesn't regrow them.
            if (away > Reach * 1.5f)
            {
                (patch.Blades, patch.Count) = (null, -1);
                continue;
            }
            if (away > Reach || !sees(patch.Box))
                continue;
            if (patch.Count < 0)
            {
                // Growing is spread over several frames. A patch left out keeps its count of -1
                // and gets another chance in a later Draw.
                if (_grown == NewInFrame)
                    continue;
                _grown++;
                Grow(patch, ground, paint);
            }
            // At half the reach, share is 0.65 and its square 0.42, so 422 of 1000 blades are
            // drawn. Rounding before multiplying by 3 keeps triangles whole.
            var share = Math.Clamp(1.15f - away / Reach, 0, 1);
            patch.Blades?.Draw((int)(patch.Count * share * share) * 3);
        }
    }

    /// <summary>
    /// Distance to the nearest point of the box, which is 0 inside it.
    /// </summary>
    public static float Away(Bounds box, Vector3 eye) => Vector3.Max(Vector3.Abs(eye - box.Center) - box.Extents, Vector3.Zero).Length();

    static Patch[] Split(Bounds whole)
    {
        var (low, size) = (whole.Min, whole.Extents * 2);
        // A ground 30 wide gives 2.4, so 2 patches of 15, centred 7.5 and 22.5 from its low edge.
        var (wide, deep) = (Math.Max(1, (int)MathF.Round(size.X / Side)), Math.Max(1, (int)MathF.Round(size.Z / Side)));
        // The extra height makes room for the blades, which grow to less than 0.46.
        var half = new Vector3(size.X / wide / 2, whole.Extents.Y + 0.5f, size.Z / deep / 2);
        return
        [
            .. Enumerable
                .Range(0, wide * deep)
                .Select(i => new Patch(
                    new(new(low.X + (i % wide * 2 + 1) * half.X, whole.Center.Y, low.Z + (i / wide * 2 + 1) * half.Z), half)
                )),
        ];
    }

    static void Grow(Patch patch, Mesh ground, Texture paint)
    {
        // The seed depends only on the patch's place, so a patch that is dropped and grown again
        // gets the same blades.
        var random = new Random((int)(patch.Box.Center.X * 31 + patch.Box.Center.Z));
        var blades = new List<(Vector3 Foot, uint Paint, float Thick)>();
        for (var i = 0; i < ground.Triangles.Length; i += 3)
        {
            var (a, b, c) = (ground.Triangles[i], ground.Triangles[i + 1], ground.Triangles[i + 2]);
            var (p, q, r) = (ground.Positions[a], ground.Positions[b], ground.Positions[c]);
            // A triangle belongs to a patch by its middle and isn't cut at the border, so some
            // blades may stand slightly outside the box.
            var middle = (p + q + r) / 3 - patch.Box.Center;
            if (MathF.Abs(middle.X) > patch.Box.Extents.X || MathF.Abs(middle.Z) > patch.Box.Extents.Z)
                continue;
            var amount = Vector3.Cross(q - p, r - p).Length() / 2 * PerMetre;
            for (var n = 0; n < amount; n++)
            {
                var (u, v) = (random.NextSingle(), random.NextSingle());
                // Folds the square of random pairs onto the triangle, keeping the spread even:
                // (0.8, 0.6) becomes (0.2, 0.4).
                if (u + v > 1)
                    (u, v) = (1 - u, 1 - v);
                var place =
                    ground.TexturePlaces[a]
                    + (ground.TexturePlaces[b] - ground.TexturePlaces[a]) * u
                    + (ground.TexturePlaces[c] - ground.TexturePlaces[a]) * v;
                var at =
                    (
                        Math.Clamp((int)(place.Y * paint.Height), 0, paint.Height - 1) * paint.Width
                        + Math.Clamp((int)(place.X * paint.Width), 0, paint.Width - 1)
                    ) * 4;
                var thick = paint.Pixels[at + 3] / 255f;
                // A density below about 0.07 never grows a blade, 0.5 does in 47% of tries, and 1
                // always does.
                if (random.NextSingle() < thick * 1.1f - 0.08f)
                    blades.Add((p + (q - p) * u + (r - p) * v, BitConverter.ToUInt32(paint.Pixels, at), thick));
            }
        }
        patch.Count = blades.Count;
        if (blades.Count == 0)
            return;
        // Shuffle the blades: when only the first ones are drawn, they are still spread over the whole patch.
        random.Shuffle(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(blades));
        // Blades share no vertices, and blade i owns corners 3i to 3i + 2, as drawing only the
        // first blades requires.
        var mesh = new Mesh
        {
            Positions = new Vector3[blades.Count * 3],
            Normals = new Vector3[blades.Count * 3],
            Colors = new uint[blades.Count * 3],
            Triangles = new int[blades.Count * 3],
        };
        for (var i = 0; i < blades.Count; i++)
        {
            var (foot, color, thick) = blades[i];
            var (sine, cosine) = MathF.SinCos(random.NextSingle() * MathF.Tau);
            var high = (0.13f + 0.25f * random.NextSingle()) * (0.45f + 0.75f * thick);
            var side = new Vector3(cosine, 0, sine) * (0.028f + 0.02f * random.NextSingle());
            // The tip leans at a right angle to the blade's width, by 0.45 of its height.
            var tip = foot + new Vector3(-sine * high * 0.45f, high, cosine * high * 0.45f);
            var light = 1.1f + random.NextSingle() * 0.3f;
            for (var corner = 0; corner < 3; corner++)
            {
                mesh.Positions[i * 3 + corner] =
                    corner == 0 ? foot - side
                    : corner == 1 ? foot + side
                    : tip;
                mesh.Normals[i * 3 + corner] = Vector3.UnitY;
                mesh.Colors[i * 3 + corner] = corner == 2 ? Lit(color, light, 0x60) : Lit(color, 0.8f, 0xff);
                mesh.Triangles[i * 3 + corner] = i * 3 + corner;
            }
        }
        patch.Blades = new GpuMesh(mesh, moves: false, isWhole: true);
    }

    // Alpha tells the shader how firm a vertex is: the wind doesn't move one with 255.
    static uint Lit(uint color, float light, uint firm)
    {
        // The limit of 255 keeps a brightened channel from spilling into the next: 200 * 1.4 = 280
        // becomes 255.
        static uint Part(uint color, int shift, float light) => (uint)Math.Min(255, (color >> shift & 255) * light) << shift;
        return Part(color, 0, light) | Part(color, 8, light) | Part(color, 16, light * 0.92f) | firm << 24;
    }
}
