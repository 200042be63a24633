using System.Numerics;

namespace Foundation.Tweening;

/// <summary>
/// A value that oscillates between two extremes. It is a function of time alone, so a shake keeps no state between frames, and
/// long frames don't change it.
/// </summary>
/// <param name="P0">One extreme; the value rests in the middle between both.</param>
/// <param name="Randomization">How far from the extremes the value may turn back: 0 for not at all, 1 for anywhere.</param>
/// <param name="Throws">The number of swings in the whole duration.</param>
/// <param name="FrequencyEase">How the swings are spread over the duration.</param>
/// <param name="StrengthEase">The amplitude over the duration.</param>
/// <param name="Seed">The seed of the randomization.</param>
public readonly record struct TweenShakeData(
    Vector4 P0, Vector4 P1, float Randomization, float Throws, JTEase FrequencyEase, JTEase StrengthEase,
    JTInterpolation Interpolation, uint Seed)
{
    /// <summary>Where the value rests.</summary>
    public Vector4 Origin => Between(P0, P1, 0.5f);

    /// <param name="time">From 0 to 1.</param>
    public Vector4 Evaluate(float time)
    {
        float throws = JTNativeEaseFunctions.Evaluate(FrequencyEase, time) * Throws;
        int number = (int)MathF.Floor(throws);
        var value = Between(TargetOf(number - 1), TargetOf(number), throws - number);
        return Between(Origin, value, JTNativeEaseFunctions.Evaluate(StrengthEase, time));
    }

    /// <summary>The target of one swing of the shake; the first one begins at rest.</summary>
    public Vector4 TargetOf(int number)
    {
        if (number < 0 || Interpolation == JTInterpolation.Gerp) return Origin;
        if (Interpolation == JTInterpolation.Lerp)
            return P0 + (P1 - P0) * new Vector4(Side(number, 0), Side(number, 1), Side(number, 2), Side(number, 3));

        // Rotations swing from side to side.
        var extreme = number % 2 == 0 ? P0 : P1;
        return Between(extreme, Between(Origin, extreme, Random(number, 0)), Randomization);
    }

    Vector4 Between(Vector4 a, Vector4 b, float t) => JTNativeInterpolationFunctions.Interpolate(a, b, t, Interpolation);

    /// <summary>Near 0 or near 1, each number of the value for itself.</summary>
    float Side(int number, int component)
    {
        float random = Random(number, component) * 2;
        float distance = random % 1 * Randomization / 2;
        return random < 1 ? distance : 1 - distance;
    }

    /// <summary>From 0 to 1, and always the same for the same swing.</summary>
    float Random(int number, int component)
    {
        uint bits = (Seed + (uint)(4 * number + component)) * 747796405 + 2891336453;
        bits = ((bits >> (int)((bits >> 28) + 4)) ^ bits) * 277803737;
        return ((bits >> 22) ^ bits) / (float)uint.MaxValue;
    }
}
