/*
 * Tests the unmanaged containers: lists, arrays, the free list, hash maps and hash sets. Many of
 * them are handles, so a copied variable must see changes, growth and disposal made through
 * another. The expected contents are worked out by hand, or, for the large hash map test, kept in
 * a Dictionary that goes through the same operations. Containers are disposed by each test, as
 * they hold unmanaged memory.
 */
using Foundation.Unmanaged;

namespace Toolbox.Tests.Unmanaged;

public sealed class ContainerTests
{
    [Fact]
    public void Copies_of_a_list_share_its_values_and_its_end()
    {
        var list = new UList<int>(0, Allocator.Persistent);
        // Copied while the list is still empty with capacity 0, so the copy must follow each later
        // growth.
        var copy = list;
        for (int i = 0; i < 5; i++) list.Add(i);
        list.Add(list[0]);
        list.AddRange([7, 8]);
        Assert.Equal([0, 1, 2, 3, 4, 0, 7, 8], copy.AsSpan());

        // Step by step: 1 2 3 4 0 7 8, then 8 2 3 4 0 7 as the last value fills the gap, then 9 is
        // inserted at the end, and removing two from index 1 leaves 8 4 0 7 9.
        copy.RemoveAt(0);
        copy.RemoveAtSwapBack(0);
        copy.Insert(7 - 1, 9);
        copy.RemoveRange(1, 2);
        Assert.Equal([8, 4, 0, 7, 9], list.AsSpan());

        list.Dispose();
        Assert.False(copy.IsValid);
        Assert.Throws<UnmanagedMemoryException>(() => copy.Count);
        list.Dispose(); // only logs
    }

    [Fact]
    public void A_full_list_can_take_its_own_values_again()
    {
        using var list = new UList<long>([1, 2, 3], Allocator.Persistent);
        // The source lies in the list's own block, which growing may replace, so the values must
        // be copied before the old block is given up.
        list.AddRange(list.AsSpan());
        list.AddRange(list.AsSpan()[1..3]);
        Assert.Equal([1, 2, 3, 1, 2, 3, 2, 3], list.AsSpan());
    }

    [Fact]
    public void A_cached_list_grows_under_its_copies()
    {
        var list = new UCachedList<int>(0, Allocator.Persistent);
        var copy = list;
        for (int i = 0; i < 100; i++) list.Add(i);
        // Unlike in UList, RemoveAt here moves the last value into the gap: 99 lands at index 0
        // and 1 stays where it was.
        copy.RemoveAt(0);
        Assert.Equal((99, 99, 1), (list.Count, list[0], list[1]));
        list.Dispose();
    }

    [Fact]
    public void A_wrong_index_changes_nothing_and_is_named()
    {
        var list = new UnsafeList<float>([1, 2, 3], Allocator.Persistent);
        Action[] mistakes =
        [
            () => list.RemoveAt(3), () => list.RemoveAt(-1), () => list.RemoveAtSwapBack(3), () => list.Insert(4, 0),
            () => list.Insert(-1, 0), () => list.RemoveRange(2, 2), () => list.RemoveRange(-1, 1), () => list.RemoveRange(2, -1),
            () => list[3] = 0,
        ];
        Assert.All(mistakes, mistake => Assert.ThrowsAny<Exception>(mistake));
        Assert.Equal([1, 2, 3], list.AsSpan());
        Assert.Equal("Index 3 is out of range for UnsafeList<Single> of length 3",
            Assert.Throws<IndexOutOfRangeException>(() => list[3]).Message);
        list.Dispose();
        list.Dispose();
    }

    [Fact]
    public void A_negative_length_is_refused_before_it_shrinks_a_block()
    {
        // Eight ints less than nothing would count as -32 bytes in the builder's total.
        var part = L_Array.OfType<int>(-8);
        Assert.Throws<ArgumentOutOfRangeException>(() => new MemoryBuilder(64, 8).Add(ref part));
    }

    [Fact]
    public void Copies_of_an_array_see_its_new_size()
    {
        var array = new UArray<long>([1, 2, 3], Allocator.Persistent);
        var copy = array;
        array.Resize(5);
        // Written through the copy after the original was resized; the untouched new slot at index
        // 3 reads 0.
        copy[4] = 9;
        Assert.Equal([1, 2, 3, 0, 9], array.AsSpan());
        copy.Dispose();
        Assert.False(array.IsValid);
    }

