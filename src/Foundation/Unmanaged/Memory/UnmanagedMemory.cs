using Engine.Device;
using Engine.Loop;

namespace Foundation.Unmanaged;

/// <summary>
/// Zeroed native memory behind handles. Growing keeps the handle, so every copy of a container goes on working; freeing makes all
/// its copies stale, which they detect. Main thread only.
/// </summary>
public static unsafe partial class UnmanagedMemory
{
    /// <summary>More allocations at once than this are most likely a leak.</summary>
    const int ExpectedMostEntries = 16_384;

    static Entry[] s_entries = new Entry[256];

    /// <summary>Entries from here on were never used.</summary>
    static int s_count;

    /// <summary>The <see cref="MemoryHandle.Value"/> of the entry that was freed last; 0 if none is free.</summary>
    static int s_firstFree;

    // Last of all, since even objects that are torn down at the frame's end may use temporary memory.
    static UnmanagedMemory() => FrameLoop.Add(FrameStep.FrameEnd, int.MaxValue, Tick);

    /// <param name="skipFrames">
    /// How many callers stand between this call and the code that wants the memory, for a record of where it was allocated. Each
    /// layer adds one; no such record is kept at present.
    /// </param>
    public static MemoryHandle Allocate(Allocator allocator, int size, int alignment, int skipFrames = 0)
    {
        _ = skipFrames;
        var block = new Block(allocator, size, alignment);
        int value = TakeEntry();
        ref var entry = ref s_entries[value - 1];
        entry.Block = block;
        var handle = new MemoryHandle(value, entry.Version);
        if (allocator == Allocator.Temp) s_tempHandles.Add(handle);
        return handle;
    }

    /// <summary>Allocates a copy of the other memory, of the same length.</summary>
    /// <inheritdoc cref="Allocate" path="/param"/>
    public static MemoryHandle AllocateCopy(MemoryHandle other, Allocator allocator, int skipFrames = 0)
    {
        var source = Find(other).Block;
        var copy = Allocate(allocator, source.Info.Length, source.Info.Align, skipFrames + 1);
        source.AsSpan().CopyTo(Find(copy).Block.AsSpan());
        return copy;
    }

    /// <summary>Moves the contents into a block of another size under the same handle. Earlier addresses are stale.</summary>
    public static void Reallocate(MemoryHandle handle, int size)
    {
        ref var entry = ref Find(handle);
        var old = entry.Block;
        entry.Block = new Block(old.Info.AllocatorType, size, old.Info.Align);
        old.AsSpan()[..Math.Min(size, old.Info.Length)].CopyTo(entry.Block.AsSpan());
        old.Free();
    }

    /// <summary>Moves one handle's memory to another, which frees its own. The source handle is stale afterwards.</summary>
    public static void ReassignHandle(MemoryHandle handleToUpdate, MemoryHandle handleToRemove)
    {
        if (!IsValid(handleToUpdate)) throw new UnmanagedMemoryException($"Invalid handle to update: {handleToUpdate}");
        if (!IsValid(handleToRemove)) throw new UnmanagedMemoryException($"Invalid handle to remove: {handleToRemove}");
        ref var updated = ref Find(handleToUpdate).Block;
        ref var removed = ref Find(handleToRemove).Block;
        (updated, removed) = (removed, updated);
        Free(handleToRemove);
    }

    public static void Free(MemoryHandle handle)
    {
        if (!IsValid(handle)) throw new ArgumentException($"Cannot remove entry, invalid handle: {handle}", nameof(handle));
        ref var entry = ref s_entries[handle.Value - 1];
        entry.Block.Free();
        entry = new Entry { Version = entry.Version + 1, NextFree = s_firstFree };
        s_firstFree = handle.Value;
    }

    public static bool IsValid(MemoryHandle handle) =>
        (uint)(handle.Value - 1) < (uint)s_count && s_entries[handle.Value - 1].Version == handle.Version;

    /// <summary>The address of the memory, valid until it is freed or reallocated, and its length in bytes.</summary>
    public static byte* GetAccess(MemoryHandle handle, out int length)
    {
        ref var block = ref Find(handle).Block;
        length = block.Info.Length;
        return block.Address;
    }

    public static int GetLength(MemoryHandle handle) => GetAllocInfo(handle).Length;

    public static int GetAlign(MemoryHandle handle) => GetAllocInfo(handle).Align;

    public static AllocInfo GetAllocInfo(MemoryHandle handle) => Find(handle).Block.Info;

    /// <summary>Whether it holds any memory: false before the first request and after <see cref="DisposeStatic"/>.</summary>
    public static bool IsInitialized() => Array.Exists(s_allocators, static allocator => allocator.TotalBytes > 0);

    /// <summary>Gives all memory back to the system, and makes every handle stale. A later request reserves anew.</summary>
    public static void DisposeStatic()
    {
        List<MemoryHandle> handles = [];
        GetAllHandles(handles);
        handles.ForEach(Free);
        foreach (var allocator in s_allocators) allocator.Dispose();
    }

    static ref Entry Find(MemoryHandle handle)
    {
        if (!IsValid(handle)) throw new UnmanagedMemoryException("Invalid handle.");
        return ref s_entries[handle.Value - 1];
    }

    static int TakeEntry()
    {
        if (s_firstFree > 0)
        {
            int value = s_firstFree;
            s_firstFree = s_entries[value - 1].NextFree;
            return value;
        }

        if (s_count == s_entries.Length) GrowTable();
        return ++s_count;
    }

    static void GrowTable()
    {
        Array.Resize(ref s_entries, 2 * s_count);
        if (s_count < ExpectedMostEntries) return;
        string message = $"Lookup table is out of memory. Resizing to {s_entries.Length} entries.";
        Platform.CrashReporter.Log(message);
        Log.Exception(new OutOfMemoryException(message));
    }

    struct Entry
    {
        public Block Block;
        public uint Version;
        public int NextFree;

        public readonly bool IsLive => Block.Address != null;
    }
}
