namespace Foundation;

public static class TransformQueryExtensions
{
    /// <summary>A child by name or path, else the first one of that name anywhere below.</summary>
    public static SceneObject? QueryChild(this SceneObject? parent, string childName)
    {
        if (parent == null) return null;
        var found = parent.Find(childName);
        foreach (var child in parent.Children)
        {
            if (found != null) break;
            found = child.QueryChild(childName);
        }
        return found;
    }

    /// <summary>A component of such a child, or the child itself.</summary>
    public static T? QueryChild<T>(this SceneObject? parent, string childName, bool logError = false) where T : class
    {
        var child = parent.QueryChild(childName);
        var found = child == null ? null : child as T ?? child.Get<T>();
        if (found is null && logError)
            Log.Error($"Could not find child with name {childName} on {(parent == null ? "nothing" : parent.Name)}");
        return found;
    }
}
