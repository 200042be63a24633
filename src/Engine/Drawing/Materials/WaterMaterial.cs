using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// The sea: open, or washing up a shore that it shares with a <see cref="GroundMaterial"/>. Its mesh must be subdivided finely
/// enough for the waves.
/// </summary>
public sealed class WaterMaterial : Material
{
    public static readonly ShaderProperty ShoreValue = new("_Shore");
    public static readonly ShaderProperty ShoreWidthValue = new("_ShoreWidth");

    /// <summary>Two waves, each by its direction along x and z, its length, and its height.</summary>
    public static readonly ShaderProperty WaveAValue = new("_WaveA"), WaveBValue = new("_WaveB");

    static readonly ShaderProperty s_deep = new("_DeepColor"), s_deepAt = new("_DeepAt"), s_foam = new("_FoamColor");
    static readonly ShaderProperty s_ripple = new("_RippleSize"), s_opacity = new("_Opacity");

    public WaterMaterial() => (Shader, Blend, Cull, WritesDepth) = ("water", BlendMode.Normal, CullMode.None, false);

    [Authored] public Color ShallowColor { get; set; } = new(0.28f, 0.88f, 0.86f);

    [Authored] public Color DeepColor { get; set; } = new(0.06f, 0.5f, 0.85f);

    /// <summary>Units from the shore, or from the viewer on open water, to where the water is deep.</summary>
    [Authored] public float DeepAt { get; set; } = 20;

    [Authored] public Color FoamColor { get; set; } = Color.White;

    [Authored] public float RippleSize { get; set; } = 1;

    [Authored] public float Opacity { get; set; } = 0.96f;

    /// <summary>The place of the shore along the z axis.</summary>
    [Authored] public float Shore { get; set; }

    /// <summary>Units over which the ground falls to the sea bed; 0 for open water.</summary>
    [Authored] public float ShoreWidth { get; set; }

    [Authored] public Vector4 WaveA { get; set; } = new(1, 0.3f, 6, 0.03f);

    [Authored] public Vector4 WaveB { get; set; } = new(-0.3f, 1, 4, 0.025f);

    public override void OnLoaded()
    {
        base.OnLoaded();
        Values.Set(ColorValue, ShallowColor);
        Values.Set(s_deep, DeepColor);
        Values.Set(s_deepAt, DeepAt);
        Values.Set(s_foam, FoamColor);
        Values.Set(s_ripple, RippleSize);
        Values.Set(s_opacity, Opacity);
        Values.Set(ShoreValue, Shore);
        Values.Set(ShoreWidthValue, ShoreWidth);
        Values.Set(WaveAValue, WaveA);
        Values.Set(WaveBValue, WaveB);
    }
}
