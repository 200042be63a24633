/*
 * Collects drawables with their sort keys through Add, then sorts, draws and drops them in Draw.
 * Quads still queued at the end are left for the caller to flush.
 */
using Engine.Logging;

namespace Engine.Drawing;

/// <summary>The drawables of one camera pass, sorted from back to front.</summary>
sealed class SortedList
{
    Entry[] m_entries = new Entry[16];
    int m_count;

    public void Add(ISortedDrawable drawable, Camera camera)
    {
        if (m_count == m_entries.Length) Array.Resize(ref m_entries, m_count * 2);
        // Layer in the upper half, order in the lower. Flipping the sign bit makes orders compare
        // as unsigned: -1 becomes 0x7FFFFFFF, below 0 at 0x80000000.
        long order = (long)drawable.SortingLayer << 32 | (uint)(drawable.SortingOrder ^ int.MinValue);
        m_entries[m_count] = new Entry(drawable, order, drawable.DistanceTo(camera), m_count);
        m_count++;
    }

    /// <summary>Draws everything from back to front, and forgets it.</summary>
    public void Draw(in DrawContext context)
    {
        var entries = m_entries.AsSpan(0, m_count);
        // Sort isn't stable, so Age keeps ties in the order they were added.
        entries.Sort(static (a, b) =>
            a.Order != b.Order ? a.Order.CompareTo(b.Order)
            : a.Distance != b.Distance ? b.Distance.CompareTo(a.Distance)
            : a.Age.CompareTo(b.Age));
        foreach (var entry in entries)
        {
            // Quads queued earlier must reach the screen before something that draws itself.
            if (entry.Drawable is not IQuadDrawable) context.Quads.Flush();
            try { entry.Drawable.Draw(context); }
            catch (Exception e) { EngineLog.CallbackFailed(entry.Drawable, nameof(entry.Drawable.Draw), e); }
        }

        // Drops the references, which would otherwise keep drawables alive.
        entries.Clear();
        m_count = 0;
    }

    readonly record struct Entry(ISortedDrawable Drawable, long Order, float Distance, int Age);
}
