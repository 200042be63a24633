namespace Core.Gameplay;

/// <summary>Reads level documents; caches the last one, and the level count of each collection.</summary>
public static class LevelLoaderService
{
    static readonly Dictionary<string, int> s_count = [];
    static string? s_lastCollection;
    static int s_lastIndex;
    static LevelData? s_lastData;

    /// <summary>Null if there is no such document, or if it can't be read.</summary>
    public static LevelData? LoadData(string? collection, int index)
    {
        if (index < 1 || string.IsNullOrEmpty(collection)) return null;
        if (index == s_lastIndex && collection == s_lastCollection) return s_lastData;
        var data = SafeDeserialize(LoadText(collection, index));
        (s_lastCollection, s_lastIndex, s_lastData) = (collection, index, data);
        return data;
    }

    public static bool Exists(string? collection, int index) => LoadText(collection, index) != null;

    public static LevelData? SafeDeserialize(string? json)
    {
        if (string.IsNullOrEmpty(json)) return null;
        try { return LevelSerializer.Deserialize(json); }
        catch (Exception e)
        {
            Log.Error("[LevelLoader] level json malformed: " + e.Message);
            return null;
        }
    }

    public static int Count(string? collection)
    {
        if (string.IsNullOrEmpty(collection)) return 0;
        if (!s_count.TryGetValue(collection, out int count)) s_count[collection] = count = LevelSource.CountLevels(collection);
        return count;
    }

    public static void ClearCache()
    {
        s_count.Clear();
        (s_lastCollection, s_lastIndex, s_lastData) = (null, 0, null);
    }

    static string? LoadText(string? collection, int index) => LevelSource.LoadText($"Levels/{collection}/{index:00000}");
}
