using System.Numerics;

namespace Engine.Physics;

/// <summary>A point in which two colliders touch; the normal points towards the receiver of the callback.</summary>
public readonly record struct ContactPoint(Vector3 Position, Vector3 Normal);
