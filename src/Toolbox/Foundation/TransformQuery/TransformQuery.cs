namespace Foundation;

/// <summary>Caches the children of registered objects and of their descendants, as they were at registration.</summary>
public sealed class TransformQuery
{
    static TransformQuery? s_instance;

    readonly Dictionary<SceneObject, SceneObject[]> m_transforms = [];

    TransformQuery()
    {
    }

    /// <summary>If false, errors aren't logged.</summary>
    public static bool LogDebug { get; set; }

    public static TransformQuery Instance => s_instance ??= new TransformQuery();

    /// <summary>The children by their parents. Objects without children aren't among these.</summary>
    public IReadOnlyDictionary<SceneObject, SceneObject[]> Transforms => m_transforms;

    public static void Register(SceneObject root)
    {
        var transforms = Instance.m_transforms;
        if (transforms.ContainsKey(root))
        {
            LogError($"Transform {root.Name} is already registered");
            return;
        }

        var children = root.Children.ToArray();
        foreach (var child in children)
        {
            if (child.ChildCount > 0) Register(child);
        }
        transforms[root] = children;
    }

    /// <summary>Descendants stay registered.</summary>
    public static void Unregister(SceneObject root)
    {
        if (!Instance.m_transforms.Remove(root)) LogError($"Transform {root.Name} is not registered");
    }

    public static void LogError(string message)
    {
        if (LogDebug) Log.Error(message);
    }
}
