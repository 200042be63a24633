namespace Engine.Animation;

/// <summary>Which state a layer is in. While one state fades into another, it is the new one.</summary>
/// <param name="NameHash">See <see cref="Animator.HashOf"/>; 0 if the layer has no state.</param>
/// <param name="NormalizedTime">How often the state has played through: 0.5 is the middle, 2.5 that of the third round.</param>
/// <param name="Length">In seconds, at normal speed.</param>
public readonly record struct AnimatorStateInfo(int NameHash, float NormalizedTime, float Length, bool Loops);
