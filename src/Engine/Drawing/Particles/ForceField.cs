using System.Numerics;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Pulls, turns and slows particles nearby as far as their <see cref="ParticleMotion.OutsideForces"/> let it.</summary>
public sealed class ForceField : Component
{
    static readonly List<ForceField> s_fields = [];

    /// <summary>Units from the middle at which nothing is felt any more.</summary>
    [Authored] public float Range { get; set; } = 5;

    /// <summary>Within this distance the force has full strength.</summary>
    [Authored] public float InnerRange { get; set; }

    /// <summary>Units a second squared, along the axes of the object.</summary>
    [Authored] public Vector3 Push { get; set; }

    /// <summary>The same towards the middle; less than 0 drives away.</summary>
    [Authored] public float Pull { get; set; }

    /// <summary>The same round the object's y axis.</summary>
    [Authored] public float Swirl { get; set; }

    /// <summary>The part of the speed lost in a second.</summary>
    [Authored] public float Drag { get; set; }

    internal static bool Any => s_fields.Count > 0;

    public override void OnEnable() => s_fields.Add(this);

    public override void OnDisable() => s_fields.Remove(this);

    /// <summary>What all fields do to something at a place of the world, in units a second squared.</summary>
    internal static Vector3 ForceAt(Vector3 point, Vector3 velocity)
    {
        var sum = Vector3.Zero;
        foreach (var field in s_fields) sum += field.ForceOn(point, velocity);
        return sum;
    }

    Vector3 ForceOn(Vector3 point, Vector3 velocity)
    {
        var inward = Owner.Position - point;
        float distance = inward.Length();
        if (distance >= Range) return Vector3.Zero;
        var force = -velocity * Drag;
        if (Push != Vector3.Zero) force += Vector3.Transform(Push, Owner.Rotation);
        if (distance > 1e-4f) force += inward * (Pull / distance);
        var around = Vector3.Cross(inward, Owner.Up);
        if (Swirl != 0 && around.LengthSquared() > 1e-8f) force += Vector3.Normalize(around) * Swirl;
        return force * Math.Clamp((Range - distance) / MathF.Max(Range - InnerRange, 1e-4f), 0, 1);
    }
}
