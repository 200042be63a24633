namespace Foundation.Unmanaged;

/// <summary>
/// Sorts in place without allocating, whereas the standard sort boxes a struct comparer. The sort isn't stable.
/// </summary>
public static partial class SpanExtensions
{
    interface IOrder<T>
    {
        int Compare(ref T a, ref T b);
    }

    public static void SortWith<T, TComparer>(this Span<T> span, TComparer comparer) where TComparer : IComparer<T> =>
        span.Sort(comparer, static (comparer, a, b) => comparer.Compare(a, b));

    /// <summary>Passes the context through, so that the comparison can be static.</summary>
    public static void Sort<T, TContext>(this Span<T> span, TContext context, Func<TContext, T, T, int> comparison) =>
        HeapSort(span, new ContextOrder<T, TContext>(context, comparison));

    /// <summary>The comparison gets references into the span.</summary>
    public static void Sort<T>(this Span<T> span, RefFunc<T, T, int> comparison) => HeapSort(span, new RefOrder<T>(comparison));

    /// <summary>Sorts by a key, which is computed in every comparison.</summary>
    public static void OrderBy<T, TKey>(this Span<T> span, Func<T, TKey> selector) =>
        span.Sort(selector, static (selector, a, b) => CompareKeys(selector, a, b));

    /// <summary>Sorts by a first key, and where that is equal by a second.</summary>
    public static void OrderBy<T, TKey1, TKey2>(this Span<T> span, Func<T, TKey1> selector1, Func<T, TKey2> selector2) =>
        span.Sort((First: selector1, Second: selector2), static (keys, a, b) =>
            CompareKeys(keys.First, a, b) is not 0 and var order ? order : CompareKeys(keys.Second, a, b));

    static int CompareKeys<T, TKey>(Func<T, TKey> selector, T a, T b) => Comparer<TKey>.Default.Compare(selector(a), selector(b));

    /// <summary>Needs no scratch memory, and is O(n log n) in the worst case.</summary>
    static void HeapSort<T, TOrder>(Span<T> span, TOrder order) where TOrder : struct, IOrder<T>
    {
        for (int parent = span.Length / 2 - 1; parent >= 0; parent--) SiftDown(span, parent, ref order);
        for (int last = span.Length - 1; last > 0; last--)
        {
            span.Swap(0, last);
            SiftDown(span[..last], 0, ref order);
        }
    }

    static void SiftDown<T, TOrder>(Span<T> heap, int parent, ref TOrder order) where TOrder : struct, IOrder<T>
    {
        while (parent < heap.Length / 2)
        {
            int child = 2 * parent + 1;
            if (child + 1 < heap.Length && order.Compare(ref heap[child], ref heap[child + 1]) < 0) child++;
            if (order.Compare(ref heap[parent], ref heap[child]) >= 0) return;
            heap.Swap(parent, child);
            parent = child;
        }
    }

    readonly struct ContextOrder<T, TContext>(TContext context, Func<TContext, T, T, int> comparison) : IOrder<T>
    {
        public int Compare(ref T a, ref T b) => comparison(context, a, b);
    }

    readonly struct RefOrder<T>(RefFunc<T, T, int> comparison) : IOrder<T>
    {
        public int Compare(ref T a, ref T b) => comparison(ref a, ref b);
    }
}
