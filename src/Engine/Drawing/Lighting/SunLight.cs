using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>The directional light, the only one that casts shadows. It shines along its object's z axis.</summary>
public sealed class SunLight : Component
{
    [Authored] public Color Color { get; set; } = new(1, 0.96f, 0.89f);

    [Authored] public float Intensity { get; set; } = 1.3f;

    /// <summary>From 0, no shadows, to 1, no sunlight at all in shadows.</summary>
    [Authored] public float ShadowStrength { get; set; } = 1;

    /// <summary>
    /// The middle of the space where shadows are cast and received. Scales with the object, as the radius does.
    /// </summary>
    [Authored] public Vector3 ShadowCenter { get; set; }

    /// <summary>The radius of that space. The smaller, the finer the shadows.</summary>
    [Authored] public float ShadowRadius { get; set; } = 10;

    /// <summary>
    /// The shadow volume in light space (x right, y up, z along the light). If set, it overrides centre and radius.
    /// </summary>
    public Bounds? ShadowBox { get; set; }

    /// <summary>The side of the space that centre and radius give, in the world.</summary>
    public float StockSide => 2 * ShadowRadius * Owner.LossyScale.X;

    /// <summary>
    /// Large pictures skip the soft samples in tiles of so many texels that no shadow's edge crosses; 0 for never.
    /// </summary>
    public int MinMaxTile { get; set; }

    /// <summary>The sun that shines, if any.</summary>
    public static SunLight? Current { get; private set; }

    /// <summary>From the world to the light's own axes, which keep the origin.</summary>
    public Matrix4x4 View => Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(Owner.Rotation));

    public override void OnEnable() => Current = this;

    public override void OnDisable()
    {
        if (ReferenceEquals(Current, this)) Current = null;
    }

    internal void Fill(ref SceneBlock block)
    {
        block.Sun = new Vector4(-Owner.Forward, 1f / DrawQuality.Current.ShadowMapSize);
        block.SunColor = new Vector4(Color.ToLinear() * Intensity, ShadowStrength);
    }

    internal Bounds FindShadowBox() =>
        ShadowBox ?? Bounds.Around(Vector3.Transform(ShadowCenter * Owner.LossyScale.X, View), new Vector3(StockSide));
}
