namespace Vandor.Client;

/// <summary>List whose buffer can be read directly. It grows by a fixed number of items.</summary>
public sealed class GPUSkinningBetterList<T>(int bufferIncrement)
{
    readonly int mBufferIncrement = Math.Max(1, bufferIncrement);

    public int size { get; private set; }
    public T[] buffer { get; private set; }

    /// <summary>Accesses the whole buffer, not only the items in use.</summary>
    public T this[int index]
    {
        get => buffer[index];
        set => buffer[index] = value;
    }

    public void AllocateMore() => Grow((buffer?.Length ?? 0) + mBufferIncrement);

    void Grow(int room)
    {
        var larger = new T[room];
        buffer.AsSpan(0, size).CopyTo(larger);
        buffer = larger;
    }

    public void Add(T item)
    {
        if (buffer is null || size == buffer.Length)
            AllocateMore();
        buffer[size++] = item;
    }

    public void AddRange(T[] items)
    {
        if (items is null || items.Length == 0)
            return;
        if (size + items.Length > (buffer?.Length ?? 0))
            Grow(Math.Max((buffer?.Length ?? 0) + mBufferIncrement, size + items.Length));
        items.CopyTo(buffer, size);
        size += items.Length;
    }

    public void RemoveAt(int index)
    {
        if (index < 0 || index >= size)
            return;
        buffer.AsSpan(index + 1, size - index - 1).CopyTo(buffer.AsSpan(index));
        buffer[--size] = default;
    }

    public T Pop()
    {
        var last = Peek();
        RemoveAt(size - 1);
        return last;
    }

    public T Peek() => size > 0 ? buffer[size - 1] : default;

    /// <summary>Empties the list. The buffer and its content stay.</summary>
    public void Clear() => size = 0;

    public void Release() => (size, buffer) = (0, null);
}

/// <summary>List that is read one item after another and starts again after the last one.</summary>
public sealed class GPUSkinningCycleList<T>(int bufferIncrement)
{
    readonly GPUSkinningBetterList<T> list = new(bufferIncrement);
    int pointer;

    public void Set(T[] data)
    {
        list.Clear();
        list.AddRange(data);
        pointer = 0;
    }

    public void Next() => pointer = pointer + 1 < list.size ? pointer + 1 : 0;

    public T Peek() => pointer < list.size ? list[pointer] : default;
}
