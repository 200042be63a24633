/*
 * Tests the allocators behind UnmanagedMemory: which pool a request goes to, what becomes of
 * handles when everything is freed, and the raw pointer helpers. Blocks are filled with 0xFF
 * before they are returned, so that reused memory shows whether it is cleared.
 */
using Foundation.Unmanaged;

namespace Toolbox.Tests.Unmanaged;

public sealed unsafe class AllocatorTests : StorageTest
{
    /// <summary>
    /// Size plus alignment has to fit the pool: 60 + 4 is just 64, while 60 + 8 = 68 moves on to
    /// 128. The last case is too large for the pools and goes to the fallback.
    /// </summary>
    [Theory]
    [InlineData(60, 4, "PoolAllocator_64")]
    [InlineData(60, 8, "PoolAllocator_128")]
    [InlineData(100, 256, "PoolAllocator_512")]
    [InlineData(32_768, 16, "PoolAllocator_32786")]
    [InlineData(65_536, 32, "PoolAllocator_65572")]
    [InlineData(262_144, 1, "FallbackAllocator_Default")]
    public void Size_and_alignment_together_choose_the_pool(int size, int alignment, string expected)
    {
        // The second round gets the blocks that the first gave back.
        for (int round = 0; round < 2; round++)
        {
            UMemory[] blocks = [.. Enumerable.Range(0, 3).Select(_ => new UMemory(size, alignment, Allocator.Persistent))];
            foreach (var block in blocks)
            {
                Assert.Equal(expected, UnmanagedMemory.GetAllocatorName(block.AllocInfo.AllocatorHandle));
                Assert.Equal(0, (nint)block.Offset(0) % alignment);
                Assert.False(block.AsSpan().ContainsAnyExcept((byte)0));
                block.AsSpan().Fill(0xFF);
            }

            foreach (var block in blocks) block.Dispose();
        }
    }

    [Fact]
    public void Giving_everything_back_makes_all_handles_stale()
    {
        UMemory[] blocks = [new(8, 8, Allocator.Temp), new(8, 8, Allocator.Persistent), new(1 << 20, 8, Allocator.Persistent)];
        // The blocks cover temporary, pooled and fallback memory. The allocation further down
        // shows that the memory system starts up again on demand.
        UnmanagedMemory.DisposeStatic();
        Assert.DoesNotContain(blocks, block => block.IsValid);
        Assert.False(UnmanagedMemory.IsInitialized());
        using var later = new UArray<int>([1, 2], Allocator.Persistent);
        Assert.Equal([1, 2], later.AsSpan());
    }

    [Fact]
    public void Raw_addresses_are_aligned_and_checked()
    {
        // Padding is added before rounding up to 8: 16 + 1 = 17 becomes 24.
        Assert.Equal((16, 16, 24), (Align(13, 0), Align(16, 0), Align(16, 1)));
        Assert.Throws<ArgumentNullException>(() => Align(0, 0));
        byte* bytes = stackalloc byte[] { 1, 2, 1, 3 };
        // One byte compares 1 with 1; two bytes compare 1, 2 with 1, 3, so the first is smaller.
        // Only the sign is checked, not the size of the result.
        Assert.Equal((0, -1), (UUtility.MemCmp(bytes, bytes + 2, 1), Math.Sign(UUtility.MemCmp(bytes, bytes + 2, 2))));
        // A null pointer is reported even for a length of zero.
        Assert.Equal(-1, UUtility.MemCmp(bytes, null, 0));
        Assert.StartsWith("MemCmp | Pointer 2 is null", Assert.Single(TakeProblems()));

        static int Align(int address, int padding) => (int)UUtility.Align((byte*)address, 8, padding);
    }
}
