using System.Numerics;
using Engine.Content;

namespace Engine.Objects;

public sealed partial class SceneObject
{
    /// <summary>
    /// A copy of this object and everything below it, with all authored values, at the same local place below a parent
    /// or at the top of the active scene. What pointed into the original's tree points into the copy. The copy wakes up
    /// before the call returns, unless it is switched off.
    /// </summary>
    public SceneObject Clone(SceneObject? parent = null) => Clone(this, parent, null);

    /// <summary>As <see cref="Clone(SceneObject?)"/>, at a place in the world.</summary>
    public SceneObject Clone(Vector3 position, Quaternion rotation, SceneObject? parent = null) =>
        Clone(this, parent, (position, rotation));

    /// <summary>A copy that belongs to no scene, to be changed before it is used.</summary>
    internal SceneObject CloneAsTemplate() => Clone(this, null, null, asTemplate: true);

    /// <summary>Clones the tree of an object or a component's object, and gives the counterpart of what was asked for.</summary>
    internal static T Clone<T>(
        T original, SceneObject? parent, (Vector3 Position, Quaternion Rotation)? place, bool asTemplate = false)
        where T : EngineObject
    {
        var source = original as SceneObject;
        if (source == null) source = (original as Component)!.Owner;
        source.ThrowIfDead();
        if (parent == null) parent = null;
        var scene = !ReferenceEquals(parent, null) ? parent.Scene : asTemplate ? null : Scenes.Active;
        SceneObject copy;
        T result;
        var map = CloneMap.Rent();
        try
        {
            copy = source.CopyTree(parent, scene, map);
            map.CopyMembers();
            result = map.CopyOf(original);
        }
        finally { map.Return(); }

        if (!ReferenceEquals(parent, null)) parent.m_children.Add(copy);
        else scene?.RootList.Add(copy);
        HierarchyVersion++;
        if (place is var (position, rotation)) copy.SetPlace(position, rotation);
        copy.RefreshActive();
        return result;
    }

    /// <summary>The copy knows its parent at once, since layouts ask for it, but the parent doesn't know the copy yet.</summary>
    SceneObject CopyTree(SceneObject? parent, Scene? scene, CloneMap map)
    {
        var copy = new SceneObject(Name, ActiveSelf)
        {
            m_layer = m_layer,
            Tag = Tag,
            m_localPosition = m_localPosition,
            m_localRotation = m_localRotation,
            m_localScale = m_localScale,
            m_parent = parent,
            Scene = scene,
        };
        map.Add(this, copy);
        foreach (var component in Components)
        {
            if (!component.IsDestroyed) map.Add(component, copy.Attach(component.Kind.Create()));
        }

        foreach (var child in Children) copy.m_children.Add(child.CopyTree(copy, scene, map));
        return copy;
    }
}
