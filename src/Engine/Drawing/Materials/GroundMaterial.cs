using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>An arena's ground: sand with ripples, or grass with tufts. It can fall into water along a winding shore.</summary>
public sealed class GroundMaterial : Material
{
    /// <summary>What shadows are painted in, if <see cref="ShadowAlphaValue"/> is above 0.</summary>
    public static readonly ShaderProperty ShadowColorValue = new("_ShadowColor");

    /// <summary>How much the painted shadow covers; at 0 shadows only darken.</summary>
    public static readonly ShaderProperty ShadowAlphaValue = new("_ShadowAlpha");

    static readonly ShaderProperty
        s_second = new("_SecondColor"), s_wet = new("_WetColor"), s_grass = new("_Grass"), s_detail = new("_DetailSize");

    static readonly ShaderProperty s_stripes = new("_Stripes"), s_clearing = new("_Clearing"), s_earth = new("_ClearingColor");

    public GroundMaterial() => Shader = "ground";

    [Authored] public Color BaseColor { get; set; } = new(0.96f, 0.87f, 0.67f);

    [Authored] public Color SecondColor { get; set; } = new(0.91f, 0.79f, 0.57f);

    [Authored] public bool Grass { get; set; }

    /// <summary>How strongly grass shows the stripes of mowing, from 0 to 1.</summary>
    [Authored] public float Stripes { get; set; } = 0.35f;

    /// <summary>An ellipse of bare earth in the grass: its middle and its radii, along x and z in the world.</summary>
    [Authored] public Vector4 Clearing { get; set; }

    [Authored] public Color ClearingColor { get; set; } = new(0.85f, 0.72f, 0.5f);

    /// <summary>Makes ripples and tufts larger.</summary>
    [Authored] public float DetailSize { get; set; } = 1;

    [Authored] public Color ShadowColor { get; set; } = new(0.14f, 0.16f, 0.36f);

    [Authored] public float ShadowAlpha { get; set; }

    /// <summary>The place of the shore along the z axis.</summary>
    [Authored] public float Shore { get; set; }

    /// <summary>Units over which the ground falls to the sea bed; 0 for no shore.</summary>
    [Authored] public float ShoreWidth { get; set; }

    [Authored] public Color WetColor { get; set; } = new(0.8f, 0.66f, 0.45f);

    protected override string LeanVariant => Grass ? "ONLY_GRASS" : "ONLY_SAND";

    public override void OnLoaded()
    {
        base.OnLoaded();
        Values.Set(s_stripes, Stripes);
        Values.Set(s_clearing, Clearing);
        Values.Set(s_earth, ClearingColor);
        Values.Set(ColorValue, BaseColor);
        Values.Set(s_second, SecondColor);
        Values.Set(s_wet, WetColor);
        Values.Set(s_grass, Grass ? 1 : 0);
        Values.Set(s_detail, DetailSize);
        Values.Set(ShadowColorValue, ShadowColor);
        Values.Set(ShadowAlphaValue, ShadowAlpha);
        Values.Set(WaterMaterial.ShoreValue, Shore);
        Values.Set(WaterMaterial.ShoreWidthValue, ShoreWidth);
    }
}
