namespace Core.Gameplay;

/// <summary>The names of the level collections: the one to play through, the one to play after it, and all that ship.</summary>
public static class LevelCollectionService
{
    const string TestPrefix = "test";

    static string? s_current;
    static string? s_main;
    static bool s_mainCached;
    static string? s_master;
    static bool s_masterCached;

    /// <summary>The collection that levels come from: the main one, unless a developer chose another.</summary>
    public static string? Collection
    {
        get => string.IsNullOrEmpty(s_current) ? MainCollection : s_current;
        set => s_current = value;
    }

    public static string? MainCollection => ReadName("Levels/main", ref s_main, ref s_mainCached);

    /// <summary>Played in a loop once the main collection is done.</summary>
    public static string? MasterCollection => ReadName("Levels/master", ref s_master, ref s_masterCached);

    public static IReadOnlyList<string> IncludedCollections =>
        LevelSource.LoadText("Levels/included")
            ?.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries) ?? [];

    /// <summary>Collections for tests neither wrap nor loop.</summary>
    public static bool IsTestCollection(string? collection) =>
        collection != null && collection.StartsWith(TestPrefix, StringComparison.OrdinalIgnoreCase);

    public static void ClearCache()
    {
        s_current = s_main = s_master = null;
        s_mainCached = s_masterCached = false;
    }

    static string? ReadName(string path, ref string? name, ref bool isCached)
    {
        if (isCached) return name;
        string? text = LevelSource.LoadText(path)?.Trim();
        isCached = true;
        return name = string.IsNullOrEmpty(text) ? null : text;
    }
}
