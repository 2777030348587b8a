namespace Vandor.LocalServer.Wire;

/// <summary>Breaks a connection after a given number of bytes, in the middle of a packet. For tests.</summary>
public sealed class Fuse
{
    long _left = long.MaxValue;

    public int Left => (int)Math.Min(int.MaxValue, Interlocked.Read(ref _left));

    public void Light(int bytes) => Interlocked.Exchange(ref _left, bytes);

    /// <summary>How many of <paramref name="count"/> bytes may still be sent: all of them, except at the one break.</summary>
    internal int Pass(int count)
    {
        var left = Interlocked.Add(ref _left, -count);
        if (left >= 0)
            return count;
        Interlocked.Exchange(ref _left, long.MaxValue);
        return Math.Max(0, count + (int)left);
    }
}
