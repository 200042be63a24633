namespace Core.LiveOps;

/// <summary>Where an <see cref="EventIconCollectAnimation"/> flies to.</summary>
/// <param name="Animator">The button's animator, which pulses at the arrival.</param>
/// <param name="IsLeft">The icon starts on the left of the target.</param>
public readonly record struct EventIconAnimationTarget(IconAnimator Animator, SceneObject TargetTransform, bool IsLeft);
