namespace Foundation.Unmanaged;

/// <summary>
/// Makes new lists of others. The source is disposed of unless told otherwise, so that a chain of them leaves only its result.
/// </summary>
public static class UnmanagedLinq
{
    public static UList<T> Where<T>(
        this UList<T> list, Func<T, bool> predicate, Allocator allocator = Allocator.Temp, bool disposeSrc = true)
        where T : unmanaged
    {
        var result = new UList<T>(list.Count, allocator);
        foreach (var item in list)
        {
            if (predicate(item)) result.Add(item);
        }

        if (disposeSrc) list.Dispose();
        return result;
    }

    public static UList<T2> Select<T1, T2>(
        this UList<T1> list, Func<T1, T2> selector, Allocator allocator = Allocator.Temp, bool disposeSrc = true)
        where T1 : unmanaged where T2 : unmanaged
    {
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
        using var keys = new UHashSet<TKey>(list.Count, Allocator.Temp);
        return list.Where(item => keys.Add(selector(item)), allocator, disposeSrc);
    }

    /// <summary>Pairs what has the same index in both lists; the second must be as long as the first.</summary>
    public static UList<T3> Zip<T1, T2, T3>(this UList<T1> list1, UList<T2> list2, Func<T1, T2, T3> zipper, Allocator allocator)
        where T1 : unmanaged where T2 : unmanaged where T3 : unmanaged
    {
        var result = new UList<T3>(list1.Count, allocator);
        for (int i = 0; i < list1.Count; i++) result.Add(zipper(list1[i], list2[i]));
        return result;
    }
}
