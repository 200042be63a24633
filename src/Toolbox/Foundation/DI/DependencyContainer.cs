/*
 * Keeps one container per name in a static map, and in each container two separate registries, one
 * by type and one by name. Binding by type replaces what was there, while binding by name refuses
 * a different object. Lookups by type go through TryResolve; named ones read their own map.
 * Dispose leaves the container in the static map, so GetOrCreate returns the same instance
 * afterwards.
 */
namespace Foundation;

/// <summary>A registry of objects for one scope, such as a scene, looked up by type or name.</summary>
public sealed class DependencyContainer : IDependencyContainer
{
    static readonly Dictionary<string, DependencyContainer> s_containerMap = [];

    readonly Dictionary<Type, object?> m_map = [];
    readonly Dictionary<string, object> m_namedMap = [];

    DependencyContainer(string name) => Name = name;

    public string Name { get; }

    public static DependencyContainer GetOrCreate(string name)
    {
        if (s_containerMap.TryGetValue(name, out var container)) return container;
        return s_containerMap[name] = new DependencyContainer(name);
    }

    public void Bind<T>(T dependency) => Bind<T, T>(dependency);

    /// <summary>
    /// The key is the static TBase, not the runtime type, so a lookup must ask for exactly that
    /// type.
    /// </summary>
    public void Bind<TBase, T>(T dependency) where T : TBase => m_map[typeof(TBase)] = dependency;

    public void Bind(string name, object dependency)
    {
        // Binding an equal object again passes without a change.
        if (!m_namedMap.TryAdd(name, dependency) && !m_namedMap[name].Equals(dependency))
            throw new InvalidOperationException(
                $"Dependency with name {name} already exists in the container {Name}. "
                + $"Trying to add ({dependency}), but it already contains ({m_namedMap[name]})");
    }

    public bool CanResolve<T>() => m_map.ContainsKey(typeof(T));

    public bool CanResolve(string name) => m_namedMap.ContainsKey(name);

    public T Resolve<T>() => TryResolve<T>(out var dependency)
        ? dependency!
        : throw new InvalidOperationException($"Dependency of type {typeof(T).FullName} does not exist!");

    public T? ResolveOrDefault<T>()
    {
        // The result can be ignored, since a miss leaves the default value.
        TryResolve<T>(out var dependency);
        return dependency;
    }

    public T Resolve<T>(string name)
    {
        if (!m_namedMap.TryGetValue(name, out object? found))
            throw new InvalidOperationException($"Dependency with name {name} does not exist in the container {Name}");
        return found is T dependency
            ? dependency
            : throw new InvalidOperationException($"Dependency with name {name} is not of type {typeof(T).FullName}");
    }

    /// <summary>A destroyed object is logged, but still returned.</summary>
    public bool TryResolve<T>(out T? dependency)
    {
        dependency = default;
        if (!m_map.TryGetValue(typeof(T), out object? found)) return false;
        // A null that was bound counts as found: it is logged and returned with true, so Resolve
        // hands it on instead of throwing.
        if (found is null or EngineObject { IsDestroyed: true })
            Log.Exception(new InvalidOperationException(
                $"Dependency of type {typeof(T).FullName} is {(found is null ? "null" : "destroyed")}!"));
        dependency = (T?)found;
        return true;
    }

    /// <summary>Disposes of all that was bound by type, and forgets it. What has a name stays.</summary>
    public void Dispose()
    {
        // An object bound under two types is disposed of once for each.
        foreach (object? dependency in m_map.Values) (dependency as IDisposable)?.Dispose();
        m_map.Clear();
    }
}
