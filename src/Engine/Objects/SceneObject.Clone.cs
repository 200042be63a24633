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
    public SceneObject Clone(Vector3 position, Quaternion rotation, SceneObject? parent = null) => Clone(this, parent, (position, rotation));

    /// <summary>Clones the tree of an object or of the component's object, and gives back the counterpart of what was asked for.</summary>
    internal static T Clone<T>(T original, SceneObject? parent, (Vector3 Position, Quaternion Rotation)? place) where T : EngineObject
    {
        var source = original as SceneObject;
        if (source == null) source = (original as Component)!.Owner;
        source.ThrowIfDead();
        SceneObject copy;
        T result;
        var map = CloneMap.Rent();
        try
        {
            copy = source.CopyTree(map);
            map.CopyMembers();
            result = map.CopyOf(original);
        }
        finally { map.Return(); }

        copy.Join(parent);
        if (place is var (position, rotation)) copy.SetPlace(position, rotation);
        copy.RefreshActive();
        return result;
    }

    SceneObject CopyTree(CloneMap map)
    {
        var copy = new SceneObject(Name, ActiveSelf)
        {
            m_layer = m_layer,
            Tag = Tag,
            m_localPosition = m_localPosition,
            m_localRotation = m_localRotation,
            m_localScale = m_localScale,
        };
        map.Add(this, copy);
        foreach (var component in Components)
        {
            if (!component.IsDestroyed) map.Add(component, copy.Attach(component.Kind.Create()));
        }

        foreach (var child in Children)
        {
            var childCopy = child.CopyTree(map);
            childCopy.m_parent = copy;
            copy.m_children.Add(childCopy);
        }

        return copy;
    }

    /// <summary>Takes a new tree into a parent or the active scene; nothing in it has come to life yet.</summary>
    void Join(SceneObject? parent)
    {
        if (parent != null)
        {
            m_parent = parent;
            parent.m_children.Add(this);
            SetSceneBelow(parent.Scene);
        }
        else
        {
            Scenes.Active.RootList.Add(this);
            SetSceneBelow(Scenes.Active);
        }

        m_layoutPlace?.OnParentReplaced(worldPlaceKept: false);
        HierarchyVersion++;
    }
}
