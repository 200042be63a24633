/*
 * Tests the helpers for spans and the typed native collections: rotating, shuffling, sorting,
 * searching, weighted choice, queries, ordered lists, queues, text and grids. Most expectations
 * are small enough to be traced by hand, and searches report a miss as the complement of the
 * insertion index. Tests that draw random numbers set a fixed seed first, so that each run sees
 * the same values. Descending is the comparer that the sorting and ordered list tests share.
 */
using Engine.Maths;
using Foundation.Unmanaged;

namespace Toolbox.Tests.Unmanaged;

public sealed class UtilityTests
{
    /// <summary>
    /// The offset counts modulo the length, also below zero: with five items 7 acts like 2, -7 like
    /// 3, and 5 changes nothing. An empty span has no length to divide by and must simply be left
    /// alone.
    /// </summary>
    [Theory]
    [InlineData(2, "23401")]
    [InlineData(-1, "40123")]
    [InlineData(7, "23401")]
    [InlineData(-7, "34012")]
    [InlineData(5, "01234")]
    public void Rotating_brings_to_the_back_what_falls_out_in_front(int offset, string expected)
    {
        Span<char> span = ['0', '1', '2', '3', '4'];
        span.Rotate(offset);
        Assert.Equal(expected, span.ToString());
        Span<char>.Empty.Rotate(offset);
    }

    [Fact]
    public void Shuffling_keeps_pairs_together_and_loses_nothing()
    {
        Rng.Shared = new Rng(1);
        var keys = Enumerable.Range(0, 100).ToArray();
        var doubles = keys.Select(key => 2 * key).ToArray();
        // Both spans must go through the same swaps, so that doubles[i] is still twice keys[i]
        // afterwards.
        keys.AsSpan().Shuffle(doubles);
        Assert.NotEqual(Enumerable.Range(0, 100), keys);
        Assert.Equal(Enumerable.Range(0, 100), keys.Order());
        Assert.Equal(keys.Select(key => 2 * key), doubles);
    }

    [Fact]
    public void Values_are_sorted_and_found_by_their_key()
    {
        (int Key, char Name)[] items = [(7, 'd'), (3, 'b'), (1, 'a'), (3, 'c')];
        // The name is part of the sort key and settles the tie between the two 3s, so the result
        // does not depend on a stable sort.
        items.AsSpan().OrderBy(item => (item.Key, item.Name));
        ReadOnlySpan<(int Key, char Name)> sorted = items;
        Assert.Equal("abcd", string.Concat(items.Select(item => item.Name)));
        // The sorted keys are 1, 3, 3, 7. Key 3 gives index 1, the first of its two matches; 4 is
        // missing and would go to index 3, hence ~3.
        int[] found = [.. new[] { 0, 1, 3, 4, 7, 9 }.Select(key => items.AsSpan().BinarySearchMin(key, item => item.Key))];
        Assert.Equal([~0, 0, 1, ~3, 3, ~4], found);
        // The slice leaves out the 7, and of the two items with key 3 the earlier one wins.
        Assert.Equal('b', sorted[..3].Max(item => item.Key).Name);
    }

    [Fact]
    public void Sorting_agrees_with_the_platform_and_makes_no_garbage()
    {
        var random = new Random(1);
        for (int length = 0; length < 40; length++)
        {
            // Values below 20 make duplicates certain in the longer arrays, and they keep a - b in
            // the comparison below far from overflow.
            int[] items = [.. Enumerable.Range(0, length).Select(_ => random.Next(20))];
            int[] ascending = [.. items.Order()];
            items.AsSpan().SortWith(new Descending());
            Assert.Equal(ascending.Reverse(), items);
            items.AsSpan().Sort(static (ref int a, ref int b) => a - b);
            Assert.Equal(ascending, items);
        }

        using var list = new UList<int>([5, 3, 9, 1, 5, 2], Allocator.Persistent);
        // The first run is a warm-up: static lambdas are allocated once, on first use, and would
        // otherwise be counted as garbage of the sort.
        SortAll();
        long before = GC.GetAllocatedBytesForCurrentThread();
        SortAll();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
        Assert.Equal([2, 9, 5, 5, 3, 1], list.AsSpan());

        void SortAll()
        {
            list.AsSpan().SortWith(new Descending());
            // Even numbers come first because their remainder is 0; the negated value then sorts
            // each group from high to low.
            list.AsSpan().OrderBy(static item => item % 2, static item => -item);
        }
    }

