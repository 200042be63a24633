/*
 * Ends the lifetime of elements that own native memory, together with that of their container. The
 * elements go first, because they lie in the memory that the container gives back. Lists and
 * arrays pass their spans to a shared loop that logs exceptions and carries on, while sets and
 * maps are enumerated directly. After a call that disposes of the container, other copies of its
 * handle must not be used.
 */
namespace Foundation.Unmanaged;

/// <summary>Disposes the elements of native containers that hold native memory.</summary>
public static class UnmanagedContentExtensions
{
    public static void DisposeContentAndClear<T>(this UList<T> list) where T : unmanaged, IDisposable
    {
        DisposeAll(list.AsSpan());
        // The list itself isn't disposed of, so its owner still has to do that.
        list.Clear();
    }

    public static void DisposeWithContent<T>(this UList<T> list) where T : unmanaged, IDisposable
    {
        DisposeAll(list.AsSpan());
        list.Dispose();
    }

    public static void DisposeWithContent<T>(this UArray<T> array) where T : unmanaged, IDisposable
    {
        DisposeAll(array.AsSpan());
        array.Dispose();
    }

    /// <summary>
    /// Taken by reference, so that disposing acts on the caller's variable and not on a copy.
    /// </summary>
    public static void DisposeWithContent<T>(this ref UnsafeArray<T> array) where T : unmanaged, IDisposable
    {
        DisposeAll(array.AsSpan());
        array.Dispose();
    }

    public static void DisposeWithContent<TKey, TComparer>(this UHashSet<TKey, TComparer> set)
        where TKey : unmanaged, IDisposable where TComparer : unmanaged, IEqualityComparer<TKey>
    {
        foreach (var key in set) key.Dispose();
        set.Dispose();
    }

    public static void DisposeWithKeys<TKey, TValue, TComparer>(this UHashMap<TKey, TValue, TComparer> map)
        where TKey : unmanaged, IDisposable where TValue : unmanaged where TComparer : unmanaged, IEqualityComparer<TKey>
    {
        // Entries are enumerated by reference, so the key is disposed in place. The values are
        // left alone, which suits values that own nothing.
        foreach (ref var entry in map) entry.Key.Dispose();
        map.Dispose();
    }

    public static void DisposeWithValues<TKey, TValue, TComparer>(this UHashMap<TKey, TValue, TComparer> map)
        where TKey : unmanaged where TValue : unmanaged, IDisposable where TComparer : unmanaged, IEqualityComparer<TKey>
    {
        // The keys are not disposed of here.
        foreach (ref var entry in map) entry.Value.Dispose();
        map.Dispose();
    }

    /// <summary>For a using statement that disposes the elements together with their list.</summary>
    public static UnmanagedListContentDisposer<T> GetContentDisposer<T>(this UList<T> list) where T : unmanaged, IDisposable =>
        new(list);

    /// <summary>An element that throws doesn't stop the disposal of the others.</summary>
    static void DisposeAll<T>(Span<T> items) where T : IDisposable
    {
        for (int i = 0; i < items.Length; i++)
        {
            try
            {
                // Called through the index, this acts on the element in the span, whereas a
                // foreach variable would be a copy.
                items[i].Dispose();
            }
            catch (Exception exception)
            {
                Log.Exception(new InvalidOperationException($"Failed to dispose element at index {i}", exception));
            }
        }
    }
}
