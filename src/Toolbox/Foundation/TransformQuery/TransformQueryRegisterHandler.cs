/*
 * Registers its owner at one authored moment: each of three lifecycle callbacks passes its own
 * moment to RegisterIf, which acts only if that is the chosen one. Unregistering happens on
 * disable, and only if authored so.
 */
namespace Foundation;

/// <summary>Registers its object with the <see cref="TransformQuery"/>.</summary>
public sealed class TransformQueryRegisterHandler : Component
{
    [Authored] RegisterType m_registerType;
    [Authored] UnregisterType m_unregisterType;

    public override void OnCreate() => RegisterIf(RegisterType.RegisterOnAwake);

    public override void OnEnable() => RegisterIf(RegisterType.RegisterOnEnable);

    public override void OnStart() => RegisterIf(RegisterType.RegisterOnStart);

    public override void OnDisable()
    {
        if (m_unregisterType == UnregisterType.UnregisterOnDisable) TransformQuery.Unregister(Owner);
    }

    void RegisterIf(RegisterType moment)
    {
        if (m_registerType == moment) TransformQuery.Register(Owner);
    }
}
