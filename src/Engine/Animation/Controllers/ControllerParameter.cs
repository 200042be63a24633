namespace Engine.Animation;

/// <summary>Something that code tells an <see cref="Animator"/>, and that its transitions wait for.</summary>
/// <param name="Hash">See <see cref="Animator.HashOf"/>.</param>
public readonly record struct ControllerParameter(string Name, int Hash, ParameterKind Kind);
