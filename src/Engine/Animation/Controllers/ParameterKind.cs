namespace Engine.Animation;

public enum ParameterKind
{
    /// <summary>On from the moment it is set until a transition has used it.</summary>
    Trigger,

    Bool,
    Int,
    Float,
}
