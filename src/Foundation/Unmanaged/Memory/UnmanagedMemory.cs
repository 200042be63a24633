using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using Engine.Device;
using Engine.Loop;

namespace Foundation.Unmanaged;

/// <summary>
/// Zeroed native memory behind handles. Growing keeps the handle, so every copy of a container goes on working; freeing makes all
/// its copies stale, which they detect. Main thread only.
/// </summary>
public static unsafe class UnmanagedMemory
{
    /// <summary>More allocations at once than this are most likely a leak.</summary>
    const int ExpectedMostEntries = 16_384;
    public const int StackAllocatorDefaultSize = 6 << 20;

    /// <summary>The last allocator's index. The stack's is 0, and the pools lie between.</summary>
    public const int FallbackAllocatorHandle = 12;

    static Entry[] s_entries = new Entry[256];

    /// <summary>Entries from here on were never used.</summary>
    static int s_count;

    /// <summary>The <see cref="MemoryHandle.Value"/> of the entry that was freed last; 0 if none is free.</summary>
    static int s_firstFree;
    static readonly List<MemoryHandle> s_tempHandles = [];
    static int s_openScopes;
    static readonly StackAllocator s_stack = new("StackAllocator_Default", StackAllocatorDefaultSize);

    static readonly PoolAllocator[] s_pools =
    [
        new(64, 4096), new(128, 4096), new(512, 8192), new(1024, 2048), new(2048, 2048), new(8192, 128),
        new(16_384, 64), new(32_786, 16), new(65_572, 16), new(131_072, 8), new(262_144, 32),
    ];

    static readonly IAllocator[] s_allocators = [s_stack, .. s_pools, new FallbackAllocator("FallbackAllocator_Default")];

    // Last of all, since even objects that are torn down at the frame's end may use temporary memory.
    static UnmanagedMemory() => FrameLoop.Add(FrameStep.FrameEnd, int.MaxValue, Tick);

    /// <summary>From the stack for temporary memory, else from the pool of that size; from the system if that is full.</summary>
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
        for (int i = 0; i < s_count; i++)
        {
            if (s_entries[i].IsLive) Free(new MemoryHandle(i + 1, s_entries[i].Version));
        }

