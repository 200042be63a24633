using System.Runtime.InteropServices;

namespace Foundation.Unmanaged;

/// <summary>
/// Where memory comes from: the stack if it is temporary, else the pool of its size, and failing those the system.
/// </summary>
public static unsafe partial class UnmanagedMemory
{
    static readonly PoolAllocator[] s_pools =
    [
        new(64, 4096), new(128, 4096), new(512, 8192), new(1 << 10, 2048), new(2 << 10, 2048), new(8 << 10, 128),
        new(16 << 10, 64), new(32 << 10, 16), new(64 << 10, 16), new(128 << 10, 8), new(256 << 10, 32),
    ];

    /// <summary>A full pool never passes a request on to a larger one.</summary>
    static PoolAllocator? PoolFor(int size, int alignment)
    {
        if (alignment > PoolAllocator.Alignment) return null;
        foreach (var pool in s_pools)
        {
            if (size <= pool.BlockSize) return pool;
        }

        return null;
    }

    struct Block
    {
        public byte* Address;
        public int Length;
        public int Alignment;
        public Allocator Allocator;

        /// <summary>Then it comes back with all the rest of the stack.</summary>
        public bool IsOnStack;

        public PoolAllocator? Pool;

        public readonly bool IsFromSystem => Address != null && !IsOnStack && Pool == null;

        public static Block Allocate(Allocator allocator, int size, int alignment)
        {
            ArgumentOutOfRangeException.ThrowIfNegative(size);
            ArgumentOutOfRangeException.ThrowIfNegativeOrZero(alignment);
            var block = new Block { Length = size, Alignment = alignment, Allocator = allocator };
            if (allocator == Allocator.Temp)
            {
                block.Address = s_stack.Allocate(size, alignment);
                block.IsOnStack = block.Address != null;
            }
            else if (PoolFor(size, alignment) is { } pool)
            {
                block.Address = pool.Allocate(size);
                if (block.Address != null) block.Pool = pool;
            }

            if (block.Address != null) return block;
            block.Address = (byte*)NativeMemory.AlignedAlloc((nuint)size, (nuint)alignment);
            block.AsSpan().Clear();
            return block;
        }

        public readonly Span<byte> AsSpan() => new(Address, Length);

        public readonly void Free()
        {
            if (IsFromSystem) NativeMemory.AlignedFree(Address);
            else Pool?.Free(Address);
        }
    }
}
