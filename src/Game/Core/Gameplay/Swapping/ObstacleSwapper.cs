namespace Core.Gameplay;

/// <summary>
/// Makes levels that are played again look new: within each pool, every kind of toy gives its place to another. The choice
/// depends on the level and the pass alone.
/// </summary>
public static class ObstacleSwapper
{
    /// <summary>Null if nothing changes.</summary>
    public static ObstacleSwapMap? Create(ObstacleSwapConfig? config, EntityDatabase? database, int levelIndex, int loopIndex)
    {
        if (config == null || !config.Enabled || database == null) return null;
        var map = BuildFamilyMap(config.Seed, CollectFamilies(config), levelIndex, loopIndex);
        return map.Count == 0 ? null : new ObstacleSwapMap(map, id => database.TryGet(id, out _), levelIndex, loopIndex);
    }

    /// <summary>A list for every pool, in their order.</summary>
    public static List<List<string>> CollectFamilies(ObstacleSwapConfig? config)
    {
        var result = new List<List<string>>();
        if (config == null) return result;
        foreach (var pool in config.Pools)
        {
            var families = new List<string>();
            result.Add(families);
            foreach (var member in pool.Members)
            {
                if (member == null) continue;
                string family = ObstacleSwapFamily.FamilyOf(member.Owner.Name);
                if (family.Length > 0 && !families.Contains(family)) families.Add(family);
            }
        }

        return result;
    }

    /// <summary>
    /// A pool's kinds are permuted in one cycle, so that none maps to itself. A kind in several pools follows the first.
    /// </summary>
    public static Dictionary<string, string> BuildFamilyMap(
        int seed, IReadOnlyList<IReadOnlyList<string>> poolFamilies, int levelIndex, int loopIndex)
    {
        var map = new Dictionary<string, string>();
        for (int pool = 0; pool < poolFamilies.Count; pool++)
        {
            var families = poolFamilies[pool];
            if (families.Count < 2) continue;
            string[] targets = [.. families];
            var random = new ObstacleSwapRandom(seed, levelIndex, loopIndex, pool);
            for (int k = targets.Length - 1; k >= 1; k--)
            {
                int j = random.NextInt(k);
                (targets[k], targets[j]) = (targets[j], targets[k]);
            }

            for (int i = 0; i < families.Count; i++) map.TryAdd(families[i], targets[i]);
        }

        return map;
    }
}
