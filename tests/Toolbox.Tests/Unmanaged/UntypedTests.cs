/*
 * Tests native containers that know their items only by size and alignment: blocks made of several
 * parts, lists, free lists and raw memory. Copies of a container share its native state, so some
 * tests keep a copy, change or dispose the container through the other one and check what the copy
 * sees. Layout describes the block of the first test, and Write and Read reach its parts through
 * the offsets it holds. What a test allocates as Persistent it also disposes.
 */
using Foundation.Unmanaged;

namespace Toolbox.Tests.Unmanaged;

public sealed unsafe class UntypedTests
{
    [Fact]
    public void Parts_of_a_block_are_aligned_and_keep_what_fits_when_their_sizes_change()
    {
        var memory = new CompositeMemory<Layout>(new Layout(3), Allocator.Persistent);
        var copy = memory;
        Write(memory, 'a', 'b', 'c');
        Assert.Equal((0, 0), (memory.Layout.Rest.Item1.Offset % 2, memory.Layout.Rest.Item2.Offset % 8));
        Assert.Equal(memory.Layout.GetTotalSize(), UnmanagedMemory.GetLength(memory.Handle));

        // The copy was taken before the block grew and must still see the new layout and data. The
        // two added chars read as zero, and the double survives although its offset changes.
        memory.Reinitialize(new Layout(5));
        Assert.Equal(("abc\0\0", 0.5), Read(copy));
        memory.Reinitialize(new Layout(2));
        // The clone has a block of its own, so it outlives the disposal of the original, while the
        // older copy dies with it.
        var clone = memory.Clone(Allocator.Temp);
        memory.Dispose();
        Assert.Equal(("ab", 0.5), Read(clone));
        Assert.False(copy.IsValid);
        Assert.Throws<UnmanagedMemoryException>(() => copy.Allocator);
    }

    [Fact]
    public void A_larger_union_aligns_each_part_and_stays_within_the_size_that_it_names()
    {
        L_Union<L_Value<byte>, L_Value<short>, L_Value<double>> three = default;
        var four = new L_Union<L_Value<byte>, L_Union<L_Value<byte>, L_Value<short>, L_Value<double>>, L_Array, L_Value<int>>(
            default, three, L_Array.OfType<byte>(3), default);
        four.GetInfo(out int size, out int alignment);
        int end = 0;
        // Prepare hands out the offsets and moves end past the last part. The nested union starts
        // at 8, not 1, because its double needs 8; its parts land on 8, 10 and 16, the three bytes
        // on 24 to 26, and the int skips 27 to start at 28.
        four.Prepare(ref end);
        Assert.Equal((8, 10, 16, 24, 28, 32, 8), (
            four.Item2.Item1.Offset, four.Item2.Item2.Offset, four.Item2.Item3.Offset, four.Item3.Offset, four.Item4.Offset,
            end, alignment));
        Assert.InRange(end, 0, size);

        byte* from = stackalloc byte[end];
        byte* to = stackalloc byte[end];
        new Span<byte>(from, end).Fill(1);
        four.CopyTo(four, to, from);
        // Only 19 of the 32 bytes belong to parts. The 13 bytes of padding must not be copied, or
        // more ones would be counted.
        Assert.Equal(1 + (1 + 2 + 8) + 3 + 4, new Span<byte>(to, end).Count((byte)1));
    }

    [Fact]
    public void A_list_needs_no_type_to_hold_values()
    {
        var list = new UList(0, sizeof(long), sizeof(long), Allocator.Persistent);
        var copy = list;
        // Inserting at 0 reverses the order to 7, 9, 2, 2, 5. Add appends 1, RemoveAt(1) drops the
        // 9, and RemoveAtSwapBack(0) puts the last item, 1, in the place of the 7.
        foreach (long item in new long[] { 5, 2, 2, 9, 7 }) list.Insert(0, item);
        list.Add(1L);
        list.RemoveAt(1);
        list.RemoveAtSwapBack(0);
        Assert.Equal([1, 2, 2, 5], copy.AsSpan<long>());
        // A hit gives the index, here the first of the two 2s. A miss gives the complement of the
        // index where the item would go: 4 belongs before the 5 at index 3, and 6 at the end.
        Assert.Equal((1, ~3, ~4), (Find(3 - 1), Find(4), Find(6)));

        // An int has four bytes where the list holds items of eight. Assert.Throws accepts exactly
        // the named type, not a subclass.
        Assert.Throws<ArgumentException>(() => list.Add(1));
        Assert.Throws<InvalidOperationException>(() => list.AsSpan<int>().Length);
        Assert.Equal("Index 4 is out of range for UList of length 4",
            Assert.Throws<IndexOutOfRangeException>(() => list.RemoveAt(4)).Message);
        list.Dispose();
        Assert.False(copy.IsValid);

        int Find(long item) => copy.BinarySearch(new ReadOnlySpan<byte>(&item, sizeof(long)));
    }

