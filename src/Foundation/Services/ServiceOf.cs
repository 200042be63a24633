using Engine.Loop;

namespace Foundation;

/// <summary>
/// Base of every service. The type parameter is the service's own class, which gives it a typed singleton instance.
/// </summary>
public abstract class Service<T> : Service where T : Service<T>
{
    static T? s_instance;

    static Service() => FreshStart.Add(static () => s_instance = null);

    public static T Instance
    {
        get
        {
            if (s_instance == null)
                Log.Exception(new InvalidOperationException($"Accessing {typeof(T).Name} before it was initialized"));
            return s_instance!;
        }
    }

    public static bool HasInstance => s_instance != null;

    public override void PrepareSingletonInstance()
    {
        base.PrepareSingletonInstance();
        s_instance = (T)this;
    }
}
