using Engine.Maths;

namespace Foundation.Unmanaged;

/// <summary>Span operations that .NET lacks. All containers expose spans, so these serve them all.</summary>
public static class SpanExtensions
{
    /// <summary>Searches a sorted span from one index to another, both included.</summary>
    /// <returns>The index of an equal value, or the complement of the one where it would have to be inserted.</returns>
    public static int BinarySearch<T, TComparer>(this ReadOnlySpan<T> span, T value, TComparer comparer, int min, int max)
        where TComparer : IComparer<T>
    {
        if (max < min) return ~min;
        int index = span[min..(max + 1)].BinarySearch(value, comparer);
        return index < 0 ? ~(~index + min) : index + min;
    }

    /// <summary>A binary search that returns the first of several equal values, even if that lies before the range.</summary>
    public static int BinarySearchMin<T>(this ReadOnlySpan<T> span, T value, int min, int max) where T : IComparable<T>
    {
        int index = span.BinarySearch(value, Comparer<T>.Default, min, max);
        while (index > 0 && span[index - 1].CompareTo(value) == 0) index--;
        return index;
    }

    /// <summary>Finds a value by the key by which the span is sorted.</summary>
    /// <returns>The first index with that key, or the complement of the one where it would have to be inserted.</returns>
    public static int BinarySearchMin<T, TKey>(this ReadOnlySpan<T> span, TKey key, Func<T, TKey> selector)
        where TKey : IComparable<TKey>
    {
        int low = 0;
        int high = span.Length;
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (selector(span[middle]).CompareTo(key) < 0) low = middle + 1;
            else high = middle;
        }

