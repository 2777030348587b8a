/*
 * Stores walkable ground as one bit per cell, row by row from the lowest corner. Pack rasterises
 * triangles into these bits behind a header of corner, columns and rows, and Read restores a grid
 * from the same layout. Callers turn a position into a cell with SquareOf and test it with IsFree.
 */
using System.Numerics;

namespace Vandor.GameData;

/// <summary>Grid of the walkable ground in a zone, in cells of half a metre, for code that has no navigation mesh.</summary>
public sealed class FreeGround(Vector2 corner, int columns, int rows, byte[] bits)
{
    public const float Cell = 0.5f;
    const int Most = 4096;

    public int Columns { get; } = columns;
    public int Rows { get; } = rows;

    /// <summary>
    /// Floor keeps places below the corner negative, where a plain cast would move them into cell
    /// 0: with a corner at 10, 11.3 gives 2 and 9.9 gives -1.
    /// </summary>
    public (int X, int Y) SquareOf(Vector2 place) =>
        ((int)MathF.Floor((place.X - corner.X) / Cell), (int)MathF.Floor((place.Y - corner.Y) / Cell));

    public Vector2 MiddleOf(int x, int y) => corner + new Vector2(x + 0.5f, y + 0.5f) * Cell;

    /// <summary>
    /// The casts to uint turn negative indices into huge ones, so one comparison checks both
    /// bounds. With 10 columns, cell (3, 2) has index 23, which is bit 7 of byte 2.
    /// </summary>
    public bool IsFree(int x, int y) =>
        (uint)x < (uint)Columns && (uint)y < (uint)Rows && (bits[(y * Columns + x) >> 3] >> ((y * Columns + x) & 7) & 1) != 0;

    /// <summary>Creates the grid's data from the walkable triangles, given by three corners each.</summary>
    public static byte[] Pack(IReadOnlyList<Vector2> corners)
    {
        var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var point in corners)
            (low, high) = (Vector2.Min(low, point), Vector2.Max(high, point));
        var (columns, rows) = ((int)MathF.Ceiling((high.X - low.X) / Cell), (int)MathF.Ceiling((high.Y - low.Y) / Cell));
        var bits = new byte[(columns * rows + 7) / 8];
        for (var i = 0; i < corners.Count; i += 3)
        {
            var (a, b, c) = ((corners[i] - low) / Cell, (corners[i + 1] - low) / Cell, (corners[i + 2] - low) / Cell);
            var (from, to) = (Vector2.Min(a, Vector2.Min(b, c)), Vector2.Max(a, Vector2.Max(b, c)));
            // A corner on the upper edge would give an index one past the last cell, hence the
            // Min.
            for (var y = (int)from.Y; y <= Math.Min(rows - 1, (int)to.Y); y++)
            for (var x = (int)from.X; x <= Math.Min(columns - 1, (int)to.X); x++)
            {
                var middle = new Vector2(x + 0.5f, y + 0.5f);
                // A cell is free if its middle is on the same side of all three edges, whichever
                // way the triangle winds. A middle exactly on an edge counts too.
                var (ab, bc, ca) = (Side(a, b, middle), Side(b, c, middle), Side(c, a, middle));
                if (ab >= 0 && bc >= 0 && ca >= 0 || ab <= 0 && bc <= 0 && ca <= 0)
                    bits[(y * columns + x) >> 3] |= (byte)(1 << ((y * columns + x) & 7));
            }
        }
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(low.X);
        writer.Write(low.Y);
        writer.Write(columns);
        writer.Write(rows);
        writer.Write(bits);
        return stream.ToArray();
    }

    static float Side(Vector2 a, Vector2 b, Vector2 p) => (b.X - a.X) * (p.Y - a.Y) - (b.Y - a.Y) * (p.X - a.X);

    public static FreeGround Read(byte[] file)
    {
        using var reader = new BinaryReader(new MemoryStream(file));
        var corner = new Vector2(reader.ReadSingle(), reader.ReadSingle());
        var (columns, rows) = (reader.ReadInt32(), reader.ReadInt32());
        // Checked before the multiplication and the allocation; the largest grid takes 2 MiB of
        // bits.
        if (columns is < 0 or > Most || rows is < 0 or > Most)
            throw new InvalidDataException("no ground is so large");
        var bits = new byte[(columns * rows + 7) / 8];
        reader.BaseStream.ReadExactly(bits);
        return new(corner, columns, rows, bits);
    }
}
