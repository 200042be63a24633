/*
 * Enables or disables a component by the value picked at start.
 */
namespace Foundation;

public sealed class ComponentEnabledConfigModifier : ConfigModifier<Component, bool>
{
    protected override void Apply(bool value) => Component.Enabled = value;
}
