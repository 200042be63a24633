using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Custom shader data over the life of a particle: four numbers, or a colour.</summary>
public sealed class ParticleNumbers
{
    [Authored] public MinMaxCurve? X { get; set; }

    [Authored] public MinMaxCurve? Y { get; set; }

    [Authored] public MinMaxCurve? Z { get; set; }

    [Authored] public MinMaxCurve? W { get; set; }

    /// <summary>In place of the numbers.</summary>
    [Authored] public MinMaxGradient? Color { get; set; }

    /// <param name="life">From 0 to 1.</param>
    /// <param name="random">0 gives the lower bound of each number, 1 the upper one.</param>
    public Vector4 Evaluate(float life, float random)
    {
        if (Color != null) return Color.Evaluate(life, random).ToVector4();
        return new Vector4(At(X, life, random), At(Y, life, random), At(Z, life, random), At(W, life, random));
    }

    static float At(MinMaxCurve? curve, float life, float random) => curve == null ? 0 : curve.Evaluate(life, random);
}
