/*
 * Forwards each call to the container registered under the asset's name, which is looked up anew
 * every time and made on first use. The asset keeps no bindings itself, so two assets of the same
 * name share one container, and disposing through one clears the type bindings for both.
 */
namespace Foundation;

/// <summary>Names a <see cref="DependencyContainer"/>, so that scene components can share it.</summary>
public sealed class DependencyContainerSO : DataAsset, IDependencyContainer
{
    public DependencyContainer Container => DependencyContainer.GetOrCreate(Name);

    public void Bind<T>(T dependency) => Container.Bind(dependency);

    public void Bind<TBase, T>(T dependency) where T : TBase => Container.Bind<TBase, T>(dependency);

    public void Bind(string name, object dependency) => Container.Bind(name, dependency);

    public T Resolve<T>() => Container.Resolve<T>();

    public T Resolve<T>(string name) => Container.Resolve<T>(name);

    public T? ResolveOrDefault<T>() => Container.ResolveOrDefault<T>();

    public bool CanResolve<T>() => Container.CanResolve<T>();

    public bool CanResolve(string name) => Container.CanResolve(name);

    public void Dispose() => Container.Dispose();
}
