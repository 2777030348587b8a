namespace Vandor.Base;

/// <summary>Base class of objects that are equal if their hash codes are. Table rows only hash their first key, so never search for rows
/// with Contains, IndexOf or Remove: compare references.</summary>
public abstract class Equatable<T>
    where T : class
{
    public abstract override int GetHashCode();

    public bool Equals(T? other) => other is not null && GetHashCode() == other.GetHashCode();

    public override bool Equals(object? other) => other is T same && Equals(same);

    public static bool operator ==(Equatable<T>? a, Equatable<T>? b) =>
        a is null || b is null ? a is null && b is null : a.Equals((object)b);

    public static bool operator !=(Equatable<T>? a, Equatable<T>? b) => !(a == b);
}

/// <summary>Combines the parts of rows and keys into a hash code. All of them use the same formula.</summary>
public static class HashCodeUtils
{
    public const int Base = 17;

    public static int HashValue(int hash, int value) => unchecked(hash * 23 + value);

    public static int HashValue(int hash, float value) => unchecked(hash * 23 + BitConverter.SingleToInt32Bits(value));

    public static int HashObject(int hash, object? value) => unchecked(hash * 23 + (value?.GetHashCode() ?? 0));
}

public sealed class IntKey(int key) : Equatable<IntKey>
{
    public int mValue { get; } = key;
    readonly int mHashCode = HashCodeUtils.HashValue(HashCodeUtils.Base, key);

    public override int GetHashCode() => mHashCode;
}

public sealed class LongKey(long key) : Equatable<LongKey>
{
    public long mValue { get; } = key;
    readonly int mHashCode = HashCodeUtils.HashValue(HashCodeUtils.Base, (int)key ^ (int)(key >> 32));

    public override int GetHashCode() => mHashCode;
}

public sealed class StringKey(string? key) : Equatable<StringKey>
{
    readonly int mHashCode = HashCodeUtils.HashObject(HashCodeUtils.Base, key);

    public string? GetSKey() => key;

    public override int GetHashCode() => mHashCode;
}
