using Engine.Physics;

namespace Core.Gameplay;

/// <summary>A body that is held still, and how it was before.</summary>
readonly record struct FrozenBody(Rigidbody Body, bool WasKinematic, bool WasInterpolated);
