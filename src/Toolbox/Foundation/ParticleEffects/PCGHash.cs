namespace Foundation.ParticleEffects;

/// <summary>Stateless random numbers, so that all cores can draw them and each draw can be repeated.</summary>
public static class PCGHash
{
    /// <summary>A number from 0 to 1 that is always the same for a seed and an index.</summary>
    public static float DeriveFloat(float seed, uint index) => ToFloat01(Hash(BitConverter.SingleToUInt32Bits(seed), index));

    public static float ToFloat01(uint hash) => hash * (1f / uint.MaxValue);

    public static uint Hash(uint x, uint y)
    {
        x = x * 1664525 + 1013904223;
        y = y * 1664525 + 1013904223;
        x += y * 51;
        y += x * 73;
        x ^= x >> 16;
        y ^= y >> 16;
        x += y * 51;
        y += x * 73;
        return x ^ y;
    }
}
