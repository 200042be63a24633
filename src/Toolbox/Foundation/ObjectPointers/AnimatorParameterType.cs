namespace Foundation;

public enum AnimatorParameterType
{
    Integer = 0,
    Float = 1,
    Boolean = 2,
    Trigger = 3,
}
