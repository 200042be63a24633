namespace Engine.Animation;

/// <summary>Which state a layer is in. While one state fades into another, it is the new one.</summary>
/// <param name="NameHash">See <see cref="Animator.HashOf"/>; 0 if the layer has no state.</param>
/// <param name="NormalizedTime">Progress in loops: 0.5 is the middle of the first, 2.5 that of the third.</param>
/// <param name="Length">In seconds, at normal speed.</param>
public readonly record struct AnimatorStateInfo(int NameHash, float NormalizedTime, float Length, bool Loops);