        foreach (var allocator in s_allocators) allocator.Dispose();
    }

    /// <summary>Frees temporary memory allocated from now on when the scope is disposed of. Scopes can be nested.</summary>
    public static TempScope BeginTempScope() => new(++s_openScopes, s_tempHandles.Count);

    /// <summary>Marks a stretch of code for a debugging allocator. The present ones don't look at it.</summary>
    public static DebugScope BeginDebugScope() => default;

    public static void EndDebugScope(DebugScope scope) => _ = scope;

    public static IReadOnlyList<IAllocator> GetAllocators() => s_allocators;

    public static IAllocator GetAllocator(int index) => s_allocators[index];

    public static string GetAllocatorName(int index) => (uint)index < s_allocators.Length ? s_allocators[index].Name : "Unknown";

    /// <summary>The smallest pool whose blocks are large enough, or the fallback.</summary>
    /// <param name="size">Including alignment padding.</param>
    public static int GetPoolAllocatorIndexBySize(long size)
    {
        int pool = 0;
        while (pool < s_pools.Length && s_pools[pool].BlockSize < size) pool++;
        return 1 + pool;
    }

    /// <summary>Zeroed memory straight from the system, without a handle. Give it back with <see cref="FreeUnsafe"/>.</summary>
    public static byte* AllocUnsafe(int size, int alignment)
    {
        byte* address = (byte*)NativeMemory.AlignedAlloc((nuint)size, (nuint)alignment);
        NativeMemory.Clear(address, (nuint)size);
        return address;
    }

    public static void FreeUnsafe(byte* address) => NativeMemory.AlignedFree(address);

    /// <summary>The number of live allocations. A count that only rises indicates a leak.</summary>
    public static int GetHandleCount() => s_allocators.Sum(static allocator => allocator.AllocationCount);

    /// <summary>The peak number of live allocations.</summary>
    public static int GetMaxReachedCount() => s_count;

    public static StringBuilder GetSummary(StringBuilder? text = null)
    {
        text ??= new StringBuilder();
        string used = FormatMemory(s_allocators.Sum(static allocator => allocator.UsedBytes));
        string total = FormatMemory(s_allocators.Sum(static allocator => allocator.TotalBytes));
        text.Append($"Total bytes: {used} / {total}\n");
        text.Append("--------------------- Allocators:\n");
        foreach (var allocator in s_allocators)
        {
            float share = allocator.TotalBytes == 0 ? 0 : MathF.Round(100f * allocator.UsedBytes / allocator.TotalBytes);
            text.Append($"Allocator {allocator.Name} - {allocator.AllocationCount} - ");
            text.Append($"{FormatMemory(allocator.TotalBytes)} / {FormatMemory(allocator.UsedBytes)}, {share}%\n");
            text.Append("---------------------\n");
        }

        return text;
    }

    public static string FormatMemory(long bytes) =>
        bytes > 1023 ? string.Create(CultureInfo.InvariantCulture, $"{bytes / 1024f:0.00} KB") : $"{bytes} B";

    internal static void EndTempScope(TempScope scope)
    {
        if (s_openScopes == 0) throw new InvalidOperationException("No temp scopes to end.");
        if (scope.Id != s_openScopes)
            throw new InvalidOperationException("Temp scopes must be ended in the reverse order they were created.");
        s_openScopes--;
        FreeTempHandles(scope.FirstHandle);
    }

    /// <summary>Frees all temporary memory.</summary>
    internal static void Tick()
    {
        FreeTempHandles(0);
        s_stack.ClearStack();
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

    static void FreeTempHandles(int first)
    {
        for (int i = s_tempHandles.Count - 1; i >= first; i--)
        {
            if (IsValid(s_tempHandles[i])) Free(s_tempHandles[i]);
            s_tempHandles.RemoveAt(i);
        }
    }

    struct Entry
    {
        public Block Block;
        public uint Version;
        public int NextFree;

        public readonly bool IsLive => Block.Address != null;
    }

    readonly struct Block
    {
        public readonly byte* Address;
        public readonly AllocInfo Info;

        public Block(Allocator allocator, int size, int alignment)
        {
            ArgumentOutOfRangeException.ThrowIfNegative(size);
            ArgumentOutOfRangeException.ThrowIfNegativeOrZero(alignment);
            long alignedSize = (long)size + alignment;
            int index = allocator == Allocator.Temp ? 0 : GetPoolAllocatorIndexBySize(alignedSize);
            // A full pool never passes a request on to a larger one.
            if (!s_allocators[index].HasCapacity(alignedSize)) index = FallbackAllocatorHandle;
            Address = s_allocators[index].Allocate(size, alignment);
            Info = new AllocInfo(allocator, size, alignment, index);
        }

        public Span<byte> AsSpan() => new(Address, Info.Length);

        public void Free() => s_allocators[Info.AllocatorHandle].Free(Address);
    }
}

/// <summary>See <see cref="UnmanagedMemory.BeginDebugScope"/>.</summary>
public readonly struct DebugScope : IDisposable
{
    public void Dispose() => UnmanagedMemory.EndDebugScope(this);
}

/// <summary>Frees the temporary memory that was allocated since <see cref="UnmanagedMemory.BeginTempScope"/>.</summary>
public readonly struct TempScope : IDisposable
{
    internal TempScope(int id, int firstHandle) => (Id, FirstHandle) = (id, firstHandle);

    internal int Id { get; }

    internal int FirstHandle { get; }

    public void Dispose() => UnmanagedMemory.EndTempScope(this);
}

/// <summary>Thrown on an invalid access to native memory, such as a use after free.</summary>
public sealed class UnmanagedMemoryException(string message) : Exception(message);
