using System.Numerics;
using Engine.Content;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>An upright cylinder with round ends. With a height of twice its radius or less it is a ball.</summary>
[ContentName("Capsule")]
public sealed class CapsulePart : LathePart
{
    const int RoundnessSteps = 10;

    [Authored] public float Radius { get; set; } = 0.5f;

    /// <summary>From end to end.</summary>
    [Authored] public float Height { get; set; }

    protected override void Build(MeshBuilder mesh)
    {
        float half = MathF.Max(Height / 2, Radius);
        Turn(
            mesh,
            [new Vector3(0, -half, 0), new Vector3(Radius, -half, Radius),
                new Vector3(Radius, half, Radius), new Vector3(0, half, 0)],
            Segments,
            RoundnessSteps);
    }
}
