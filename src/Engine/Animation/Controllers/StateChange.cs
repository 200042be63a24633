namespace Engine.Animation;

/// <summary>An animator entered or left a state.</summary>
readonly record struct StateChange(AnimatorState State, int Layer, bool HasEntered);
