using Engine.Logging;
using Engine.Loop;

namespace Engine.Objects;

/// <summary>The open scenes: loading and unloading by name, and looking up their objects.</summary>
public static class Scenes
{
    static readonly List<Scene> s_loaded = [];
    static readonly Queue<SceneOperation> s_operations = new();
    static Scene? s_active;

    /// <summary>A scene's objects have been created and enabled.</summary>
    public static event Action<Scene, SceneLoadMode>? Loaded;

    /// <summary>A scene's objects are gone.</summary>
    public static event Action<Scene>? Unloaded;

    public static ISceneSource? Source { get; set; }

    /// <summary>Where new objects go. There is always one.</summary>
    public static Scene Active => s_active ??= Open(new Scene("Untitled"));

    /// <summary>Holds what outlives scenes; it is never unloaded.</summary>
    public static Scene Lasting { get; private set; } = new("Lasting") { IsLoaded = true };

    public static IReadOnlyList<Scene> All => s_loaded;

    /// <summary>Starts a load that ends in a later frame; null if no scene has that name.</summary>
    public static SceneOperation? Load(string name, SceneLoadMode mode = SceneLoadMode.Additive)
    {
        if (Source?.Exists(name) != true)
        {
            EngineLog.Error($"There is no scene named \"{name}\".");
            return null;
        }

        var operation = new SceneOperation(new Scene(name), mode);
        s_operations.Enqueue(operation);
        return operation;
    }

    /// <summary>The scene counts as not loaded from now on; its objects go in a later frame. Null if it isn't loaded.</summary>
    public static SceneOperation? Unload(string name) => Find(name) is { } scene ? Unload(scene) : null;

    public static SceneOperation Unload(Scene scene)
    {
        scene.IsLoaded = false;
        var operation = new SceneOperation(scene, null);
        s_operations.Enqueue(operation);
        return operation;
    }

    public static Scene? Find(string name)
    {
        foreach (var scene in s_loaded)
        {
            if (scene.IsLoaded && scene.Name == name) return scene;
        }

        return null;
    }

    public static bool IsLoaded(string name) => Find(name) != null;

    public static void SetActive(Scene scene) => s_active = scene;

    /// <summary>Keeps a whole tree alive across scene loads.</summary>
    public static void KeepAcrossLoads(SceneObject o) => o.MoveTo(Lasting);

    public static void Move(SceneObject o, Scene scene) => o.MoveTo(scene);

    /// <summary>The first component of a class or interface in all scenes, in tree order.</summary>
    public static T? FindComponent<T>(bool includeInactive = false) where T : class
    {
        foreach (var scene in s_loaded)
        {
            foreach (var root in scene.Roots)
            {
                var found = root.GetBelow<T>(includeInactive);
                if (!ReferenceEquals(found, null)) return found;
            }
        }

        foreach (var root in Lasting.Roots)
        {
            var found = root.GetBelow<T>(includeInactive);
            if (!ReferenceEquals(found, null)) return found;
        }

        return null;
    }

    public static List<T> FindComponents<T>(bool includeInactive = false) where T : class
    {
        var list = new List<T>();
        foreach (var scene in s_loaded)
        {
            foreach (var root in scene.Roots) root.GetAllBelow(list, includeInactive);
        }

        foreach (var root in Lasting.Roots) root.GetAllBelow(list, includeInactive);
        return list;
    }

    /// <summary>The first object of that name in all scenes, in tree order; inactive ones count.</summary>
    public static SceneObject? FindObject(string name)
    {
        foreach (var scene in s_loaded)
        {
            var found = FindObject(scene, name);
            if (!ReferenceEquals(found, null)) return found;
        }

        return FindObject(Lasting, name);
    }

    /// <summary>Carries out at most one request a frame, so a load never shares its frame with the unload before it.</summary>
    internal static void RunNextOperation()
    {
        if (!s_operations.TryDequeue(out var operation)) return;
        if (operation.Mode is { } mode) FinishLoad(operation.Scene, mode);
        else FinishUnload(operation.Scene);
        operation.IsDone = true;
    }

    /// <summary>Ends every scene at once. For the end of the program and for tests.</summary>
    internal static void Clear()
    {
        s_operations.Clear();
        // Last calls may still make objects, and with them a scene.
        for (int i = 0; i < s_loaded.Count; i++) s_loaded[i].Clear();
        Lasting.Clear();
        DestroyQueue.Close();
        s_loaded.Clear();
        s_active = null;
    }

    static Scene Open(Scene scene)
    {
        scene.IsLoaded = true;
        s_loaded.Add(scene);
        return scene;
    }

    static void FinishLoad(Scene scene, SceneLoadMode mode)
    {
        if (mode == SceneLoadMode.Alone)
        {
            foreach (var old in s_loaded.ToArray()) FinishUnload(old);
        }

        Time.BeginScene();

        // Objects made while the scene is being activated belong to it if it is the only one.
        Open(scene);
        if (s_active is not { IsLoaded: true }) s_active = scene;
        try { scene.Build(Source!.Build); }
        catch (Exception e)
        {
            EngineLog.Exception(new InvalidOperationException($"Scene \"{scene.Name}\" could not be built.", e));
        }
        Listeners.Notify(Loaded, scene, mode);
    }

    static void FinishUnload(Scene scene)
    {
        if (!s_loaded.Contains(scene)) return;
        scene.IsLoaded = false;
        scene.Clear();
        s_loaded.Remove(scene);
        if (s_active == scene) s_active = s_loaded.Count > 0 ? s_loaded[^1] : null;
        Listeners.Notify(Unloaded, scene);
    }

    static SceneObject? FindObject(Scene scene, string name)
    {
        foreach (var root in scene.Roots)
        {
            if (root.Name == name) return root;
            var found = root.FindBelow(name);
            if (!ReferenceEquals(found, null)) return found;
        }

        return null;
    }
}