    [Fact]
    public void Places_need_no_type_either()
    {
        var list = new UFreeList(1, 2, 1, Allocator.Persistent);
        list.Add("ab"u8, out int a, out int oldVersion);
        list.Add("cd"u8, out int c, out int version);
        list.RemoveAt(a);
        list.Add("ef"u8, out int e, out int newVersion);
        // The place that "ab" left is used again, so index e equals a; only the version tells the
        // two items apart.
        Assert.Equal((a, "ef", "cd"), (e, Text(list[e, newVersion]), Text(list[c, version])));
        Assert.False(list.IsValidVersion(a, oldVersion));
        Assert.Throws<ArgumentException>(() => list.Add("efg"u8, out _, out _));
        Assert.Equal(2, list.Count);
        list.Dispose();
    }

    [Fact]
    public void Bytes_can_be_seen_as_values()
    {
        var memory = new UMemory(12, 4, Allocator.Persistent);
        memory.As<int>()[1] = -1;
        Assert.Equal(new byte[] { 0, 0, 0, 0, 255, 255, 255, 255, 0, 0, 0, 0 }, memory.AsSpan());
        // Twelve bytes are not a whole number of longs.
        Assert.Throws<InvalidOperationException>(() => memory.As<long>());
        // The typed view and its way back still mean the same block, so disposing it there makes a
        // second disposal through memory throw.
        memory.As<int>().AsTypeless().Dispose();
        Assert.Throws<InvalidOperationException>(memory.Dispose);
    }

    [Fact]
    public void A_fixed_list_refuses_what_is_too_much_or_gone()
    {
        var list = new UnsafeFixedFreeList<char>(2, Allocator.Persistent);
        var a = list.Add('a');
        var b = list.Add('b');
        Assert.Equal("Cannot add more than 2 items to the list",
            Assert.Throws<InvalidOperationException>(() => list.Add('c')).Message);
        list.Remove(a);
        // The list is full again after this, so 'c' must have taken the place of 'a'. The old
        // handle has to stay invalid all the same.
        var c = list.Add('c');
        Assert.Equal((false, 'b', 'c'), (a.IsValid(), b.GetValueUnsafe(), c.GetValueUnsafe()));
        Assert.Throws<InvalidOperationException>(() => list.Remove(a));
        Assert.Throws<InvalidOperationException>(() => list.Remove(default));
        list.Dispose();
    }

    static string Text(Span<byte> bytes) => System.Text.Encoding.ASCII.GetString(bytes);

    /// <summary>
    /// The memory is passed by value, but the pointer leads to the shared block. The text may not
    /// be longer than the array in the layout, or CopyTo throws.
    /// </summary>
    static void Write(CompositeMemory<Layout> memory, params char[] text)
    {
        text.CopyTo(memory.Layout.Rest.Item1.AsSpan(memory.UnsafePointer).AsSpan<char>());
        memory.Layout.Rest.Item2.AsRef(memory.UnsafePointer) = 0.5;
    }

    static (string, double) Read(CompositeMemory<Layout> memory) => (
        memory.Layout.Rest.Item1.AsSpan(memory.UnsafePointer).AsSpan<char>().ToString(),
        memory.Layout.Rest.Item2.AsRef(memory.UnsafePointer));

    struct Layout(int length) : IMemoryLayout<Layout>
    {
        public L_Value<byte> First;
        public L_Union<L_Array, L_Value<double>> Rest = new(L_Array.OfType<char>(length), default);

        /// <summary>
        /// The order of these calls is the order in memory; GetTotalSize relies on the double being
        /// last.
        /// </summary>
        public void PopulateBuilder(ref MemoryBuilder builder)
        {
            builder.Add(ref First);
            builder.Add(ref Rest);
        }

        /// <summary>
        /// Each part is read at its offset in this layout and written at its offset in the new one.
        /// A plain copy of the whole block would not do: going from 3 chars to 5 pushes the double
        /// to a later multiple of 8.
        /// </summary>
        public readonly void CopyTo(in Layout newLayout, byte* newMem, byte* mem)
        {
            First.CopyTo(newLayout.First, newMem, mem);
            Rest.CopyTo(newLayout.Rest, newMem, mem);
        }

        public readonly int GetTotalSize() => Rest.Item2.Offset + sizeof(double);
    }
}
