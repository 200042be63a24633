namespace Foundation.Unmanaged;

/// <summary>Finds, adds and removes by value, and sees to lists whose values own memory themselves.</summary>
public static class UnmanagedListExtensions
{
    public static bool AddIfDoesNotExist<T>(this UList<T> list, in T item) where T : unmanaged, IEquatable<T>
    {
        bool isNew = !list.AsSpan().Contains(item);
        if (isNew) list.Add(item);
        return isNew;
    }

    public static bool Remove<T>(this UList<T> list, in T item) where T : unmanaged, IEquatable<T>
    {
        int index = list.AsSpan().IndexOf(item);
        if (index >= 0) list.RemoveAt(index);
        return index >= 0;
    }

    public static T RemoveLast<T>(this UList<T> list) where T : unmanaged
    {
        var last = list[list.Count - 1];
        list.RemoveAt(list.Count - 1);
        return last;
    }

    public static void RemoveAll<T>(this UList<T> list, Func<T, bool> predicate) where T : unmanaged
    {
        int kept = 0;
        foreach (var item in list)
        {
            if (!predicate(item)) list[kept++] = item;
        }

        list.AsSpan(kept);
    }

    public static UList<T> ToUnmanagedList<T>(this IEnumerable<T> items, Allocator allocator) where T : unmanaged
    {
        var list = new UList<T>(0, allocator);
        foreach (var item in items) list.Add(item);
        return list;
    }

    public static void DisposeWithContent<T>(this UList<T> list) where T : unmanaged, IDisposable
    {
        list.DisposeContentAndClear();
        list.Dispose();
    }

    public static void DisposeContentAndClear<T>(this UList<T> list) where T : unmanaged, IDisposable
    {
        foreach (ref var item in list) item.Dispose();
        list.Clear();
    }
}
