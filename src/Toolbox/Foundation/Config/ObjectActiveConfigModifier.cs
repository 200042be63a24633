/*
 * Switches a scene object on or off from a boolean configuration value.
 */
namespace Foundation;

public sealed class ObjectActiveConfigModifier : ConfigModifier<SceneObject, bool>
{
    protected override void Apply(bool value) => Component.SetActive(value);
}
