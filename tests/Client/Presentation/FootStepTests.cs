using System.Buffers.Binary;

namespace Vandor.Client.Tests;

public class FootStepTests : ClientTest
{
    static byte[] Ground(int width, int height, params byte[] pixels)
    {
        var file = new byte[54 + 1024 + pixels.Length];
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(18), width);
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(22), height);
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(28), 8);
        // Palette entries for grass and twice for water: colours may be listed more than once.
        foreach (var (index, color) in ((int, int)[])[(1, 0x00ff00), (2, 0x0000ff), (7, 0x0000ff)])
            BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(54 + index * 4), color);
        pixels.CopyTo(file, 54 + 1024);
        return file;
    }

    [Fact]
    public void TheGroundTypeIsReadFromTheImage()
    {
        var steps = FootStepMgr.instance;
        steps.Load(Ground(4, 2, 1, 1, 1, 1, 7, 2, 7, 7));
        foreach (
            var (x, z, type) in ((float, float, eFootType)[])
                [
                    (1.5f, 0.2f, eFootType.Grass),
                    (2.9f, 1.5f, eFootType.Water),
                    (1, 1, eFootType.None),
                    (-0.5f, 0.5f, eFootType.Grass),
                    (0, 2.5f, eFootType.None),
                    (-3, 0, eFootType.None),
                ]
        )
            Assert.Equal(type, steps.GetFootType(new(x, 9, z)));
        // If the file is shorter than its header says, or no such file at all, there is no ground type beyond its end.
        steps.Load(Ground(40000, 60000, 1, 1));
        Assert.Equal(eFootType.Grass, steps.GetFootType(new(1, 0, 0)));
        Assert.Equal(eFootType.None, steps.GetFootType(new(2, 0, 0)));
        steps.Load(new byte[100]);
        Assert.Equal(eFootType.None, steps.GetFootType(default));
    }
}