    [Fact]
    public void A_value_is_picked_as_often_as_its_weight_says()
    {
        Rng.Shared = new Rng(1);
        var counts = new int[4];
        ReadOnlySpan<int> items = [0, 1, 2, 3];
        // Each item is its own weight, so the total is 6 and the 3 should come up three times as
        // often as the 1, with some room for chance. Weight 0 must never be picked.
        for (int i = 0; i < 4000; i++) counts[items.WeightedRandom(item => item)]++;
        Assert.Equal(0, counts[0]);
        Assert.InRange(counts[3] / (float)counts[1], 2.5f, 3.5f);
        Assert.Equal(0, ReadOnlySpan<int>.Empty.WeightedRandom(_ => 1)); // and complains in the log
    }

    [Fact]
    public void A_chain_of_queries_leaves_only_its_result()
    {
        var source = new[] { 1, 2, 3, 4, 5, 6, 7 }.ToUnmanagedList(Allocator.Persistent);
        // Where leaves 3 to 7, Distinct keeps the first item for each remainder, 3, 4 and 5, and
        // Select multiplies by ten. The chain uses up its source, which must not be touched
        // afterwards.
        var remainders = source.Where(item => item > 2).Distinct(item => item % 3).Select(item => item * 10);
        Assert.Equal([30, 40, 50], remainders.AsSpan());
        Assert.False(source.IsValid);

        remainders.RemoveAll(item => item == 40);
        Assert.True(remainders.Remove(30));
        Assert.False(remainders.AddIfDoesNotExist(50));
        // The tuple is evaluated from left to right, so Count is read after the last item has
        // gone.
        Assert.Equal((50, 0), (remainders.RemoveLast(), remainders.Count));
        Assert.Throws<IndexOutOfRangeException>(() => remainders.RemoveLast());
    }

    [Fact]
    public void A_list_can_free_the_memory_of_its_values()
    {
        var outer = new UList<UList<int>>(2, Allocator.Persistent);
        var inner = new UList<int>(2, Allocator.Persistent);
        outer.Add(inner);
        // The items and the outer list are freed at the end of the using, not when the disposer is
        // made.
        using (outer.GetContentDisposer()) Assert.True(inner.IsValid);
        Assert.False(inner.IsValid || outer.IsValid);

        var map = new UHashMap<int, UList<int>, IntComparer>(2, Allocator.Persistent);
        // GetOrAdd returns a reference to the value in the map, so this one line stores the new
        // list there and keeps a copy in inner.
        inner = map.GetOrAdd(1, out _) = new UList<int>(2, Allocator.Persistent);
        map.DisposeWithValues();
        Assert.False(inner.IsValid || map.IsValid);
    }

    [Fact]
    public void Ordered_lists_stay_in_order_and_can_be_combined()
    {
        var a = new UOrderedList<int, Descending>(0, Allocator.Temp);
        foreach (int item in new[] { 2, 3, 1, 2 }) a.Add(item);
        var b = new UOrderedList<int, Descending>(0, Allocator.Temp);
        b.AddRange([2, 4, 2, 2]);
        Assert.Equal([3, 2, 2, 1], a.AsSpan());
        // Intersect keeps a value as often as the list with fewer of it, here two 2s out of two
        // and three. Union keeps all eight items, duplicates included.
        Assert.Equal([2, 2], a.Intersect(b, Allocator.Temp).AsSpan());
        Assert.Equal([4, 3, 2, 2, 2, 2, 2, 1], a.Union(b, Allocator.Temp).AsSpan());
        Assert.Equal((0, ~4), (a.BinarySearch(3), a.BinarySearch(0)));
        // FindBySortedArg returns the item and not its index, or the default if none matches. The
        // selector must rise along the list, as -3, -2, -2, -1 does here.
        Assert.Equal((1, 0), (a.FindBySortedArg(-1, item => -item), a.FindBySortedArg(-9, item => -item)));
        Assert.Equal((true, false), (a.Remove(2), a.Remove(9)));
        Assert.Equal([3, 2, 1], a.AsSpan());
    }

