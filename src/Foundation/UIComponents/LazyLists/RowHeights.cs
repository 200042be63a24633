namespace Foundation.UIComponents;

/// <summary>
/// How high the rows of a long list are and where they begin. Rows are measured in their order, and only as far as the list
/// is scrolled. Doubles, since a float is too imprecise for the height of ten thousand rows.
/// </summary>
sealed class RowHeights
{
    const double SmallestHeight = 0.001;

    static readonly Row s_unmeasured = new(-1, -1, 1);

    readonly List<Row> m_rows = [];

    public double Spacing { get; set; }

    public double LeadingPad { get; set; }

    public double TrailingPad { get; set; }

    public int Count => m_rows.Count;

    public int MeasuredCount { get; private set; }

    /// <summary>Where the first row that isn't measured would begin, or the list ends.</summary>
    public double Total { get; private set; }

    public Row this[int index]
    {
        get
        {
            CheckIndex(index, Count);
            return m_rows[index];
        }
    }

    public void Reset(int count)
    {
        m_rows.Clear();
        for (int i = 0; i < count; i++) m_rows.Add(s_unmeasured);
        MeasuredCount = 0;
        Total = LeadingPad;
    }

    /// <summary>Measures one row more.</summary>
    public void AddHeight(double height)
    {
        int index = MeasuredCount++;
        m_rows[index] = m_rows[index] with { Height = Math.Max(height, SmallestHeight) };
        PlaceFrom(index);
    }

    /// <param name="height">None for a row that is to be measured in its turn.</param>
    public void Insert(int index, double? height, double spacingMultiplier)
    {
        CheckIndex(index, Count + 1);
        if (height is { } known)
        {
            m_rows.Insert(index, new Row(Math.Max(known, SmallestHeight), -1, spacingMultiplier));
            MeasuredCount++;
        }
        else m_rows.Insert(index, s_unmeasured);

        PlaceFrom(index);
    }

    public void RemoveAt(int index)
    {
        CheckIndex(index, Count);
        m_rows.RemoveAt(index);
        if (index < MeasuredCount) MeasuredCount--;
        PlaceFrom(index);
    }

    public void SetHeight(int index, double height, double? spacingMultiplier)
    {
        var row = this[index];
        m_rows[index] = row with
        {
            Height = Math.Max(height, SmallestHeight),
            SpacingMultiplier = spacingMultiplier ?? row.SpacingMultiplier,
        };
        PlaceFrom(index);
    }

    /// <summary>The first measured row that begins there or further on; their number if there is none.</summary>
    public int FirstFrom(double position)
    {
        int low = 0, high = MeasuredCount;
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (m_rows[middle].Start < position) low = middle + 1;
            else high = middle;
        }

        return low;
    }

    /// <summary>The row at a place, with the share of its height that lies before the place.</summary>
    public (int Index, double Fraction) RowAt(double position)
    {
        if (position <= 0) return (0, 0);
        if (position >= Total) return (Count - 1, 1);
        int index = FirstFrom(position);
        if (index == MeasuredCount || m_rows[index].Start != position) index = Math.Max(index - 1, 0);
        return (index, FractionAt(index, position));
    }

    /// <summary>Below 0 or above 1 for a place outside of the row.</summary>
    public double FractionAt(int index, double position) =>
        (position - m_rows[index].Start) / Math.Max(m_rows[index].Height, SmallestHeight);

    /// <summary>Works out where measured rows begin. The one before may have become the last, or ceased to be.</summary>
    public void PlaceFrom(int index)
    {
        int first = Math.Max(index - 1, 0);
        if (first > 0 && first >= MeasuredCount) return;
        double start = first == 0 ? LeadingPad : m_rows[first].Start;
        for (int i = first; i < MeasuredCount; i++)
        {
            var row = m_rows[i] = m_rows[i] with { Start = start };
            start += row.Height + (i < Count - 1 ? row.SpacingMultiplier * Spacing : TrailingPad);
        }

        Total = start;
    }

    void CheckIndex(int index, int end)
    {
        if ((uint)index >= (uint)end) throw new IndexOutOfRangeException($"Index {index} is out of range. Length: {Count}");
    }

    /// <summary>Height and start are -1 until the row is measured.</summary>
    public readonly record struct Row(double Height, double Start, double SpacingMultiplier);
}
