namespace Foundation;

/// <summary>Configures a component from a setting when the scene starts.</summary>
public abstract class ConfigModifier<TComponent, TValue> : Component where TComponent : EngineObject
{
    [Authored] string m_configKey = "";

    /// <summary>For a setting that is missing, or has none of the variants' values.</summary>
    [Authored] TValue m_defaultValue = default!;

    [Authored] Dictionary<string, TValue> m_variants = [];

    [Authored] protected TComponent Component { get; private set; } = null!;

    public override void OnStart() => Apply(m_variants.GetValueOrDefault(Config.Get(m_configKey, "")!, m_defaultValue));

    protected abstract void Apply(TValue value);
}
