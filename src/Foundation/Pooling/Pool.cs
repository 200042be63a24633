using System.Text;

namespace Foundation;

/// <summary>Base of all pools, with one registry, so that a report can list them and low memory can shrink them.</summary>
public abstract class Pool
{
    static readonly List<Pool> s_registeredInstances = new(16);

    public abstract string Name { get; }

    public abstract Type ItemType { get; }

    public abstract int TotalCount { get; }

    public abstract int InUseCount { get; }

    /// <summary>Drops all free items.</summary>
    /// <returns>How many there were.</returns>
    public abstract int Truncate();

    public static int TruncateAll()
    {
        int removed = 0;
        foreach (var pool in GetRegisteredInstances()) removed += pool.Truncate();
        return removed;
    }

    /// <summary>Appends a line for each pool: its items in use and in all.</summary>
    public static StringBuilder GetSummary(StringBuilder? sb = null)
    {
        sb ??= new StringBuilder(256);
        foreach (var pool in GetRegisteredInstances())
            sb.Append($"{pool.ItemType.Name} ({pool.Name}): {pool.InUseCount}/{pool.TotalCount}\n");
        return sb;
    }

    protected static void RegisterInstance(Pool pool)
    {
        lock (s_registeredInstances) s_registeredInstances.Add(pool);
    }

    protected static void UnregisterInstance(Pool pool)
    {
        lock (s_registeredInstances) s_registeredInstances.Remove(pool);
    }

    static Pool[] GetRegisteredInstances()
    {
        lock (s_registeredInstances) return [.. s_registeredInstances];
    }
}
