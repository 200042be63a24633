namespace Core.Gameplay;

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
