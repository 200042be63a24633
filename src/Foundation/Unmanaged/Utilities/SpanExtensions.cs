using System.Buffers;
using System.Runtime.CompilerServices;
using Engine.Logging;
using Engine.Maths;

namespace Foundation.Unmanaged;

/// <summary>What the platform's spans lack. All containers hand out spans, so this serves them all.</summary>
public static partial class SpanExtensions
{
    /// <summary>Sorts by a key, which is asked once a value. Equal keys keep no order.</summary>
    public static void OrderBy<T, TKey>(this Span<T> span, Func<T, TKey> selector)
    {
        var keys = ArrayPool<TKey>.Shared.Rent(span.Length);
        for (int i = 0; i < span.Length; i++) keys[i] = selector(span[i]);
        keys.AsSpan(0, span.Length).Sort(span);
        ArrayPool<TKey>.Shared.Return(keys, RuntimeHelpers.IsReferenceOrContainsReferences<TKey>());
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

    /// <summary>Hands the context on, so that the predicate can be static and makes no garbage.</summary>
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

    /// <summary>Picks a value, each as likely as its weight says.</summary>
    public static T? WeightedRandom<T>(this ReadOnlySpan<T> span, Func<T, float> weight)
    {
        float total = 0;
        foreach (var item in span) total += weight(item);
        float drawn = Rng.Shared.Range(0, total);
        foreach (var item in span)
        {
            if (drawn < weight(item)) return item;
            drawn -= weight(item);
        }

        EngineLog.Exception(new InvalidOperationException(
            $"WeightedRandom failed to find a result. Total weight: {total}, count: {span.Length}, returning random"));
        return span.IsEmpty ? default : span[Rng.Shared.Below(span.Length)];
    }

    /// <summary>Picks the values with these indices, in their order.</summary>
    public static void IndexMany<T>(this ReadOnlySpan<T> values, ReadOnlySpan<int> indices, Span<T> result)
    {
        for (int i = 0; i < indices.Length; i++) result[i] = values[indices[i]];
    }

    /// <summary>For reports: {1, 2, 3}.</summary>
    public static string Join<T>(this ReadOnlySpan<T> span, string separator) => $"{{{string.Join(separator, span.ToArray())}}}";
}
