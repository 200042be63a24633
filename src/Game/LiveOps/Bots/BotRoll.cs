namespace Core.LiveOps;

/// <summary>
/// Deterministic random rolls for the events' bots. A roll depends on round, bot and tick alone, so a round plays out the same
/// whether it is simulated minute by minute or all at once.
/// </summary>
public static class BotRoll
{
    const uint FnvOffsetBasis = 2166136261, FnvPrime = 16777619, MixMultiplier = 0x5BD1E995;

    /// <summary>32-bit FNV-1a over the UTF-16 code units.</summary>
    public static uint StableHash(string? text)
    {
        uint hash = FnvOffsetBasis;
        foreach (char unit in text ?? "") hash = (hash ^ unit) * FnvPrime;
        return hash;
    }

    /// <summary>From 0 up to, but not including, 1.</summary>
    public static float Roll01(string? eventId, int botSeed, int tick) => Roll01((int)StableHash(eventId) ^ botSeed, tick);

    /// <summary>For a bot whose seed is already that of its round.</summary>
    public static float Roll01(int seed, int tick)
    {
        uint hash = (uint)seed * FnvPrime;
        hash = (hash ^ (uint)tick) * FnvPrime;
        hash = (hash ^ (hash >> 13)) * MixMultiplier;
        return ((hash & 0xFFFFFF) ^ (hash >> 15)) / (float)(1 << 24);
    }

    /// <summary>One of the moves, by its weight; negative weights count as 0. Without any weight it is the first.</summary>
    public static int WeightedRoll(ReadOnlySpan<int> moves, ReadOnlySpan<float> weights, float roll01)
    {
        float total = 0, sum = 0;
        foreach (float weight in weights) total += MathF.Max(0, weight);
        if (total <= 0) return moves[0];

        int count = Math.Min(moves.Length, weights.Length);
        for (int i = 0; i < count; i++)
        {
            sum += MathF.Max(0, weights[i]);
            if (total * roll01 < sum) return moves[i];
        }

        return moves[count - 1];
    }

    /// <summary>A shuffled copy.</summary>
    /// <param name="below">Picks a number from 0 up to, but not including, the given one.</param>
    public static T[] Shuffled<T>(IEnumerable<T> items, Func<int, int> below)
    {
        T[] result = [.. items];
        for (int i = result.Length - 1; i >= 1; i--)
        {
            int other = below(i + 1);
            (result[i], result[other]) = (result[other], result[i]);
        }

        return result;
    }
}
