namespace Core.Gameplay;

/// <summary>
/// Maps a player's level number to a document: the main collection once, then the master collection over and over. Without a
/// master the main one starts again.
/// </summary>
public static class LevelProgression
{
    public static bool Resolve(int level, out string? collection, out int index)
    {
        bool found = Resolve(level, out var resolution);
        (collection, index) = (resolution.Collection, resolution.Index);
        return found;
    }

    public static bool Resolve(int level, out LevelResolution resolution)
    {
        resolution = default;
        string? collection = LevelCollectionService.Collection;
        if (string.IsNullOrEmpty(collection)) return false;
        if (LevelCollectionService.IsTestCollection(collection))
        {
            resolution = new LevelResolution(collection, level, 0, IsLoopCollection: false);
            return level > 0;
        }

        string? main = LevelCollectionService.MainCollection, master = LevelCollectionService.MasterCollection;
        bool hasMaster = !string.IsNullOrEmpty(master) && master != main;
        int count = LevelLoaderService.Count(collection);
        if (hasMaster && collection == main && count >= 1 && level > count
            && LevelLoaderService.Count(master) is >= 1 and var masterCount)
        {
            int past = level - count - 1;
            resolution = new LevelResolution(master!, past % masterCount + 1, past / masterCount, IsLoopCollection: true);
            return true;
        }

        if (count < 1) return false;
        int loop = level < 1 ? 0 : (level - 1) / count;
        bool loops = hasMaster ? collection == master : loop != 0 && collection == main;
        resolution = new LevelResolution(collection, Wrap(level - 1, count) + 1, loop, loops);
        return true;
    }

    /// <summary>The last level that is new to the player; the next ones repeat.</summary>
    public static bool IsLastNewLevel(int level) =>
        Resolve(level, out LevelResolution found) && !found.IsLoopCollection
        && Resolve(level + 1, out LevelResolution next) && next.IsLoopCollection;

    static int Wrap(int value, int count) => (value % count + count) % count;
}

/// <summary>The document of a player's level.</summary>
/// <param name="Index">In the collection, from 1.</param>
/// <param name="LoopIndex">How often the player has been through the collection before.</param>
/// <param name="IsLoopCollection">The collection is the one that is played over and over after the last level.</param>
public readonly record struct LevelResolution(string Collection, int Index, int LoopIndex, bool IsLoopCollection);
