using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Engine.Physics;

/// <summary>
/// A collision shape. It belongs to the nearest body on or above its object; without one it is static scenery. Sizes are in the
/// object's own space and follow its scale.
/// </summary>
public abstract partial class Collider : Component
{
    PhysicsMaterial? m_material;
    bool m_isTrigger;

    private protected Collider() { }

    /// <summary>A trigger: lets everything through and reports what enters and leaves.</summary>
    [Authored]
    public bool IsTrigger
    {
        get => m_isTrigger;
        set
        {
            if (m_isTrigger == value) return;
            Leave();
            m_isTrigger = value;
            NoteChange();
        }
    }

    [Authored]
    public PhysicsMaterial? Material
    {
        get => m_material;
        set
        {
            if (ReferenceEquals(m_material, value)) return;
            m_material = value;
            PhysicsMaterial.NoteChange();
        }
    }

    /// <summary>The body that the collider belongs to; null for scenery.</summary>
    public Rigidbody? Body => m_home != null && !m_isChanged ? m_home.Component : FindBody();

    /// <summary>The box around the collider in the world, as the object stands now.</summary>
    public Bounds Bounds
    {
        get
        {
            var (orientation, position) = FindPoseForQuery();
            using var skinOff = ColliderShape.TrueSurfaces();
            var bounds = Bounds.Empty;
            foreach (var shape in m_shapes)
            {
                ShapeHelper.CalculateBoundingBox(shape, orientation, position, out var box);
                bounds = bounds.Union(new Bounds(box.Min, box.Max));
            }

            return bounds;
        }
    }

    /// <summary>The point of the collider nearest to a point of the world; the point itself if it lies inside.</summary>
    public Vector3 ClosestPoint(Vector3 worldPoint)
    {
        var (orientation, position) = FindPoseForQuery();
        using var skinOff = ColliderShape.TrueSurfaces();
        var nearest = worldPoint;
        float least = float.PositiveInfinity;
        foreach (var shape in m_shapes)
        {
            bool isOutside = NarrowPhase.Distance(SupportPrimitives.CreatePoint(), shape, JQuaternion.Identity, orientation,
                worldPoint, position, out JVector _, out var onShape, out _, out float distance);
            if (!isOutside) return worldPoint;
            if (distance >= least) continue;
            (nearest, least) = (onShape, distance);
        }

        return nearest;
    }
}