    [Fact]
    public void A_free_list_tells_a_value_from_the_one_that_took_its_place()
    {
        var list = new UFreeList<char>(1, Allocator.Persistent);
        var a = list.Add('a');
        var b = list.Add('b');
        var c = list.Add('c');
        a.Dispose();
        b.TryFree();
        // Freeing twice must do nothing, or the slot would be handed out twice. The slot freed
        // last is reused first, so d gets b's.
        b.TryFree();
        var d = list.Add('d');
        Assert.Equal((b.Index, 'd', 2), (d.Index, list[b.Index], list.Count));
        Assert.Equal((false, false, true, true), (a.IsValid, b.IsValid, c.IsValid, d.IsValid));
        // Index and version belong together: list[b.Index] reads the new 'd', but b carries the
        // old version and is turned away.
        Assert.Throws<IndexOutOfRangeException>(() => b.Value);
        Assert.Throws<IndexOutOfRangeException>(() => list.RemoveAt(a.Index));

        string values = "";
        foreach (char value in list) values += value;
        // Values come in slot order and free slots are skipped: a's is empty, b's holds 'd', then
        // comes 'c'.
        Assert.Equal("dc", values);

        var clone = list.Clone(Allocator.Persistent);
        list.Clear();
        // The clone keeps slots and versions, so the old handle's numbers still fit there after
        // the list itself was cleared.
        Assert.Equal('c', clone[c.Index, c.Version]);
        clone.Dispose();
        var e = list.Add('e');
        Assert.Equal((a.Index, 'e'), (e.Index, e.Value));
        Assert.False(c.IsValid || d.IsValid || default(UFreeListAccessor<char>).IsValid);
        list.Dispose();
        Assert.False(e.IsValid);
    }

    [Fact]
    public void A_hash_map_holds_what_a_dictionary_does()
    {
        // The fixed seed gives the same operations on each run with the same runtime.
        var random = new Random(1);
        var map = new UHashMap<int, long, IntComparer>(0, Allocator.Persistent);
        var expected = new Dictionary<int, long>();
        for (int i = 0; i < 100_000; i++)
        {
            if (i % 10_000 == 0) map.EnsureCapacityForAddition(map.Count / 2);
            // Multiples of 8, negative ones included, from 80,000 possible keys, so that keys come
            // back for updates and removals.
            int key = random.Next(-40_000, 40_000) * 8;
            if (random.Next(3) == 0)
            {
                Assert.Equal(expected.Remove(key, out long wanted), map.Remove(key, out long removed));
                Assert.Equal(wanted, removed);
            }
            else
            {
                // The returned reference points to the stored value, which starts at 0 for a new
                // key, so the sum matches before + i in the dictionary, where a missing key also
                // gives 0.
                map.GetOrAdd(key, out bool added) += i;
                Assert.Equal(!expected.TryGetValue(key, out long before), added);
                expected[key] = before + i;
            }
        }

        Assert.True(map.Count > 32_768);
        Assert.Equal(expected.Count, map.Count);
        int seen = 0;
        foreach (ref var entry in map)
        {
            // Comparing entries alone would not notice a skipped one; the count does.
            seen++;
            Assert.Equal(expected[entry.Key], entry.Value);
        }

        Assert.Equal(expected.Count, seen);
        Assert.All(expected, pair => Assert.Equal(pair.Value, map[pair.Key]));
        map.Clear();
        Assert.False(map.ContainsKey(8) || map.Remove(8));
        Assert.StartsWith("Key 8 not found", Assert.Throws<ArgumentException>(() => map[8]).Message);
        map.Dispose();
    }

