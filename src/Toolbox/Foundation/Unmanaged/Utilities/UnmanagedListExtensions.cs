/*
 * Edits native lists by value, and copies them into other containers. Edits by value first look
 * for an index in the list's span, and a negative index means that nothing is found and nothing
 * removed. The lookups scan from the front, except for the one that relies on a sorted list.
 * Methods that build a new container take an allocator and leave the source undisposed, so the
 * caller has both to dispose of.
 */
namespace Foundation.Unmanaged;

/// <summary>Finds, adds and removes by value.</summary>
public static class UnmanagedListExtensions
{
    public static bool AddIfDoesNotExist<T>(this UList<T> list, in T item) where T : unmanaged, IEquatable<T>
    {
        // A linear scan, so filling a list of n distinct items this way takes O(n²) comparisons.
        bool isNew = !list.AsSpan().Contains(item);
        if (isNew) list.Add(item);
        return isNew;
    }

    /// <summary>
    /// Removes the first equal item, leaves later ones, and returns whether there was one.
    /// </summary>
    public static bool Remove<T>(this UList<T> list, in T item) where T : unmanaged, IEquatable<T>
    {
        int index = list.AsSpan().IndexOf(item);
        if (index >= 0) list.RemoveAt(index);
        return index >= 0;
    }

    /// <inheritdoc cref="AddIfDoesNotExist{T}(UList{T}, in T)"/>
    public static bool AddIfDoesNotExist<T>(this ref UnsafeList<T> list, in T item) where T : unmanaged, IEquatable<T>
    {
        // The list is taken by reference, so that adding changes the caller's variable and not a
        // copy.
        bool isNew = !list.AsSpan().Contains(item);
        if (isNew) list.Add(item);
        return isNew;
    }

    /// <inheritdoc cref="Remove{T}(UList{T}, in T)"/>
    public static bool Remove<T>(this ref UnsafeList<T> list, in T item) where T : unmanaged, IEquatable<T>
    {
        int index = list.AsSpan().IndexOf(item);
        if (index >= 0) list.RemoveAt(index);
        return index >= 0;
    }

    /// <summary>The last value takes the place of the removed one.</summary>
    public static bool RemoveSwapBack<T>(this UList<T> list, in T item) where T : unmanaged, IEquatable<T>
    {
        int index = list.AsSpan().IndexOf(item);
        if (index >= 0) list.RemoveAtSwapBack(index);
        return index >= 0;
    }

    /// <summary>Removes a value from a sorted list.</summary>
    public static void RemoveBS<T>(this UList<T> list, in T item) where T : unmanaged, IComparable<T>
    {
        // The list must be sorted by the items' own CompareTo. Among several equal items, any one
        // may be found, and a single one is removed.
        int index = list.AsSpan().BinarySearch(item);
        if (index >= 0) list.RemoveAt(index);
    }

    public static T RemoveLast<T>(this UList<T> list) where T : unmanaged
    {
        // Read before the removal, which gives up the slot. The list must not be empty, as the
        // index would be -1.
        var last = list[list.Count - 1];
        list.RemoveAt(list.Count - 1);
        return last;
    }

    public static void RemoveAll<T>(this UList<T> list, Func<T, bool> predicate) where T : unmanaged =>
        list.RemoveAll(predicate, static (predicate, item) => predicate(item));

    /// <inheritdoc cref="SpanExtensions.Any{T, TContext}"/>
    public static void RemoveAll<T, TContext>(this UList<T> list, TContext context, Func<TContext, T, bool> predicate)
        where T : unmanaged
    {
        int kept = 0;
        foreach (var item in list)
        {
            // The write index never passes the reading position, so an item is read before its
            // slot is overwritten. Kept items stay in order.
            if (!predicate(context, item)) list[kept++] = item;
        }

        list.AsSpan(kept);
    }

    /// <summary>The value at an index that wraps around in both directions.</summary>
    public static T GetWrapped<T>(this UList<T> list, int index) where T : unmanaged
    {
        // The remainder takes the sign of the index: with 5 items, 7 gives 2, while -1 gives -1
        // and then 4. An empty list throws a DivideByZeroException.
        int remainder = index % list.Count;
        return list[remainder < 0 ? remainder + list.Count : remainder];
    }

    /// <summary>
    /// Slice throws if the range reaches beyond the list's count.
    /// </summary>
    public static UList<T> GetRange<T>(this UList<T> list, int index, int count, Allocator allocator) where T : unmanaged =>
        new(list.AsSpan().Slice(index, count), allocator);

    public static void CopyTo<T>(this UList<T> list, UList<T> other) where T : unmanaged
    {
        // The two must be different lists, since the source's span is taken after this.
        other.Clear();
        other.AddRange(list.AsSpan());
    }

    public static UOrderedList<T, TComparer> ToOrdered<T, TComparer>(this UList<T> list, Allocator allocator)
        where T : unmanaged where TComparer : struct, IComparer<T>
    {
        var ordered = new UOrderedList<T, TComparer>(list.Count, allocator);
        ordered.AddRange(list.AsSpan());
        return ordered;
    }

    public static UList<T> ToUnmanagedList<T>(this IEnumerable<T> items, Allocator allocator) where T : unmanaged
    {
        // The count is taken only if it is known without enumerating, so a sequence that can be
        // run through once still works. Otherwise the list starts at 0 and grows.
        var list = new UList<T>(items.TryGetNonEnumeratedCount(out int count) ? count : 0, allocator);
        foreach (var item in items) list.Add(item);
        return list;
    }
}
