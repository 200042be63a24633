using System.Numerics;
using Engine.Content;

namespace Engine.Objects;

/// <summary>
/// Copies objects with all below them. A component is cloned with its whole object, and gives the corresponding component of the
/// copy.
/// </summary>
public static class Cloning
{
    public static T Clone<T>(this T component, SceneObject? parent = null) where T : Component =>
        Clone(component, parent, null);

    public static T Clone<T>(this T component, Vector3 position, Quaternion rotation, SceneObject? parent = null)
        where T : Component =>
        Clone(component, parent, (position, rotation));

    /// <summary>Clones the tree of an object or a component's object, and gives the counterpart of what was asked for.</summary>
    internal static T Clone<T>(
        T original, SceneObject? parent, (Vector3 Position, Quaternion Rotation)? place, bool asTemplate = false)
        where T : EngineObject
    {
        var source = original as SceneObject;
        if (source == null) source = (original as Component)!.Owner;
        source.ThrowIfDead();
        var wantedParent = parent;
        if (parent == null) parent = null; // a destroyed one is none
        var scene = !ReferenceEquals(parent, null) ? parent.Scene : asTemplate ? null : Scenes.Active;
        SceneObject copy;
        T result;
        var map = CloneMap.Rent();
        try
        {
            copy = CopyTree(source, parent, scene, map);
            map.CopyMembers();
            result = map.CopyOf(original);
        }
        finally { map.Return(); }

        copy.JoinParent();
        SceneObject.HierarchyVersion++;
        if (place is var (position, rotation)) copy.SetPlace(position, rotation);
        copy.BeginLife();
        copy.EndWith(wantedParent);
        return result;
    }

    static SceneObject CopyTree(SceneObject original, SceneObject? parent, Scene? scene, CloneMap map)
    {
        var copy = new SceneObject(original, parent, scene);
        map.Add(original, copy);
        foreach (var component in original.Components)
        {
            if (!component.IsDestroyed) map.Add(component, copy.Attach(component.Kind.Create()));
        }

        foreach (var child in original.Children) CopyTree(child, copy, scene, map).JoinParent();
        return copy;
    }
}
