namespace Core.Gameplay;

/// <summary>
/// Makes levels that are played again look new: within each pool, every kind of toy gives its place to another. The choice
/// depends on the level and the pass alone.
/// </summary>
public static class ObstacleSwapper
{
    /// <summary>Null if nothing changes.</summary>
    /// <param name="level">If it is known, no toy gets the colour of the ground behind it.</param>
    public static ObstacleSwapMap? Create(
        ObstacleSwapConfig? config, EntityDatabase? database, int levelIndex, int loopIndex, LevelData? level = null)
    {
        if (config == null || !config.Enabled || database == null) return null;
        var map = BuildFamilyMap(config.Seed, CollectFamilies(config), levelIndex, loopIndex);
        if (level != null) AvoidHidden(map, config.HiddenFamilies(level), FamiliesOf(level, config.Shapes));
        foreach (var shape in config.Shapes)
        {
            foreach (var (family, target) in map.ToList())
                map[family.Replace(shape.Like, shape.Name)] = target.Replace(shape.Like, shape.Name);
        }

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

    /// <summary>
    /// Replaces hidden targets of the level's families by the next ones in the pool's cycle that the level leaves free, so that its
    /// picture keeps all of its colours. If none is free, two share one.
    /// </summary>
    public static void AvoidHidden(Dictionary<string, string> map, ISet<string> hidden, IReadOnlyCollection<string> families)
    {
        var cycle = new Dictionary<string, string>(map);
        var swapped = families.Where(cycle.ContainsKey).ToList();
        var taken = swapped.ConvertAll(family => cycle[family]).ToHashSet();
        foreach (string family in swapped.Where(family => hidden.Contains(cycle[family])))
        {
            var visible = Next(family).Where(target => !hidden.Contains(target)).ToList();
            if (visible.Count == 0) continue;
            map[family] = visible.Find(target => !taken.Contains(target)) ?? visible[0];
            taken.Add(map[family]);
        }

        IEnumerable<string> Next(string family)
        {
            // A family in two pools leads into the cycle of the first, which never comes back to this one.
            var seen = new HashSet<string> { family };
            for (string next = cycle[family]; seen.Add(next); next = cycle[next]) yield return next;
        }
    }

    /// <summary>Toys that are swapped like others count as those.</summary>
    static HashSet<string> FamiliesOf(LevelData level, IReadOnlyList<LikeToys> shapes) =>
    [
        .. from entity in level.Entities ?? []
           let family = ObstacleSwapFamily.FamilyOf(entity?.Id)
           select shapes.Aggregate(family, static (name, shape) => name.Replace(shape.Name, shape.Like)),
    ];
}

/// <summary>A template's name without its size: "Box_2" is a Box.</summary>
public static class ObstacleSwapFamily
{
    /// <param name="size">With its "_"; empty if the name has none.</param>
    public static void Split(string? id, out string family, out string size)
    {
        (family, size) = (id ?? "", "");
        int cut = family.LastIndexOf('_');
        if (cut < 1 || cut == family.Length - 1) return;
        if (family.AsSpan(cut + 1).ContainsAnyExceptInRange('0', '9')) return;
        (family, size) = (family[..cut], family[cut..]);
    }

    public static string FamilyOf(string? id)
    {
        Split(id, out string family, out _);
        return family;
    }
}

/// <summary>Which kind of toy stands in for which, in one level on one pass.</summary>
public sealed class ObstacleSwapMap
{
    readonly IReadOnlyDictionary<string, string> m_familyToTarget;
    readonly Func<string, bool>? m_idExists;

    public ObstacleSwapMap(
        IReadOnlyDictionary<string, string>? familyToTarget, Func<string, bool>? idExists, int levelIndex, int loopIndex)
    {
        m_familyToTarget = familyToTarget ?? new Dictionary<string, string>();
        m_idExists = idExists;
        LevelIndex = levelIndex;
        LoopIndex = loopIndex;
        Remapper = Remap;
    }

    public Func<string, string> Remapper { get; }

    public int LevelIndex { get; }

    public int LoopIndex { get; }

    /// <summary>The same size of the other kind; the id itself where there is none.</summary>
    public string Remap(string id)
    {
        if (string.IsNullOrEmpty(id)) return id;
        ObstacleSwapFamily.Split(id, out string family, out string size);
        if (!m_familyToTarget.TryGetValue(family, out string? target) || target == family) return id;
        string candidate = target + size;
        return m_idExists == null || m_idExists(candidate) ? candidate : id;
    }

    public string Describe() => string.Join(", ", m_familyToTarget.Select(static pair => $"{pair.Key}\u2192{pair.Value}"));
}

/// <summary>Random numbers that are the same on every device: SplitMix64, seeded by the level and the pass.</summary>
public struct ObstacleSwapRandom
{
    const ulong Salt = 0x243F6A8885A308D3;
    const ulong Step = 0x9E3779B97F4A7C15;

    ulong m_state;

    public ObstacleSwapRandom(int seed, int levelIndex, int loopIndex, int poolIndex)
    {
        m_state = Mix((uint)seed ^ Salt);
        m_state = Mix(m_state ^ (uint)levelIndex);
        m_state = Mix(m_state ^ (uint)loopIndex);
        m_state = Mix(m_state ^ (uint)poolIndex);
    }

    public ulong NextULong() => Mix(m_state += Step);

    /// <summary>Returns 0 without advancing the state if the bound is below 2.</summary>
    public int NextInt(int exclusiveMax) => exclusiveMax < 2 ? 0 : (int)((NextULong() >> 32) * (ulong)exclusiveMax >> 32);

    public static ulong Mix(ulong z)
    {
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
        return z ^ (z >> 31);
    }
}