    [Fact]
    public void A_hash_set_holds_each_key_once_and_fills_gaps_first()
    {
        var set = new UHashSet<(int Index, int Version), DefaultComparer<(int, int)>>(2, Allocator.Persistent);
        // The third key repeats the first and is refused. The keys are added while the assertion
        // walks the lazy Select, so walking it again would add them again.
        Assert.Equal([true, true, false, true], new[] { (1, 1), (1, 2), (1, 1), (2, 1) }.Select(key => set.Add(key)));
        Assert.True(set.Remove((1, 2)));
        Assert.True(set.Add((7, 7)));
        Assert.False(set.Contains((1, 2)));
        var keys = new List<(int, int)>();
        foreach (var key in set) keys.Add(key);
        // (7, 7) took the gap left by (1, 2) and so comes before (2, 1).
        Assert.Equal([(1, 1), (7, 7), (2, 1)], keys);

        var clone = set.Clone(Allocator.Persistent);
        set.Dispose();
        Assert.True(clone.Contains((7, 7)) && clone.Add((1, 2)) && clone.Remove((2, 1)));
        clone.Dispose();
    }

    [Fact]
    public void A_map_keeps_its_own_comparer_when_it_grows_and_is_cloned()
    {
        using var map = new UHashMap<int, int, Remainder>(1, Allocator.Persistent, new Remainder(10));
        // The 25 keys fall into 10 by their last digit, and later values overwrite earlier ones:
        // 3, 13, 23 leaves 23, and 7, 17 leaves 17. A default Remainder has divisor 0 and would
        // throw, so growing and cloning must carry the comparer along.
        for (int i = 0; i < 25; i++) map[i] = i;
        using var clone = map.Clone(Allocator.Persistent);
        Assert.Equal((10, 23, 17), (clone.Count, clone[103], clone.GetValueRefInEntry(clone.FindEntry(7))));

        int entry = map.FindEntry(3);
        // 53 equals 3 for this comparer, so the entry found above is now free and must not be
        // read.
        Assert.True(map.Remove(53));
        Assert.Throws<ArgumentException>(() => map.GetValueRefInEntry(entry));
    }

    [Fact]
    public void Hash_tables_grow_from_prime_to_prime_and_only_the_shared_set_fills_up()
    {
        using var map = new UHashMap<int, int, IntComparer>(0, Allocator.Persistent);
        using var shared = new UHashSet<int, IntComparer>(0, Allocator.Persistent);
        var set = new UnsafeHashSet<int, IntComparer>(2, Allocator.Persistent, exactSize: true);
        var capacities = new List<(int, int, int)>();
        for (int key = -2; key < 2; key++)
        {
            Assert.True(map.Set(key, key) && shared.Add(key) && set.Add(key));
            capacities.Add((map.Capacity, shared.Capacity, set.Capacity));
        }

        // The shared set fills all 3 slots and grows at the fourth key. The map grows at its third
        // key and the unsafe set, of size 2, at its second, so neither uses its last slot.
        Assert.Equal([(3, 3, 2), (3, 3, 7), (7, 3, 7), (7, 7, 7)], capacities);
        set.Dispose();

        map.Remove(-1);
        Assert.Throws<ArgumentOutOfRangeException>(() => map.EnsureCapacityForAddition(100_000));
        Assert.Equal((7, 3), (map.Capacity, map.FindEntry(1)));
        map.EnsureCapacityForAddition(1000);
        // Key 1 was the fourth added, at entry 3. The refused request leaves it there; growing
        // closes the gap left by -1 and moves it to 2, so entry numbers do not survive growth.
        Assert.Equal((1361, 2, -2), (map.Capacity, map.FindEntry(1), map[-2]));
    }

    [Fact]
    public void A_temporary_map_outlives_a_scope_in_which_it_grew()
    {
        using var map = new UHashMap<(int, int), int, Int2Comparer>(0, Allocator.Temp);
        using (UnmanagedMemory.BeginTempScope())
        {
            // The map was made outside the scope but grows inside it, so its new memory must not
            // be released when the scope ends.
            for (int i = 0; i < 100; i++) map[(i, -i)] = i;
        }

        map.EnsureCapacityForAddition(500);
        Assert.Equal((100, 42), (map.Count, map[(42, -42)]));
    }

    readonly struct Remainder(int divisor) : IEqualityComparer<int>
    {
        public bool Equals(int x, int y) => x % divisor == y % divisor;

        /// <summary>
        /// Must follow Equals: keys with the same remainder need the same hash to be found as one.
        /// </summary>
        public int GetHashCode(int key) => key % divisor;
    }
}
