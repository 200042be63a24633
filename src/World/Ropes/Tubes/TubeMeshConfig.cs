namespace Core.Gameplay;

/// <summary>The shape of a tube, and how finely it is built.</summary>
public sealed record TubeMeshConfig
{
    [Authored] public float Radius { get; set; } = 0.06f;

    [Authored] public int RadialSegments { get; set; } = 10;

    /// <summary>Rings from one control point to the next where the tube is straight and short.</summary>
    [Authored] public int MinSamples { get; set; } = 2;

    /// <summary>Rings where it bends by <see cref="ThetaMax"/> or more.</summary>
    [Authored] public int MaxSamples { get; set; } = 14;

    /// <summary>0 is the uniform spline, 0.5 the centripetal one, which never loops, 1 the chordal one.</summary>
    [Authored] public float CatmullRomAlpha { get; set; } = 0.5f;

    [Authored] public float Tension { get; set; }

    /// <summary>In radians.</summary>
    [Authored] public float ThetaMax { get; set; } = MathF.PI / 2;

    /// <summary>The share of the extra rings that a straight stretch of <see cref="LengthPerSample"/> gets.</summary>
    [Authored] public float LengthScale { get; set; } = 0.3f;

    [Authored] public float LengthPerSample { get; set; } = 0.5f;

    /// <summary>Repeats of the texture around the tube.</summary>
    [Authored] public float UTiling { get; set; } = 1;

    /// <summary>Repeats along its whole length.</summary>
    [Authored] public float VTiling { get; set; } = 4;

    /// <summary>How much thinner it gets in a hairpin bend.</summary>
    [Authored] public float CurvatureRadiusShrink { get; set; } = 0.35f;

    [Authored] public TubeCapMode CapMode { get; set; }

    [Authored] public int CapRings { get; set; } = 3;

    /// <summary>A copy with every value in its range.</summary>
    public TubeMeshConfig Sanitized() => this with
    {
        Radius = MathF.Max(Radius, 0),
        RadialSegments = Math.Clamp(RadialSegments, 3, 512),
        MinSamples = Math.Max(MinSamples, 1),
        MaxSamples = Math.Max(MaxSamples, Math.Max(MinSamples, 1)),
        CatmullRomAlpha = CatmullRomAlpha >= 0 ? MathF.Min(CatmullRomAlpha, 1) : 0.5f,
        Tension = Math.Clamp(Tension, 0, 1),
        ThetaMax = ThetaMax > 0 ? ThetaMax : MathF.PI / 2,
        LengthScale = Math.Clamp(LengthScale, 0, 1),
        LengthPerSample = LengthPerSample > 0 ? LengthPerSample : 0.5f,
        UTiling = UTiling is 0 or float.NaN ? 1 : UTiling,
        VTiling = VTiling is 0 or float.NaN ? 1 : VTiling,
        CurvatureRadiusShrink = Math.Clamp(CurvatureRadiusShrink, 0, 1),
        CapRings = Math.Clamp(CapRings, 1, 32),
    };
}
