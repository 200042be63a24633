namespace Foundation.Unmanaged;

/// <summary>
/// A handle to one value of an <see cref="UnsafeFixedFreeList{T}"/>, valid while the list lives. The default refers to none.
/// </summary>
public readonly unsafe struct FixedFreeListHandle<T> where T : unmanaged
{
    readonly UnsafeFreeList<T>.Slot* m_slot;

    internal FixedFreeListHandle(UnsafeFreeList<T>.Slot* slot, int index, int version)
    {
        m_slot = slot;
        Index = index;
        Version = version;
    }

    public int Index { get; }

    public int Version { get; }

    /// <summary>False once the value was removed.</summary>
    public bool IsValid() => m_slot != null && m_slot->Version == Version;

    /// <summary>Doesn't check whether the value is still there.</summary>
    public ref T GetValueUnsafe() => ref m_slot->Value;
}
