using System.Collections;
using System.Runtime.CompilerServices;

namespace Foundation.Promises;

/// <summary>
/// A list that keeps its first four items inside itself and allocates only for a fifth. It is a value: change it through
/// the field that holds it; a copy shares the items from the fifth on.
/// </summary>
public struct Compact4List<T> : IList<T>, IReadOnlyList<T>
{
    public const int CompactCount = 4;

    [InlineArray(CompactCount)]
    struct Items
    {
        T m_first;
    }

    Items m_items;
    List<T>? m_more;

    public int Count { readonly get; private set; }

    public readonly int CompactCapacity => CompactCount;

    public readonly bool IsReadOnly => false;

    public T this[int index]
    {
        readonly get
        {
            CheckOutOfRange(index, Count);
            return index < CompactCount ? m_items[index] : m_more![index - CompactCount];
        }
        set
        {
            CheckOutOfRange(index, Count);
            if (index < CompactCount) m_items[index] = value;
            else m_more![index - CompactCount] = value;
        }
    }

    public void Add(T item)
    {
        if (Count < CompactCount) m_items[Count] = item;
        else (m_more ??= new List<T>(8)).Add(item);
        Count++;
    }

    public void Insert(int index, T item)
    {
        CheckOutOfRange(index, Count + 1);
        Add(item);
        for (var i = Count - 1; i > index; i--) this[i] = this[i - 1];
        this[index] = item;
    }

    /// <summary>Removes the first equal item; the last one takes its place.</summary>
    public bool Remove(T item)
    {
        var index = IndexOf(item);
        if (index >= 0) RemoveAtSwapBack(index);
        return index >= 0;
    }

    /// <summary>Keeps the order of the others.</summary>
    public void RemoveAt(int index)
    {
        CheckOutOfRange(index, Count);
        for (var i = index + 1; i < Count; i++) this[i - 1] = this[i];
        RemoveLast();
    }

    public void RemoveAtSwapBack(int index)
    {
        CheckOutOfRange(index, Count);
        this[index] = this[Count - 1];
        RemoveLast();
    }

    public readonly int IndexOf(T item)
    {
        for (var i = 0; i < Count; i++)
            if (EqualityComparer<T>.Default.Equals(item, this[i])) return i;
        return -1;
    }

    public readonly bool Contains(T item) => IndexOf(item) >= 0;

    /// <summary>Keeps the room that a fifth item once needed.</summary>
    public void Clear()
    {
        m_items = default;
        m_more?.Clear();
        Count = 0;
    }

    public readonly void CopyTo(T[] array, int arrayIndex)
    {
        for (var i = 0; i < Count; i++) array[arrayIndex + i] = this[i];
    }

    public readonly IEnumerator<T> GetEnumerator()
    {
        var list = this;
        for (var i = 0; i < list.Count; i++) yield return list[i];
    }

    readonly IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    void RemoveLast()
    {
        Count--;
        if (Count < CompactCount) m_items[Count] = default!;
        else m_more!.RemoveAt(Count - CompactCount);
    }

    static void CheckOutOfRange(int index, int count)
    {
        if ((uint)index >= (uint)count) Throw(index, count);
    }

    static void Throw(int index, int count) => throw new ArgumentOutOfRangeException(
        nameof(index), $"Index {index} is out of range. Count: {count}. CompactCapacity: {CompactCount}.");
}
