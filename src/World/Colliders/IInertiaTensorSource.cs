using System.Numerics;

namespace Core.Gameplay;

/// <summary>Supplies the inertia tensor of a solid body of its shape.</summary>
public interface IInertiaTensorSource
{
    SceneObject Owner { get; }

    /// <summary>About the object's own axes, at the object's present scale.</summary>
    Vector3 SolidInertiaTensor(float mass);
}
