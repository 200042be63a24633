namespace Foundation;

/// <summary>When a <see cref="TransformQueryRegisterHandler"/> unregisters its object.</summary>
public enum UnregisterType
{
    None = 0,
    UnregisterOnDisable = 1,
}
