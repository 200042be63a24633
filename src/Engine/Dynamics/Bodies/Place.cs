/*
 * Holds a pose that BodyPlace compares to detect moves.
 */
using System.Numerics;

namespace Engine.Dynamics;

/// <summary>
/// Equality has no tolerance; even q and -q differ.
/// </summary>
record struct Place(Vector3 Position, Quaternion Rotation);
