using System.Numerics;
using Engine.Maths;

namespace Engine.Objects;

/// <summary>The transform: x right, y up, z into the screen; angles in degrees.</summary>
public sealed partial class SceneObject
{
    Vector3 m_localPosition;
    Quaternion m_localRotation = Quaternion.Identity;
    Vector3 m_localScale = Vector3.One;

    // Valid for an object only if it is valid for all above it, so a change can stop at the first invalid one.
    bool m_worldIsValid;
    Matrix4x4 m_localToWorld = Matrix4x4.Identity;
    Quaternion m_rotation = Quaternion.Identity;
    bool m_hasMovedListeners;
    ILayoutPlace? m_layoutPlace;

    [Authored]
    public Vector3 LocalPosition
    {
        get => m_localPosition;
        set
        {
            ThrowIfDead();
            MoveLocally(value);
            m_layoutPlace?.OnPositionWritten();
        }
    }

    /// <summary>The component that lays the object out, if there is one.</summary>
    internal ILayoutPlace? LayoutPlace => m_layoutPlace;

    [Authored]
    public Quaternion LocalRotation
    {
        get => m_localRotation;
        set
        {
            ThrowIfDead();
            if (m_localRotation == value) return;
            m_localRotation = value;
            Invalidate();
        }
    }

    [Authored]
    public Vector3 LocalScale
    {
        get => m_localScale;
        set
        {
            ThrowIfDead();
            if (m_localScale == value) return;
            m_localScale = value;
            Invalidate();
        }
    }

    /// <summary>Turns about z, then x, then y; each angle from 0 to 360.</summary>
    public Vector3 LocalEulerAngles
    {
        get => Angles.ToEuler(m_localRotation);
        set => LocalRotation = Angles.FromEuler(value);
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        set => LocalPosition = ReferenceEquals(m_parent, null) ? value : m_parent.ToLocal(value);
    }

    public Quaternion Rotation
    {
        get
        {
            Validate();
            return m_rotation;
        }
        set => LocalRotation = ReferenceEquals(m_parent, null)
            ? value
            : Quaternion.Normalize(Quaternion.Conjugate(m_parent.Rotation) * value);
    }

    public Vector3 EulerAngles
    {
        get => Angles.ToEuler(Rotation);
        set => Rotation = Angles.FromEuler(value);
    }

    /// <summary>The scale seen in the world; exact unless parents are skewed.</summary>
    public Vector3 LossyScale
    {
        get
        {
            if (ReferenceEquals(m_parent, null)) return m_localScale;
            var unturned = LocalToWorld * Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(m_rotation));
            return new Vector3(unturned.M11, unturned.M22, unturned.M33);
        }
    }

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    /// <summary>For row vectors: a local point times this is the world point.</summary>
    public ref readonly Matrix4x4 LocalToWorld
    {
        get
        {
            Validate();
            return ref m_localToWorld;
        }
    }

    public Matrix4x4 WorldToLocal => Matrix4x4.Invert(LocalToWorld, out var inverse) ? inverse : default;

    public Vector3 ToWorld(Vector3 localPoint) => Vector3.Transform(localPoint, LocalToWorld);

    public Vector3 ToLocal(Vector3 worldPoint) => Vector3.Transform(worldPoint, WorldToLocal);

    /// <summary>A difference between points: turned and scaled, not moved.</summary>
    public Vector3 VectorToWorld(Vector3 localVector) => Vector3.TransformNormal(localVector, LocalToWorld);

    public Vector3 VectorToLocal(Vector3 worldVector) => Vector3.TransformNormal(worldVector, WorldToLocal);

    public void SetPlace(Vector3 position, Quaternion rotation)
    {
        Rotation = rotation;
        Position = position;
    }

    public void LookAt(Vector3 target) => LookAt(target, Vector3.UnitY);

    public void LookAt(Vector3 target, Vector3 up) => Rotation = Angles.LookRotation(target - Position, up);

    /// <summary>Moves the object without telling the component that lays it out: for that component.</summary>
    internal void MoveLocally(Vector3 localPosition)
    {
        if (m_localPosition == localPosition) return;
        m_localPosition = localPosition;
        Invalidate();
    }

    void PlaceInWorld(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        Rotation = rotation;
        Position = position;
        var parentScale = ReferenceEquals(m_parent, null) ? Vector3.One : m_parent.LossyScale;
        LocalScale = new Vector3(Ratio(scale.X, parentScale.X), Ratio(scale.Y, parentScale.Y), Ratio(scale.Z, parentScale.Z));

        static float Ratio(float wanted, float given) => given != 0 ? wanted / given : wanted;
    }

    void Validate()
    {
        if (m_worldIsValid) return;
        m_localToWorld = Matrix4x4.CreateScale(m_localScale) * Matrix4x4.CreateFromQuaternion(m_localRotation);
        m_localToWorld.Translation = m_localPosition;
        m_rotation = m_localRotation;
        if (!ReferenceEquals(m_parent, null))
        {
            m_localToWorld *= m_parent.LocalToWorld;
            m_rotation = m_parent.m_rotation * m_localRotation;
        }

        m_worldIsValid = true;
    }

    void Invalidate()
    {
        if (!m_worldIsValid) return;
        m_worldIsValid = false;
        if (m_hasMovedListeners)
        {
            foreach (var component in Components)
            {
                if (component.Kind.HasMoved) component.OnMoved();
            }
        }

        foreach (var child in Children) child.Invalidate();
    }
}
