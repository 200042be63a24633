using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>An obstacle's body that is held where it was placed, and the platform that it rides.</summary>
/// <param name="PlatformLocalPosition">In the platform's space; in the world without a platform.</param>
/// <param name="PlatformLocalRotation">Relative to the platform; in the world without one.</param>
readonly record struct SpawnStabilizedBody(
    Rigidbody Body, SceneObject? Platform, Vector3 PlatformLocalPosition, Quaternion PlatformLocalRotation);
