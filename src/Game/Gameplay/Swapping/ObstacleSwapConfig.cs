using Engine.Content;

namespace Core.Gameplay;

/// <summary>Which toys change places in levels that are played again.</summary>
public sealed class ObstacleSwapConfig : DataAsset
{
    const string ResourcesPath = "ObstacleSwapConfig";

    static ObstacleSwapConfig? s_current;
    static bool s_loaded;

    [Authored] bool m_enabled = true;
    [Authored] int m_seed = 8471;
    [Authored] readonly List<ObstacleSwapPool> m_pools = [];
    [Authored] readonly List<LikeToys> m_shapes = [];
    [Authored] readonly List<HiddenToys> m_grounds = [];

    public static ObstacleSwapConfig? Current
    {
        get
        {
            if (s_loaded) return s_current;
            s_loaded = true;
            return s_current = Assets.Find<ObstacleSwapConfig>(ResourcesPath);
        }
    }

    public bool Enabled => m_enabled;

    public int Seed => m_seed;

    public IReadOnlyList<ObstacleSwapPool> Pools => m_pools;

    public IReadOnlyList<LikeToys> Shapes => m_shapes;

    /// <summary>The families that are hard to see in a level's arena.</summary>
    public HashSet<string> HiddenFamilies(LevelData level)
    {
        string? arena = GameplayBackgroundLoaderService.Instance
            .ReferenceFor(level.Arena.ArenaDifficulty(level.Difficulty), level.BackgroundIndex)?.Key;
        return [.. from ground in m_grounds
            where ground.Arenas.Any(reference => reference.Key == arena)
            from toy in ground.Members
            select ObstacleSwapFamily.FamilyOf(toy.Owner.Name)];
    }
}

/// <summary>Kinds of toys that can stand in for each other.</summary>
public sealed class ObstacleSwapPool
{
    [Authored] string m_name = "";
    [Authored] readonly List<Obstacle> m_members = [];

    public string Name => m_name;

    public IReadOnlyList<Obstacle> Members => m_members;
}

/// <summary>
/// Toys that are swapped like others, whose names differ in one word: "RoofBlue" like "BlockBlue". So the slopes of a roof keep the
/// colour of what is below.
/// </summary>
public sealed class LikeToys
{
    [Authored] string m_name = "";
    [Authored] string m_like = "";

    public string Name => m_name;

    public string Like => m_like;
}

/// <summary>Toys that have the colour of what lies behind them in some arenas.</summary>
public sealed class HiddenToys
{
    [Authored] readonly List<TemplateReference> m_arenas = [];
    [Authored] readonly List<Obstacle> m_members = [];

    public IReadOnlyList<TemplateReference> Arenas => m_arenas;

    public IReadOnlyList<Obstacle> Members => m_members;
}
