using System.Runtime.InteropServices;

namespace Foundation.Unmanaged;

/// <summary>
/// Choosing the allocator: the stack for temporary memory, else the pool of its size, with the system as the fallback.
/// </summary>
public static unsafe partial class UnmanagedMemory
{
    public const int StackAllocatorDefaultSize = 6 << 20;

    /// <summary>The last allocator's index. The stack's is 0, and the pools lie between.</summary>
    public const int FallbackAllocatorHandle = 12;

    static readonly StackAllocator s_stack = new("StackAllocator_Default", StackAllocatorDefaultSize);

    static readonly PoolAllocator[] s_pools =
    [
        new(64, 4096), new(128, 4096), new(512, 8192), new(1024, 2048), new(2048, 2048), new(8192, 128),
        new(16_384, 64), new(32_786, 16), new(65_572, 16), new(131_072, 8), new(262_144, 32),
    ];

    static readonly IAllocator[] s_allocators = [s_stack, .. s_pools, new FallbackAllocator("FallbackAllocator_Default")];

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
