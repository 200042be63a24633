namespace Core.UI;

/// <summary>The state of an <see cref="AnimatedUIVisibility"/>.</summary>
public enum UIVisibilityState
{
    In,
    AnimatingIn,
    AnimatingOut,
    Out,
}
