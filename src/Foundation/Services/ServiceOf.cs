namespace Foundation;

/// <summary>
/// Base of every service. The type parameter is the service's own class, which gives it a typed singleton instance.
/// </summary>
public abstract class Service<T> : Service where T : Service<T>
{
    static T? s_instance;

    /// <exception cref="InvalidOperationException">There is no such service, or the program hasn't created it yet.</exception>
    public static T Instance => s_instance != null
        ? s_instance
        : throw new InvalidOperationException($"Accessing {typeof(T).Name} before it was initialized");

    /// <summary>False only before the services exist, and for a service that the game doesn't load.</summary>
    public static bool HasInstance => s_instance != null;

    public override void PrepareSingletonInstance()
    {
        base.PrepareSingletonInstance();
        s_instance = (T)this;
    }
}
