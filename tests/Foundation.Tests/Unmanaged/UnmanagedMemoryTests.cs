/*
 * Checks an allocator for unmanaged memory that gives out versioned handles instead of pointers.
 * Persistent memory lives until it is freed, while temporary memory ends with its scope or with
 * the frame, which FrameLoop.RunFrame brings about. The helper Bytes turns a handle into a span
 * for reading and writing. Handles and the temporary stack are shared static state, so tests free
 * what they keep.
 */
using System.Text;
using Engine.Loop;
using Foundation.Unmanaged;

namespace Foundation.Tests.Unmanaged;

public sealed unsafe class UnmanagedMemoryTests
{
    [Fact]
    public void A_handle_is_stale_once_its_memory_was_freed_even_if_the_next_one_takes_its_place()
    {
        var first = UnmanagedMemory.Allocate(Allocator.Persistent, 8, 8);
        UnmanagedMemory.Free(first);
        var second = UnmanagedMemory.Allocate(Allocator.Persistent, 8, 8);
        // The freed slot is used again with a version one higher. That difference is what makes
        // the old handle invalid although its value matches a living one.
        Assert.Equal((first.Value, first.Version + 1), (second.Value, second.Version));
        Assert.False(first.IsValid);
        Assert.False(default(MemoryHandle).IsValid);
        Assert.Equal("Invalid handle.", Assert.Throws<UnmanagedMemoryException>(() => UnmanagedMemory.GetLength(first)).Message);
        // Reading through a stale handle and freeing it fail with different exception types.
        Assert.StartsWith($"Cannot remove entry, invalid handle: MH({first.Value}, {first.Version})",
            Assert.Throws<ArgumentException>(() => UnmanagedMemory.Free(first)).Message);
        UnmanagedMemory.Free(second);
    }

    [Theory]
    [InlineData(Allocator.Persistent)]
    [InlineData(Allocator.Temp)]
    public void Memory_is_aligned_zeroed_and_keeps_what_fits_when_its_size_changes(Allocator allocator)
    {
        var handle = UnmanagedMemory.Allocate(allocator, 100, 64);
        Assert.Equal(0, (nint)UnmanagedMemory.GetAccess(handle, out _) % 64);
        Assert.Equal(-1, Bytes(handle).IndexOfAnyExcept((byte)0));

        Bytes(handle).Fill(7);
        // Shrinking to 10 and growing to 1000 leaves ten bytes of 7. Bytes 10 to 99 held 7 before
        // as well, so finding zeros there shows that growth clears what it adds. The handle stays
        // the same throughout.
        UnmanagedMemory.Reallocate(handle, 10);
        UnmanagedMemory.Reallocate(handle, 1000);
        Assert.Equal(0, (nint)UnmanagedMemory.GetAccess(handle, out _) % 64);
        Assert.Equal(10, Bytes(handle).IndexOfAnyExcept((byte)7));
        Assert.Equal(-1, Bytes(handle)[10..].IndexOfAnyExcept((byte)0));
        UnmanagedMemory.Free(handle);
    }

    [Fact]
    public void Temporary_memory_ends_with_its_frame_whether_it_fits_the_stack_or_not()
    {
        var small = UnmanagedMemory.Allocate(Allocator.Temp, 100, 4);
        // 100 << 20 is 100 MiB, far beyond the temporary stack of 6144 KB, so this block must come
        // from elsewhere and still end with the frame.
        var large = UnmanagedMemory.Allocate(Allocator.Temp, 100 << 20, 4);
        var kept = UnmanagedMemory.Allocate(Allocator.Persistent, 100, 4);
        FrameLoop.RunFrame(0.02);
        Assert.Equal((false, false, true), (small.IsValid, large.IsValid, kept.IsValid));
        UnmanagedMemory.Free(kept);
    }

    [Fact]
    public void Temporary_memory_ends_with_its_scope()
    {
        var before = UnmanagedMemory.Allocate(Allocator.Temp, 4, 4);
        var outer = UnmanagedMemory.BeginTempScope();
        var inOuter = UnmanagedMemory.Allocate(Allocator.Temp, 4, 4);
        MemoryHandle inInner;
        using (UnmanagedMemory.BeginTempScope())
        {
            inInner = UnmanagedMemory.Allocate(Allocator.Temp, 4, 4);
            // Ending the outer scope while the inner one is open is refused and changes nothing:
            // memory of the outer scope is still valid after the inner one has ended.
            Assert.Equal("Temp scopes must be ended in the reverse order they were created.",
                Assert.Throws<InvalidOperationException>(outer.Dispose).Message);
        }

        // A scope ends what was allocated since it began; what came before it stays.
        Assert.Equal((true, true, false), (before.IsValid, inOuter.IsValid, inInner.IsValid));
        outer.Dispose();
        Assert.Equal((true, false), (before.IsValid, inOuter.IsValid));
        Assert.Equal("No temp scopes to end.", Assert.Throws<InvalidOperationException>(outer.Dispose).Message);
    }

    [Fact]
    public void A_report_tells_what_is_in_use()
    {
        // Clears temporary memory left by earlier tests, so that the summary below counts a single
        // block of 1000 bytes.
        FrameLoop.RunFrame(0.02);
        int before = UnmanagedMemory.GetHandleCount();
        var kept = UnmanagedMemory.Allocate(Allocator.Persistent, 2048, 4);
        UnmanagedMemory.Allocate(Allocator.Temp, 1000, 4);
        Assert.Equal(before + 2, UnmanagedMemory.GetHandleCount());

        var text = new StringBuilder();
        UnmanagedMemory.GetSummary(text);
        // 1000 of about 6.3 million bytes is under 0.02 percent, shown as 0.
        Assert.Contains("Allocator StackAllocator_Default - 1 - 6144.00 KB / 1000 B, 0%\n", text.ToString());
        UnmanagedMemory.Free(kept);
    }

    [Fact]
    public void Blocks_are_zeroed_and_apart_when_a_pool_lends_them_again_or_runs_out()
    {
        // The second round can receive blocks that the first filled with 0xFF, so it tests that
        // reused memory is cleared.
        for (int round = 0; round < 2; round++)
        {
            var handles = Enumerable.Range(0, 20).Select(_ => UnmanagedMemory.Allocate(Allocator.Persistent, 30_000, 8)).ToList();
            foreach (var handle in handles)
            {
                Assert.False(Bytes(handle).ContainsAnyExcept((byte)0));
                // Filled before the next block is checked: if two blocks overlapped, the later one
                // would not be all zero.
                Bytes(handle).Fill(0xFF);
            }

            handles.ForEach(UnmanagedMemory.Free);
        }
    }

    /// <summary>
    /// Fetches address and length anew on each call, because a reallocation may change both. A span
    /// must not be kept beyond a reallocation or a free.
    /// </summary>
    static Span<byte> Bytes(MemoryHandle handle) => new(UnmanagedMemory.GetAccess(handle, out int length), length);
}