    [Fact]
    public void A_short_ordered_list_finds_all_its_matches_in_a_long_one()
    {
        var few = new UOrderedList<int, Descending>(0, Allocator.Temp);
        few.AddRange([500, 70, 70, 70, 70, 31, 0, -3]);
        var many = new UOrderedList<int, Descending>(0, Allocator.Temp);
        // Gives the even numbers from 0 to 198, three times each: 70 and 0 are in both lists, 31
        // and 500 are not.
        for (int i = 0; i < 300; i++) many.Add(i / 3 * 2);

        var result = few.Intersect(many, Allocator.Temp);
        Assert.Equal([70, 70, 70, 0], result.AsSpan());
        // This overload adds to the result without clearing it, so the three 70s and the 0 from
        // before are there twice.
        many.Intersect(few, result);
        Assert.Equal([70, 70, 70, 70, 70, 70, 0, 0], result.AsSpan());
        // Searching a part of the list still gives indices that count from the start of the whole
        // list.
        Assert.Equal((5, ~5, ~6), (few.BinarySearch(31, 2, 7), few.BinarySearch(40, 2, 7), few.BinarySearch(31, 6, 7)));
    }

    /// <summary>
    /// The remainder of a negative number is negative in C#, so -7 % 3 is -1 and has to be moved up
    /// to 2, the index of 'c'.
    /// </summary>
    [Theory]
    [InlineData(-1, 'c')]
    [InlineData(-7, 'c')]
    [InlineData(3, 'a')]
    public void An_index_can_go_on_at_the_other_end(int index, char expected)
    {
        using var list = new UList<char>("abc", Allocator.Persistent);
        Assert.Equal(expected, list.GetWrapped(index));
    }

    [Fact]
    public void A_queue_gives_first_what_came_first()
    {
        using var queue = new UQueue<char>(1, Allocator.Persistent);
        foreach (char item in "abc") queue.Enqueue(item);
        // Index 0 is not the front: it gives the newest item, while Peek and Dequeue give the
        // oldest. The order in the tuple matters, since Dequeue changes the queue.
        Assert.Equal(('c', 'a', 'a', 'b'), (queue[0], queue.Peek(), queue.Dequeue(), queue.Dequeue()));
        Assert.True(queue.TryDequeue(out char last));
        Assert.Equal('c', last);
        Assert.False(queue.TryDequeue(out _));
    }

    [Fact]
    public void Native_text_compares_by_its_characters()
    {
        using var text = new UString("ab", Allocator.Persistent);
        text.Add('c');
        text.Add("de");
        using var same = new UString("abcde", Allocator.Persistent);
        using var shorter = new UString("abc", Allocator.Persistent);
        Assert.Equal("abcde", text.ToString());
        // Text that was put together in steps must equal text made at once, and so must its hash,
        // or lookups would miss it.
        Assert.Equal((text.GetHashCode(), text), (same.GetHashCode(), same));
        Assert.True(shorter.CompareTo(text) < 0 && text.CompareTo(shorter) > 0);
        // Str32 cuts off what exceeds 32 characters instead of throwing.
        Assert.Equal(new string('x', 32), new Str32(new string('x', 40)).ToString());
        Assert.NotEqual(new Str32("ab"), new Str32("abc"));
    }

    [Fact]
    public void A_grid_checks_each_direction_by_itself()
    {
        Span<int> cells = [0, 1, 2, 3, 4, 5];
        var grid = new Span2D<int>(cells, 3, 2);
        grid[2, 1] = 9;
        Assert.Equal((9, 3), (cells[5], grid[0, 1]));
        // Column 3 of row 0 would be cell 3 of the span, which exists but belongs to the next row,
        // so a check of the flat index alone would miss it.
        Assert.Throws<IndexOutOfRangeException>(() => new Span2D<int>(new int[6], 3, 2)[3, 0]);
        Assert.Throws<ArgumentException>(() => new Span2D<int>(new int[6], 4, 2).Width);
    }

    /// <summary>
    /// The ordered lists are given only this type and no instance, so it must work without any
    /// state.
    /// </summary>
    struct Descending : IComparer<int>
    {
        public readonly int Compare(int x, int y) => y.CompareTo(x);
    }
}
