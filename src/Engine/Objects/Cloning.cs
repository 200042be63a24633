using System.Numerics;

namespace Engine.Objects;

/// <summary>Clones a component's whole object and returns the corresponding component of the copy.</summary>
public static class Cloning
{
    public static T Clone<T>(this T component, SceneObject? parent = null) where T : Component =>
        SceneObject.Clone(component, parent, null);

    public static T Clone<T>(this T component, Vector3 position, Quaternion rotation, SceneObject? parent = null)
        where T : Component =>
        SceneObject.Clone(component, parent, (position, rotation));
}
