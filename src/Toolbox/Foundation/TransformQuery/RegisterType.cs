namespace Foundation;

/// <summary>When a <see cref="TransformQueryRegisterHandler"/> registers its object.</summary>
public enum RegisterType
{
    RegisterOnAwake = 0,
    RegisterOnEnable = 1,
    RegisterOnStart = 2,
}
