namespace Engine.Animation;

/// <summary>A parameter of an <see cref="Animator"/>: code sets it, and the conditions of transitions test it.</summary>
/// <param name="Hash">See <see cref="Animator.HashOf"/>.</param>
public readonly record struct ControllerParameter(string Name, int Hash, ParameterKind Kind);
