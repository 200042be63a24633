using System.Numerics;
using Engine.Objects;
using Jitter2.LinearMath;

namespace Engine.Physics;

/// <summary>Mass, centre of mass and inertia.</summary>
public sealed partial class Rigidbody
{
    const float LeastMass = 1e-4f;

    float m_mass = 1;
    Vector3? m_centerOfMass;
    Vector3? m_inertia;
    Quaternion m_inertiaRotation = Quaternion.Identity;

    [Authored]
    public float Mass
    {
        get => m_mass;
        set
        {
            m_mass = MathF.Max(value, LeastMass);
            if (Live != null) ApplyMass(Live);
        }
    }

    /// <summary>In the object's own space. Follows from the colliders until it is set.</summary>
    public Vector3 CenterOfMass
    {
        get => m_centerOfMass ?? Owner.ToLocal(WorldCenterOfMass);
        set
        {
            m_centerOfMass = value;
            if (Live != null) ApplyMass(Live);
        }
    }

    public Vector3 WorldCenterOfMass
    {
        get
        {
            PhysicsWorld.ApplyChanges();
            return Live != null ? Live.Solver.Position : Owner.ToWorld(m_centerOfMass ?? default);
        }
    }

    /// <summary>
    /// The moments of inertia about the axes of <see cref="InertiaRotation"/>. Follows from the colliders until set.
    /// </summary>
    public Vector3 Inertia
    {
        get
        {
            if (m_inertia is { } own) return own;
            PhysicsWorld.ApplyChanges();
            if (Live == null) return Vector3.One;
            JSymmetricMatrix.Inverse(Live.Solver.InverseInertia, out var inertia);
            return new Vector3(inertia.M11, inertia.M22, inertia.M33);
        }
        set
        {
            m_inertia = Vector3.Max(value, new Vector3(1e-6f));
            if (Live != null) ApplyMass(Live);
        }
    }

    /// <summary>How the axes of <see cref="Inertia"/> are turned within the object.</summary>
    public Quaternion InertiaRotation
    {
        get => m_inertiaRotation;
        set
        {
            m_inertiaRotation = value;
            if (Live != null) ApplyMass(Live);
        }
    }

    /// <summary>Lets the centre of mass follow from the colliders again.</summary>
    public void ResetCenterOfMass()
    {
        m_centerOfMass = null;
        if (Live != null) ApplyMass(Live);
    }

    /// <summary>Lets the inertia follow from the colliders again.</summary>
    public void ResetInertia()
    {
        m_inertia = null;
        m_inertiaRotation = Quaternion.Identity;
        if (Live != null) ApplyMass(Live);
    }

    internal void ApplyMass(PhysicsBody live)
    {
        live.Measure(out var center, out var inertia);
        inertia *= m_mass;
        if (m_inertia is { } own)
        {
            var turn = JMatrix.CreateFromQuaternion(m_inertiaRotation);
            inertia = JSymmetricMatrix.Transform(JSymmetricMatrix.CreateScale(own), turn);
        }

        live.SetMass(m_mass, m_centerOfMass is { } set ? set * Owner.LossyScale : center, inertia);
    }
}
