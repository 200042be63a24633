using System.Runtime.InteropServices;

namespace Engine.Objects;

/// <summary>A named tree of objects that is loaded and unloaded as one.</summary>
public sealed class Scene(string name)
{
    public string Name { get; } = name;

    /// <summary>False from the moment the unload is asked for.</summary>
    public bool IsLoaded { get; internal set; }

    public ReadOnlySpan<SceneObject> Roots => CollectionsMarshal.AsSpan(RootList);

    internal List<SceneObject> RootList { get; } = [];

    /// <summary>While the scene is being built, none of its objects is active yet.</summary>
    internal bool IsBuilding { get; private set; }

    public override string ToString() => Name;

    internal void Adopt(SceneObject root) => root.MoveTo(this);

    internal void Forget(SceneObject root) => RootList.Remove(root);

    /// <summary>Lets a builder fill the scene, then activates all roots in order.</summary>
    internal void Build(Action<Scene> fill)
    {
        IsBuilding = true;
        try { fill(this); }
        finally { IsBuilding = false; }

        foreach (var root in RootList.ToArray())
        {
            if (!root.IsDestroyed) root.BeginLife();
        }
    }

    internal void Clear()
    {
        while (RootList.Count > 0) RootList[^1].DestroyNow();
    }
}
