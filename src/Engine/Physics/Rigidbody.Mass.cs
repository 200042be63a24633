using System.Numerics;
using Engine.Objects;

namespace Engine.Physics;

public sealed partial class Rigidbody
{
    [Authored]
    public float Mass { get; set; } = 1;

    /// <summary>In the object's own space. Follows from the colliders until it is set.</summary>
    public Vector3 CenterOfMass { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    public Vector3 WorldCenterOfMass => throw new NotImplementedException();

    /// <summary>The resistance against turning about the three axes of <see cref="InertiaRotation"/>. Follows from the colliders until it is set.</summary>
    public Vector3 Inertia { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    public Quaternion InertiaRotation { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    /// <summary>Lets the centre of mass follow from the colliders again.</summary>
    public void ResetCenterOfMass() => throw new NotImplementedException();

    /// <summary>Lets the inertia follow from the colliders again.</summary>
    public void ResetInertia() => throw new NotImplementedException();
}
