namespace Foundation;

/// <summary>When a <see cref="TransformQueryRegisterHandler"/> takes its object out again.</summary>
public enum UnregisterType
{
    None = 0,
    UnregisterOnDisable = 1,
}
