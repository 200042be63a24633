namespace Foundation;

/// <summary>Resolves objects by type.</summary>
public interface IDependencyContainer : IDisposable
{
    /// <summary>What was bound to the type before is replaced.</summary>
    void Bind<T>(T dependency);

    /// <summary>Binds to a type from which the dependency's own derives.</summary>
    void Bind<TBase, T>(T dependency) where T : TBase;

    T Resolve<T>();

    /// <summary>The default value if nothing is bound.</summary>
    T? ResolveOrDefault<T>();

    bool CanResolve<T>();
}
