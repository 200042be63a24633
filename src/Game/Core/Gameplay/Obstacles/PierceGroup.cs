using System.Numerics;

namespace Core.Gameplay;

/// <summary>The pieces of one slice of a toy, and their middle in the world.</summary>
readonly record struct PierceGroup(List<SceneObject> Pieces, Vector3 Centre);
