using System.Numerics;
using Engine.Content;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>An upright cylinder with rounded rims; with an upper radius of its own, a cone.</summary>
[ContentName("Cylinder")]
public sealed class CylinderPart : LathePart
{
    [Authored] public float Radius { get; set; } = 0.5f;

    /// <summary>The same as the lower one if negative.</summary>
    [Authored] public float TopRadius { get; set; } = -1;

    [Authored] public float Height { get; set; } = 1;

    /// <summary>The radius of the rims.</summary>
    [Authored] public float Edge { get; set; } = 0.05f;

    protected override void Build(MeshBuilder mesh)
    {
        float top = TopRadius < 0 ? Radius : TopRadius, half = Height / 2;
        Turn(
            mesh,
            [new Vector3(0, -half, 0), new Vector3(Radius, -half, Edge), new Vector3(top, half, Edge), new Vector3(0, half, 0)],
            Segments);
    }
}
