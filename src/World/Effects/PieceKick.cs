using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>A piece that is set free, and what it gains at that moment on top of the speed that it inherits.</summary>
/// <param name="Angular">In radians a second.</param>
public record struct PieceKick(Rigidbody Body, Vector3 Linear, Vector3 Angular);
