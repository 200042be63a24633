namespace Core.LiveOps;

/// <summary>Lists of tables. A saved round names its own by the index, so tables are only ever added at the end.</summary>
public static class AuthoredRevisions
{
    /// <summary>The table of that version or, with a warning, the nearest older one that can be used.</summary>
    /// <param name="missing">Begins the warning, such as "[RoadRunner] No config".</param>
    public static T? Find<T>(IReadOnlyList<T> revisions, int version, Func<T, bool> isUsable, string missing)
    {
        if (revisions.Count == 0) return default;
        int nearest = Math.Clamp(version, 0, revisions.Count - 1);
        if (nearest != version || !isUsable(revisions[nearest]))
        {
            Log.Warning($"{missing} wired at version {version} (list has {revisions.Count}); "
                + "falling back to the nearest older entry.");
        }

        return revisions.Take(nearest + 1).LastOrDefault(isUsable);
    }
}
