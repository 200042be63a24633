/*
 * Filters, maps and pairs the items of native containers into newly allocated lists. The operators
 * run at once rather than lazily, so a source can be disposed of as soon as its result is filled.
 * Filtering and removing duplicates share one loop, which takes a context so that its predicate
 * needs no closure. Zipping is the exception to the disposal of sources: it leaves both lists to
 * the caller, who also owns the result.
 */
namespace Foundation.Unmanaged;

/// <summary>
/// LINQ-style operators on native lists. They dispose of their source by default, so that a chain leaves only its result.
/// </summary>
public static class UnmanagedLinq
{
    /// <summary>
    /// Pass false for disposeSrc if the list, or any copy of its handle, is used afterwards.
    /// </summary>
    public static UList<T> Where<T>(
        this UList<T> list, Func<T, bool> predicate, Allocator allocator = Allocator.Temp, bool disposeSrc = true)
        where T : unmanaged =>
        list.Where(predicate, static (predicate, item) => predicate(item), allocator, disposeSrc);

    /// <inheritdoc cref="SpanExtensions.Any{T, TContext}"/>
    public static UList<T> Where<T, TContext>(
        this UList<T> list, TContext context, Func<TContext, T, bool> predicate,
        Allocator allocator = Allocator.Temp, bool disposeSrc = true)
        where T : unmanaged
    {
        var result = Filter(list.AsSpan(), context, predicate, allocator);
        // This must come after the filtering, which reads from a span over the list's memory.
        if (disposeSrc) list.Dispose();
        return result;
    }

    public static UList<T> Where<T>(
        this UArray<T> array, Func<T, bool> predicate, Allocator allocator = Allocator.Temp, bool disposeSrc = true)
        where T : unmanaged
    {
        var result = Filter(array.AsSpan(), predicate, static (predicate, item) => predicate(item), allocator);
        if (disposeSrc) array.Dispose();
        return result;
    }

    public static UList<T2> Select<T1, T2>(
        this UList<T1> list, Func<T1, T2> selector, Allocator allocator = Allocator.Temp, bool disposeSrc = true)
        where T1 : unmanaged where T2 : unmanaged
    {
        // Each item yields exactly one result, so the count is the capacity needed.
        var result = new UList<T2>(list.Count, allocator);
        foreach (var item in list) result.Add(selector(item));
        if (disposeSrc) list.Dispose();
        return result;
    }

    /// <summary>Keeps the first value of each key.</summary>
    public static UList<T> Distinct<T, TKey>(
        this UList<T> list, Func<T, TKey> selector, Allocator allocator = Allocator.Temp, bool disposeSrc = true)
        where T : unmanaged where TKey : unmanaged, IEquatable<TKey>
    {
        // The set can be disposed of on return, because the filtering is finished by then and the
        // result holds items, not keys.
        using var keys = new UHashSet<TKey, DefaultComparer<TKey>>(0, Allocator.Temp);
        // Add returns true for a key that wasn't in the set yet, so the predicate has a side
        // effect and relies on being called once per item, in order. Items with the keys 3, 5, 3
        // pass as true, true, false.
        return list.Where((keys, selector), static (seen, item) => seen.keys.Add(seen.selector(item)), allocator, disposeSrc);
    }

    /// <summary>Pairs what has the same index in both lists; the second must be as long as the first.</summary>
    public static UList<(T1, T2)> Zip<T1, T2>(this UList<T1> list1, UList<T2> list2, Allocator allocator)
        where T1 : unmanaged where T2 : unmanaged =>
        list1.Zip(list2, static (item1, item2) => (item1, item2), allocator);

    /// <inheritdoc cref="Zip{T1, T2}"/>
    public static UList<T3> Zip<T1, T2, T3>(this UList<T1> list1, UList<T2> list2, Func<T1, T2, T3> zipper, Allocator allocator)
        where T1 : unmanaged where T2 : unmanaged where T3 : unmanaged
    {
        var result = new UList<T3>(list1.Count, allocator);
        // The first list sets the length, so further items of a longer second list are ignored.
        for (int i = 0; i < list1.Count; i++) result.Add(zipper(list1[i], list2[i]));
        return result;
    }

    static UList<T> Filter<T, TContext>(Span<T> items, TContext context, Func<TContext, T, bool> predicate, Allocator allocator)
        where T : unmanaged
    {
        // Room for the case that every item passes, so the capacity may exceed the final count.
        // Items keep their order.
        var result = new UList<T>(items.Length, allocator);
        foreach (var item in items)
        {
            if (predicate(context, item)) result.Add(item);
        }

        return result;
    }
}
