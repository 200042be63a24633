namespace Core.UI;

/// <summary>Where an <see cref="AnimatedUIVisibility"/> is.</summary>
public enum UIVisibilityState
{
    In,
    AnimatingIn,
    AnimatingOut,
    Out,
}
