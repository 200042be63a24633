using Engine.Physics;

namespace Core.Gameplay;

/// <summary>A body that is held still, with its previous settings.</summary>
readonly record struct FrozenBody(Rigidbody Body, bool WasKinematic, bool WasInterpolated);
