namespace Vandor.LocalServer.Wire;

/// <summary>Lets so many more bytes to and from players pass, and breaks the line in the midst of whatever comes then. For tests.</summary>
public sealed class Fuse
{
    long _left = long.MaxValue;

    public int Left => (int)Math.Min(int.MaxValue, Interlocked.Read(ref _left));

    public void Light(int bytes) => Interlocked.Exchange(ref _left, bytes);

    /// <summary>How many of so many bytes get through: all, but for the one time that it blows.</summary>
    internal int Pass(int count)
    {
        var left = Interlocked.Add(ref _left, -count);
        if (left >= 0)
            return count;
        Interlocked.Exchange(ref _left, long.MaxValue);
        return Math.Max(0, count + (int)left);
    }
}
