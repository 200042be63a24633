/*
 * Hands out shared objects by two separate routes. By type, each type argument has its own static
 * slot, which Bind fills, Resolve fills on demand and Dispose empties. By token, a caller
 * generates a token, binds an item to it and looks it up in a dictionary; nothing is created or
 * disposed on this route. Neither route takes a lock.
 */
using System.Reflection;
using Engine.Objects;

namespace Foundation;

/// <summary>A service locator: one process-wide instance per type, created on first use. Main thread only.</summary>
public static class DI
{
    static readonly Dictionary<DependencyResolutionToken, object?> s_tokenMap = [];
    static int s_availableTokenGuid;

    /// <summary>The bound instance; a class, or the default binding of an interface, is created if none is bound yet.</summary>
    public static T Resolve<T>()
    {
        if (Singleton<T>.HasInstance) return Singleton<T>.Instance!;
        var created = (T)Create(typeof(T));
        // Binds under T only: if T is an interface, resolving the concrete class later creates a
        // second object. The slot is still empty while the constructor runs, so that constructor
        // must not resolve T.
        Bind(created);
        return created;
    }

    /// <summary>Never creates anything.</summary>
    public static bool TryResolve<T>(out T? instance)
    {
        instance = Singleton<T>.Instance;
        return Singleton<T>.HasInstance;
    }

    public static bool CanResolve<T>() => Singleton<T>.HasInstance;

    public static void Bind<T>(T item) => Bind<T, T>(item);

    public static void Bind<T, U>(U item) where U : T
    {
        if (Singleton<T>.HasInstance)
        {
            // Only reports the clash; the new item then replaces the old one, which is not
            // disposed.
            Log.Exception(new InvalidOperationException($"Type {typeof(T).FullName} is already bound "
                + $"an instance of type {Singleton<T>.Instance?.GetType().FullName}"));
        }
        Singleton<T>.Instance = item;
        Singleton<T>.HasInstance = true;
    }

    /// <summary>Disposes the bound instance if it can be, and forgets it.</summary>
    public static void Dispose<T>()
    {
        if (!Singleton<T>.HasInstance) return;
        (Singleton<T>.Instance as IDisposable)?.Dispose();
        // Comes after the instance's own Dispose, during which T can still be resolved.
        Singleton<T>.Instance = default;
        Singleton<T>.HasInstance = false;
    }

    static object Create(Type type)
    {
        // Stops creation only; an engine object that was bound beforehand is returned by Resolve
        // without getting here.
        if (typeof(EngineObject).IsAssignableFrom(type))
            throw new InvalidOperationException(
                $"Type {type.FullName} is a {typeof(EngineObject).FullName} and cannot be resolved.");
        var concrete = type;
        if (type.IsAbstract)
        {
            // Interfaces count as abstract, too, so both need the attribute unless something was
            // bound first.
            concrete = type.GetCustomAttribute<DefaultBindingAttribute>()?.Type
                ?? throw new InvalidOperationException(
                    $"Type {type.FullName} is not bound to any instance and an instance cannot be created. "
                    + $"Consider using {nameof(DefaultBindingAttribute)}.");
            Log.Message($"Binding type {type.FullName} to an instance of default binding type {concrete.FullName}");
        }

        // Needs a parameterless constructor, which may be private.
        return Activator.CreateInstance(concrete, nonPublic: true)!;
    }

    static class Singleton<T>
    {
        public static T? Instance;
        /// <summary>
        /// Kept apart from Instance so that a bound null or default value still counts as bound.
        /// </summary>
        public static bool HasInstance;
    }

    public static DependencyResolutionToken GenerateToken() => new(true, s_availableTokenGuid++);

    /// <summary>
    /// Replaces an earlier item without a report, unlike binding by type.
    /// </summary>
    public static void Bind(DependencyResolutionToken token, object? item) => s_tokenMap[token] = item;

    public static bool CanResolve(DependencyResolutionToken token) => s_tokenMap.ContainsKey(token);

    public static bool TryResolve(DependencyResolutionToken token, out object? item) => s_tokenMap.TryGetValue(token, out item);

    public static bool TryResolve<T>(DependencyResolutionToken token, out T? item)
    {
        // With a string bound, asking for an int gives false and 0.
        item = s_tokenMap.TryGetValue(token, out object? found) && found is T wanted ? wanted : default;
        return found is T;
    }
}
