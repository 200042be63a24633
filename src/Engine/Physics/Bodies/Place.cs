/*
 * Holds a body's pose in its parent's space.
 */
using System.Numerics;

namespace Engine.Physics;

/// <summary>
/// Equality is exact, so the slightest difference counts as a move.
/// </summary>
record struct Place(Vector3 Position, Quaternion Rotation);
