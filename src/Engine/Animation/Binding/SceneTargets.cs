/*
 * Resolves a track's target in two steps, first the object by name and then, if the path names
 * one, a component on it. An empty target means the root itself.
 */
using Engine.Content;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>Animation targets in the scene: an object, its components and its descendants.</summary>
sealed class SceneTargets(SceneObject root) : IAnimationTargets
{
    public object? Find(Track track, out string mistake)
    {
        var (target, component) = (track.Target, track.Path.Component);
        mistake = "";
        var o = target.Length == 0 ? root : ObjectSearch.Below(root, target, typeof(SceneObject)) as SceneObject;
        if (o == null)
        {
            mistake = $"there is no object \"{target}\" below {root.Name}{Suggestion.For(target, ObjectSearch.NamesBelow(root))}";
            return null;
        }

        if (component == null) return o;
        // One content name can stand for several types; the first that the object has wins, and an
        // unknown name ends in the same mistake as an absent component.
        foreach (var type in ContentTypes.Find(component, typeof(Component)))
        {
            if (ObjectSearch.Take(o, type) is { } found) return found;
        }

        mistake = $"{o.Name} has no {component}.";
        return null;
    }
}
