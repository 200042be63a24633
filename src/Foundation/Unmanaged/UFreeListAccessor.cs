namespace Foundation.Unmanaged;

/// <summary>A handle to one value of a <see cref="UFreeList{T}"/>. The default refers to none.</summary>
public readonly struct UFreeListAccessor<T>(UFreeList<T> list, int index, int version) : IDisposable where T : unmanaged
{
    public int Index => index;

    public int Version => version;

    /// <summary>False once the value was removed, through any copy of the list, or the list was disposed of.</summary>
    public bool IsValid => list.IsValid && list.IsEntryValid(index, version);

    public ref T Value => ref list[index, version];

    public void TryFree()
    {
        if (IsValid) list.RemoveAt(index);
    }

    public void Dispose()
    {
        if (IsValid) list.RemoveAt(index);
        else Log.Error($"UFLAccessor<{typeof(T).FullName}> is invalid.");
    }

    public override string ToString() => $"UFLAccessor<{typeof(T).Name}>(Index: {Index}, Version: {Version})";
}
