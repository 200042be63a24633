namespace Core.Boosters;

/// <summary>Sorts toys into rows by the height of their tops.</summary>
static class TopRows
{
    /// <summary>The highest row first. A row takes all that end within the tolerance below its highest one.</summary>
    public static List<List<T>> Of<T>(IEnumerable<T> items, Func<T, float> top, float tolerance)
    {
        var rows = new List<List<T>>();
        foreach (var item in items.OrderByDescending(top))
        {
            if (rows.Count == 0 || top(rows[^1][0]) - top(item) > tolerance) rows.Add([]);
            rows[^1].Add(item);
        }

        return rows;
    }
}
