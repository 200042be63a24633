using Engine.Content;
using Engine.Loop;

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

    static ObstacleSwapConfig() => FreshStart.Add(static () => (s_current, s_loaded) = (null, false));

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
}

/// <summary>Kinds of toys that can stand in for each other.</summary>
public sealed class ObstacleSwapPool
{
    [Authored] string m_name = "";
    [Authored] readonly List<Obstacle> m_members = [];

    public string Name => m_name;

    public IReadOnlyList<Obstacle> Members => m_members;
}
