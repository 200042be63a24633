using System.Numerics;
using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>A wagon wheel: its axle, its size and its current rotation.</summary>
sealed class WagonWheel
{
    const float LeastRadius = 0.01f;

    /// <summary>From the wheel's own origin to its middle, in the wagon's space.</summary>
    readonly Vector3 m_toCentre;

    readonly Vector3 m_basePosition;
    readonly Quaternion m_baseRotation;

    public WagonWheel(MeshRenderer renderer)
    {
        Node = renderer.Owner;
        (m_basePosition, m_baseRotation) = (Node.LocalPosition, Node.LocalRotation);
        var bounds = renderer.Mesh!.Bounds;
        var size = bounds.Size;
        // A wheel is thinner than it is high.
        var axle = size.X <= size.Y && size.X <= size.Z ? Vector3.UnitX : size.Y <= size.Z ? Vector3.UnitY : Vector3.UnitZ;
        var scale = Vector3.Abs(Node.LossyScale);
        var across = scale * (Vector3.One - axle);
        Radius = MathF.Max(OuterRadius(renderer.Mesh, axle) * MathF.Max(across.X, MathF.Max(across.Y, across.Z)), LeastRadius);
        HalfTread = Vector3.Dot(size * scale, axle) / 2;
        m_toCentre = Vector3.Transform(bounds.Center * Node.LocalScale, m_baseRotation);
        Axle = Vector3.Transform(axle, m_baseRotation);
    }

    public SceneObject Node { get; }

    /// <summary>In the wagon's space.</summary>
    public Vector3 Axle { get; }

    /// <summary>In world units, like the other measures.</summary>
    public float Radius { get; }

    /// <summary>Half the wheel's width.</summary>
    public float HalfTread { get; }

    /// <summary>In degrees.</summary>
    public float Angle { get; set; }

    /// <summary>In the world, in the last frame.</summary>
    public Vector3 LastCentre { get; set; }

    /// <summary>The ground still takes ruts.</summary>
    public bool Digging { get; set; } = true;

    /// <summary>Where the next piece of the rut begins.</summary>
    public Vector3 RutFrom { get; set; }

    /// <summary>In the wagon's space.</summary>
    public Vector3 LocalCentre => m_basePosition + m_toCentre;

    /// <summary>Turns the wheel about its middle, wherever its own origin lies.</summary>
    public void Show(Quaternion turn)
    {
        Node.LocalRotation = turn * m_baseRotation;
        Node.LocalPosition = LocalCentre - Vector3.Transform(m_toCentre, turn);
    }

    static float OuterRadius(Mesh mesh, Vector3 axle)
    {
        var center = mesh.Bounds.Center;
        float most = 0;
        foreach (var vertex in mesh.Positions.Items)
        {
            var arm = vertex - center;
            most = MathF.Max(most, (arm - Vector3.Dot(arm, axle) * axle).LengthSquared());
        }

        return MathF.Sqrt(most);
    }
}