        return low < span.Length && selector(span[low]).CompareTo(key) == 0 ? low : ~low;
    }

    /// <summary>The first value with the greatest key.</summary>
    public static T Max<T, TKey>(this ReadOnlySpan<T> span, Func<T, TKey> selector) where TKey : IComparable<TKey>
    {
        var max = span[0];
        var maxKey = selector(max);
        foreach (var item in span[1..])
        {
            var key = selector(item);
            if (key.CompareTo(maxKey) > 0) (max, maxKey) = (item, key);
        }

        return max;
    }

    public static bool Any<T>(this ReadOnlySpan<T> span, Func<T, bool> predicate) =>
        span.Any(predicate, static (predicate, item) => predicate(item));

    /// <summary>Passes the context through, so that the predicate can be static and allocates nothing.</summary>
    public static bool Any<T, TContext>(this ReadOnlySpan<T> span, TContext context, Func<TContext, T, bool> predicate)
    {
        foreach (var item in span)
        {
            if (predicate(context, item)) return true;
        }

        return false;
    }

    public static bool All<T>(this ReadOnlySpan<T> span, Func<T, bool> predicate) =>
        span.All(predicate, static (predicate, item) => predicate(item));

    /// <inheritdoc cref="Any{T, TContext}"/>
    public static bool All<T, TContext>(this ReadOnlySpan<T> span, TContext context, Func<TContext, T, bool> predicate)
    {
        foreach (var item in span)
        {
            if (!predicate(context, item)) return false;
        }

        return true;
    }

    public static int Count<T>(this ReadOnlySpan<T> span, Func<T, bool> predicate)
    {
        int count = 0;
        foreach (var item in span)
        {
            if (predicate(item)) count++;
        }

        return count;
    }

    public static int Sum(this ReadOnlySpan<int> span)
    {
        int sum = 0;
        foreach (int item in span) sum += item;
        return sum;
    }

    /// <summary>Picks a value at random, with a probability proportional to its weight.</summary>
    public static T? WeightedRandom<T>(this ReadOnlySpan<T> span, Func<T, float> weight)
    {
        if (span.WeightedRandom(weight, static (weight, item) => weight(item)) is { } picked) return picked.Item;
        const string Problem = "WeightedRandom failed to find a result.";
        Log.Exception(new InvalidOperationException(span.IsEmpty
            ? $"{Problem} List is empty. Returning default"
            : $"{Problem} Total weight: {span.Sum(weight, static (weight, item) => weight(item))}, "
                + $"count: {span.Length}, returning random"));
        return span.IsEmpty ? default : span[Rng.Shared.Below(span.Length)];
    }

    /// <summary>The same with a context, as <see cref="Any{T, TContext}"/> has it.</summary>
    /// <returns>Null if no value has a weight.</returns>
    public static (int Index, T Item)? WeightedRandom<T, TContext>(
        this ReadOnlySpan<T> span, TContext context, Func<TContext, T, float> weight)
    {
        float drawn = Rng.Shared.Range(0, span.Sum(context, weight));
        for (int i = 0; i < span.Length; i++)
        {
            float itsWeight = weight(context, span[i]);
            if (drawn < itsWeight) return (i, span[i]);
            drawn -= itsWeight;
        }

        return null;
    }

    /// <summary>Picks the values with these indices, in their order.</summary>
    public static void IndexMany<T>(this ReadOnlySpan<T> values, ReadOnlySpan<int> indices, Span<T> result)
    {
        for (int i = 0; i < indices.Length; i++) result[i] = values[indices[i]];
    }

    /// <summary>For reports: {1, 2, 3}.</summary>
    public static string Join<T>(this ReadOnlySpan<T> span, string separator) => $"{{{string.Join(separator, span.ToArray())}}}";

    static float Sum<T, TContext>(this ReadOnlySpan<T> span, TContext context, Func<TContext, T, float> selector)
    {
        float sum = 0;
        foreach (var item in span) sum += selector(context, item);
        return sum;
    }

    public static void AssertIncreasing<T>(this ReadOnlySpan<T> span) where T : IComparable<T>
    {
        for (int i = 1; i < span.Length; i++)
        {
            if (span[i - 1].CompareTo(span[i]) > 0) throw new InvalidOperationException("Span is not increasing");
        }
    }

    public static void AssertStrictlyIncreasing<T>(this ReadOnlySpan<T> span) where T : IComparable<T>
    {
        for (int i = 1; i < span.Length; i++)
        {
            if (span[i - 1].CompareTo(span[i]) >= 0) throw new InvalidOperationException("Span is not strictly increasing");
        }
    }

    public static void Swap<T>(this Span<T> span, int index1, int index2) =>
        (span[index1], span[index2]) = (span[index2], span[index1]);

    /// <summary>Rotates the elements towards the front by the offset.</summary>
    public static void Rotate<T>(this Span<T> span, int offset)
    {
        if (span.IsEmpty) return;
        int first = offset % span.Length;
        if (first < 0) first += span.Length;
        span[..first].Reverse();
        span[first..].Reverse();
        span.Reverse();
    }

    public static void Shuffle<T>(this Span<T> span)
    {
        for (int i = 0; i < span.Length; i++) span.Swap(i, Rng.Shared.Range(i, span.Length));
    }

    /// <inheritdoc cref="Shuffle{T1, T2}"/>
    public static void Shuffle<T1, T2, T3>(this Span<T1> span1, Span<T2> span2, Span<T3> span3)
    {
        for (int i = 0; i < span1.Length; i++)
        {
            int other = Rng.Shared.Range(i, span1.Length);
            span1.Swap(i, other);
            span2.Swap(i, other);
            span3.Swap(i, other);
        }
    }

    /// <summary>Shuffles all spans with the same permutation.</summary>
    public static void Shuffle<T1, T2>(this Span<T1> span1, Span<T2> span2)
    {
        for (int i = 0; i < span1.Length; i++)
        {
            int other = Rng.Shared.Range(i, span1.Length);
            span1.Swap(i, other);
            span2.Swap(i, other);
        }
    }

    // Sorts in place without allocating, whereas the standard sort boxes a struct comparer. The sort isn't stable.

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
