using System.Numerics;

namespace Engine.Maths;

/// <summary>A fast source of random numbers; the same seed gives the same numbers on every machine.</summary>
public sealed class Rng(ulong seed)
{
    ulong m_state = seed;

    /// <summary>The shared generator, for code that needs no sequence of its own. Tests replace it to fix the seed.</summary>
    public static Rng Shared { get; set; } = new((ulong)Random.Shared.NextInt64());

    /// <summary>From 0 to 1, both included.</summary>
    public float Value => (NextBits() >> 8) / (float)0xFFFFFF;

    public bool Coin => (NextBits() & 0x80000000) != 0;

    /// <summary>Both ends included.</summary>
    public float Range(float min, float max) => min + (max - min) * Value;

    /// <summary>The upper bound is exclusive, unless the range is empty.</summary>
    public int Range(int min, int maxExclusive)
    {
        if (maxExclusive <= min) return min;
        uint count = (uint)(maxExclusive - (long)min);
        return (int)(min + (long)((ulong)NextBits() * count >> 32));
    }

    /// <summary>A number from 0 to below the count.</summary>
    public int Below(int count) => Range(0, count);

    /// <inheritdoc cref="Below(int)"/>
    public long Below(long count) => (long)Math.BigMul((ulong)NextBits() << 32 | NextBits(), (ulong)Math.Max(0, count), out _);

    /// <summary>A direction in the plane, of length 1.</summary>
    public Vector2 OnCircle()
    {
        var (sin, cos) = MathF.SinCos(Range(0, MathF.Tau));
        return new Vector2(cos, sin);
    }

    /// <summary>A uniformly distributed point within distance 1 of the origin.</summary>
    public Vector2 InCircle() => OnCircle() * MathF.Sqrt(Value);

    /// <summary>A direction in space, of length 1.</summary>
    public Vector3 OnSphere()
    {
        float z = Range(-1f, 1f);
        var flat = OnCircle() * MathF.Sqrt(1 - z * z);
        return new Vector3(flat, z);
    }

    /// <summary>A uniformly distributed point within distance 1 of the origin.</summary>
    public Vector3 InSphere() => OnSphere() * MathF.Cbrt(Value);

    uint NextBits()
    {
        // SplitMix64.
        ulong bits = m_state += 0x9E3779B97F4A7C15;
        bits = (bits ^ (bits >> 30)) * 0xBF58476D1CE4E5B9;
        bits = (bits ^ (bits >> 27)) * 0x94D049BB133111EB;
        return (uint)((bits ^ (bits >> 31)) >> 32);
    }
}
