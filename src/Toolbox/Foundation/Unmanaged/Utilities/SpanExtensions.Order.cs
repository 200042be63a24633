/*
 * Checks the order of spans and rearranges them in place. The checks compare neighbours and throw
 * at the first pair out of order. Rotating consists of three reversals, and shuffling of swaps
 * with randomly drawn positions.
 */
using Engine.Maths;

namespace Foundation.Unmanaged;

/// <summary>Rotating and shuffling.</summary>
public static partial class SpanExtensions
{
    /// <summary>
    /// Equal neighbours pass, so 1, 1, 2 is accepted. Spans of length 0 or 1 pass without a
    /// comparison.
    /// </summary>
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
        // The remainder below would divide by zero.
        if (span.IsEmpty) return;
        int first = offset % span.Length;
        // A negative offset rotates towards the back: with 5 elements, -1 becomes 4.
        if (first < 0) first += span.Length;
        // With an offset of 2, 1 2 3 4 5 becomes 2 1 3 4 5, then 2 1 5 4 3, and finally 3 4 5 1 2.
        span[..first].Reverse();
        span[first..].Reverse();
        span.Reverse();
    }

    public static void Shuffle<T>(this Span<T> span)
    {
        // Drawing from i onwards leaves the positions before i settled.
        for (int i = 0; i < span.Length; i++) span.Swap(i, Rng.Shared.Range(i, span.Length));
    }

    /// <inheritdoc cref="Shuffle{T1, T2}"/>
    public static void Shuffle<T1, T2, T3>(this Span<T1> span1, Span<T2> span2, Span<T3> span3)
    {
        for (int i = 0; i < span1.Length; i++)
        {
            // One draw serves all three spans, which keeps elements of the same index together.
            // The first span sets the range, so the others must be at least as long.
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
}
