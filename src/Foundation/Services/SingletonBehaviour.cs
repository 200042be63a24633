/*
 * Holds one static instance for each T, set by whichever comes first: a component registering
 * through SetupInstance, or a read of Instance. That read searches the scenes, then creates an
 * object kept across loads. Derived classes call SetupInstance themselves and should stop their
 * setup when it returns false.
 */
using Engine.Objects;

namespace Foundation;

/// <summary>Base of scene components of which one should exist. It is found in the scenes or made when first asked for.</summary>
public abstract class SingletonBehaviour<T> : Component where T : SingletonBehaviour<T>, new()
{
    static T? s_instance;
    /// <summary>
    /// Once set, reads of Instance return the field without a null check or search.
    /// </summary>
    static bool s_didCacheInstance;

    bool m_wasInstance;

    public static T Instance
    {
        get
        {
            if (s_didCacheInstance) return s_instance!;
            if (s_instance == null) s_instance = FindInScenes();
            if (s_instance == null)
            {
                Log.Message($"Instance of type {typeof(T).FullName} does not exist, creating new");
                CreateSingletonInstance();
            }

            s_didCacheInstance = true;
            return s_instance!;
        }
    }

    /// <summary>
    /// Only looks at the field, so it can be false while an unregistered component sits in a scene.
    /// </summary>
    public static bool HasInstance => s_instance != null;

    protected bool IsInstance => ReferenceEquals(s_instance, this);

    public static T CreateSingletonInstance()
    {
        if (s_instance != null) return s_instance;
        var o = new SceneObject(typeof(T).Name + "_Instance");
        Scenes.KeepAcrossLoads(o);
        return s_instance = o.Add<T>();
    }

    /// <summary>For the class's creation: registers this component, or destroys its object if there is another already.</summary>
    protected bool SetupInstance(bool persistOnLoad)
    {
        // The registered component may call this again; only a different one is destroyed.
        if (s_instance != null && !IsInstance)
        {
            Log.Warning($"An instance of type {GetType().FullName} already exists. Destroying duplicate.");
            Owner.Destroy();
            return false;
        }

        s_didCacheInstance = true;
        s_instance = (T)this;
        m_wasInstance = true;
        if (persistOnLoad) Scenes.KeepAcrossLoads(Owner);
        return true;
    }

    static T? FindInScenes()
    {
        var candidates = Scenes.FindComponents<T>();
        // A component that passed SetupInstance wins over the first one found; null makes Instance
        // create one.
        var registered = candidates.Find(static c => c.m_wasInstance);
        return registered != null ? registered : candidates.FirstOrDefault();
    }
}
