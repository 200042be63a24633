using System.Numerics;
using Engine.Content;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>An upright can with flat sides, on which it comes to lie instead of rolling on for ever.</summary>
[ContentName("FacetedCollider")]
public sealed class CylinderCollider : ComputedCollider
{
    const int LeastBoxes = 4, MostBoxes = 32, LowQualityBoxes = 6;

    /// <summary>Half the number of sides of the prism that stands for the cylinder. There are no boxes.</summary>
    [Authored] public int NumBoxes { get; set; } = 6;

    /// <summary>From the axis to the middle of a side.</summary>
    [Authored] public float Radius { get; set; } = 0.5f;

    [Authored] public float Height { get; set; } = 1;

    /// <summary>Turns the first side about the axis, in degrees.</summary>
    [Authored] public float Phase { get; set; }

    /// <summary>Scales the inertia about each axis: a lower y rolls more easily.</summary>
    [Authored] public Vector3 InertiaMultiplier { get; set; } = new(1, 0.5f, 1);

    public int EffectiveNumBoxes => PhysicsHelpers.LowColliderQuality ? Math.Min(NumBoxes, LowQualityBoxes) : NumBoxes;

    public override Vector3 SolidInertiaTensor(float mass)
    {
        var scale = Vector3.Abs(Owner.LossyScale);
        float radius = Radius * MathF.Max(scale.X, scale.Z), height = Height * scale.Y;
        float across = mass / 12 * (3 * radius * radius + height * height);
        return new Vector3(across, mass * radius * radius / 2, across) * InertiaMultiplier;
    }

    protected override Vector3[] ComputeCorners()
    {
        int sides = Math.Clamp(EffectiveNumBoxes, LeastBoxes, MostBoxes) * 2;
        float cornerRadius = Radius / MathF.Cos(MathF.PI / sides);
        var corners = new Vector3[sides * 2];
        for (int i = 0; i < sides; i++)
        {
            var (sine, cosine) = MathF.SinCos((i + 0.5f) * MathF.Tau / sides + Phase * Angles.ToRadians);
            corners[i * 2] = new Vector3(cosine * cornerRadius, Height / 2, sine * cornerRadius);
            corners[i * 2 + 1] = corners[i * 2] with { Y = -Height / 2 };
        }

        return corners;
    }
}
