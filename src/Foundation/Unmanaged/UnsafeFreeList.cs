namespace Foundation.Unmanaged;

/// <summary>
/// Stores unmanaged values in stable slots of native memory. Each value gets a version, by which stale references are detected.
/// Slots are reused, the last freed first. Copies go stale when one grows or is disposed of: keep one, or use a
/// <see cref="UFreeList{T}"/>.
/// </summary>
public struct UnsafeFreeList<T> : IDisposable where T : unmanaged
{
    UnsafeArray<Slot> m_slots;

    /// <summary>Slots from here on were never used.</summary>
    int m_usedSlots;

    /// <summary>The slot that was freed last, plus one; 0 if there is none.</summary>
    int m_firstFree;

    public UnsafeFreeList(int capacity, Allocator allocator) => m_slots = new(Math.Max(capacity, 1), allocator);

    public int Count { get; private set; }

    public readonly int Capacity => m_slots.Length;

    public readonly bool IsValid => m_slots.IsValid;

    public readonly ref T this[int index]
    {
        get
        {
            Guard.InRange<T>(index, m_usedSlots, nameof(UnsafeFreeList<>));
            if (!m_slots[index].IsTaken)
                throw new IndexOutOfRangeException(
                    $"Index {index} is empty for UnsafeFreeList<{typeof(T).Name}> of length {m_usedSlots}");
            return ref m_slots[index].Value;
        }
    }

    /// <summary>Fails unless the value is still the one that was given this version.</summary>
    public readonly ref T this[int index, int version]
    {
        get
        {
            if (!IsEntryValid(index, version))
                throw new IndexOutOfRangeException($"Index {index} and version {version} is invalid "
                    + $"for UnsafeFreeList<{typeof(T).Name}> of length {m_usedSlots}");
            return ref m_slots[index].Value;
        }
    }

    public void Add(in T value, out int index, out int version)
    {
        var added = value; // it may lie in this list, which is about to move
        if (Count == m_slots.Length) m_slots.Resize(2 * Count);
        index = m_firstFree - 1;
        if (index < 0) index = m_usedSlots++;
        else m_firstFree = m_slots[index].NextFree;
        ref var slot = ref m_slots[index];
        slot.Value = added;
        version = ++slot.Version;
        Count++;
    }

    public void RemoveAt(int index)
    {
        _ = this[index]; // a free slot must not be freed twice
        ref var slot = ref m_slots[index];
        slot.Version++;
        slot.NextFree = m_firstFree;
        m_firstFree = index + 1;
        Count--;
    }

    public void RemoveAt(int index, out T value)
    {
        value = this[index];
        RemoveAt(index);
    }

    /// <summary>The present version of a slot that has been used, whether or not it holds a value.</summary>
    public readonly int GetVersion(int index)
    {
        Guard.InRange<T>(index, m_usedSlots, nameof(UnsafeFreeList<>));
        return m_slots[index].Version;
    }

    public readonly bool IsEntryValid(int index, int version) =>
        (uint)index < (uint)m_usedSlots && m_slots[index].IsTaken && m_slots[index].Version == version;

    /// <summary>A copy with each value in the same slot and with the same version.</summary>
    public readonly UnsafeFreeList<T> Clone(Allocator allocator)
    {
        var clone = this;
        clone.m_slots = new UnsafeArray<Slot>(m_slots.AsSpan(), allocator);
        return clone;
    }

    public void Clear()
    {
        foreach (ref var slot in m_slots)
        {
            if (slot.IsTaken) slot.Version++;
        }

        Count = m_usedSlots = m_firstFree = 0;
    }

    /// <summary>Does nothing for a list without memory.</summary>
    public void Dispose()
    {
        m_slots.Dispose();
        Count = m_usedSlots = m_firstFree = 0;
    }

    internal readonly unsafe Slot* SlotAt(int index) => m_slots.Ptr + index;

    /// <summary>Enumerates the values in slot order.</summary>
    public readonly Enumerator GetEnumerator() => new(m_slots.AsSpan());

    public ref struct Enumerator
    {
        readonly Span<Slot> m_slots;
        int m_index = -1;

        internal Enumerator(Span<Slot> slots) => m_slots = slots;

        public readonly ref T Current => ref m_slots[m_index].Value;

        public bool MoveNext()
        {
            while (++m_index < m_slots.Length)
            {
                if (m_slots[m_index].IsTaken) return true;
            }

            return false;
        }
    }

    internal struct Slot
    {
        public T Value;
        public int NextFree;

        /// <summary>Incremented on each add and each remove, so it is odd while the slot is occupied.</summary>
        public int Version;

        public readonly bool IsTaken => (Version & 1) != 0;
    }
}
