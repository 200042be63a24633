using System.Numerics;

namespace Core.Gameplay;

/// <summary>Knows how a solid body of its shape resists turning.</summary>
public interface IInertiaTensorSource
{
    SceneObject Owner { get; }

    /// <summary>About the object's own axes, at the object's present scale.</summary>
    Vector3 SolidInertiaTensor(float mass);
}
