namespace Core.LiveOps.Journey;

/// <summary>
/// The bar that runs through the rows, as numbers. Rows differ in height, so it converts between levels and pixels along the
/// bar by a piecewise linear table: a climb that is even in pixels then looks even.
/// </summary>
public sealed class JourneyBar(List<JourneyRowData> entries)
{
    readonly List<float> m_tableLevels = [], m_tablePixels = [];

    JourneyRowGeometry m_regularGeometry, m_metaGeometry;
    bool m_tableDirty = true;

    public JourneyRowGeometry GeometryOf(int index) => entries[index].IsMeta ? m_metaGeometry : m_regularGeometry;

    public void SetGeometry(JourneyRewardKind kind, JourneyRowGeometry geometry)
    {
        if (kind == JourneyRewardKind.Meta) m_metaGeometry = geometry;
        else m_regularGeometry = geometry;
        m_tableDirty = true;
    }

    /// <summary>Call when the entries have changed to another ladder.</summary>
    public void SetDirty() => m_tableDirty = true;

    public float CentreOffsetFor(int index) =>
        entries[index].IsMeta ? m_metaGeometry.AuthoredSlotTop / 2 : m_regularGeometry.SlotCentreHeight;

    /// <summary>From the bottom of the row's piece to where the next row takes the bar over.</summary>
    public float TotalSpanFor(int index)
    {
        var own = GeometryOf(index);
        var next = index + 1 < entries.Count ? GeometryOf(index + 1) : default;
        return own.IsValid && next.IsValid ? own.ReachAboveRow + next.BarEntry : own.SlotSpan;
    }

    public float LevelToPixel(float level) => Convert(level, m_tableLevels, m_tablePixels);

    public float PixelToLevel(float pixels) => Convert(pixels, m_tablePixels, m_tableLevels);

    /// <summary>Fills every entry as far as the level reaches.</summary>
    public void ApplyFillFractions(float level)
    {
        for (int i = 0; i < entries.Count; i++)
        {
            var entry = entries[i];
            float next = i + 1 < entries.Count ? entries[i + 1].SlotStartLevel : float.PositiveInfinity;
            entries[i] = entry.WithFills(
                Fraction(level, entry.SlotStartLevel, entry.SlotEndLevel), Fraction(level, entry.SlotEndLevel, next), level > next);
        }
    }

    static float Fraction(float value, float from, float to) =>
        to > from ? Math.Clamp((value - from) / (to - from), 0, 1) : value >= to ? 1 : 0;

    static int FirstIndexAbove(List<float> values, float target)
    {
        int low = 0, high = values.Count - 1;
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (values[middle] > target) high = middle;
            else low = middle + 1;
        }

        return low;
    }

    float Convert(float value, List<float> from, List<float> to)
    {
        if (m_tableDirty) BuildTable();
        if (from.Count == 0) return 0;
        if (value <= from[0]) return to[0];
        if (value >= from[^1]) return to[^1];
        int i = FirstIndexAbove(from, value);
        return float.Lerp(to[i - 1], to[i], Fraction(value, from[i - 1], from[i]));
    }

    void BuildTable()
    {
        m_tableDirty = false;
        m_tableLevels.Clear();
        m_tablePixels.Clear();
        float bottom = 0;
        for (int i = 0; i < entries.Count; i++)
        {
            var (entry, geometry) = (entries[i], GeometryOf(i));
            if (!geometry.IsValid) continue;
            float centre = CentreOffsetFor(i), slot = geometry.AuthoredSlotTop > 0 ? geometry.AuthoredSlotTop : 2 * centre;
            AppendBreakpoint(entry.SlotStartLevel, bottom);
            if (!entry.IsMeta) AppendBreakpoint(entry.UnlockLevel, bottom + centre);
            AppendBreakpoint(entry.SlotEndLevel, bottom + slot);
            bottom += MathF.Max(TotalSpanFor(i), slot);
            if (i + 1 < entries.Count) AppendBreakpoint(entries[i + 1].SlotStartLevel, bottom);
        }
    }

    /// <summary>
    /// Keeps the levels strictly rising and the pixels from falling, also where the slots of close rungs overlap.
    /// </summary>
    void AppendBreakpoint(float level, float pixel)
    {
        if (m_tableLevels.Count > 0) pixel = MathF.Max(pixel, m_tablePixels[^1]);
        if (m_tableLevels.Count > 0 && level <= m_tableLevels[^1])
        {
            m_tablePixels[^1] = pixel;
            return;
        }

        m_tableLevels.Add(level);
        m_tablePixels.Add(pixel);
    }
}
