using Engine.Objects;

namespace Foundation;

/// <summary>
/// A global service of the game: a data asset of which one lives for the whole process. The <see cref="ServiceLoader"/> creates
/// all services in ascending <see cref="ExecutionOrder"/> and then runs their lifecycle callbacks.
/// </summary>
public abstract partial class Service : DataAsset
{
    string? m_typeName;

    public virtual int ExecutionOrder => 0;

    /// <summary>
    /// Read once, after the services have been created: only those that return true are updated every frame. By default it is true
    /// for each class that overrides <see cref="OnUpdate"/> or <see cref="OnLateUpdate"/>.
    /// </summary>
    public virtual bool NeedsUpdate => Overrides(nameof(OnUpdate)) || Overrides(nameof(OnLateUpdate));

    public string TypeName => m_typeName ??= GetType().Name;

    public ServiceLoader? HelperBehaviour { get; private set; }

    /// <summary>Before any service is created: from here on each can be reached by its class.</summary>
    public virtual void PrepareSingletonInstance() { }

    public virtual void OnCreate() { }

    /// <summary>Some frames after all services have been created.</summary>
    public virtual void OnLateCreate() { }

    public virtual void OnSceneLoad(Scene scene, SceneLoadMode mode) { }

    public virtual void OnUpdate() { }

    public virtual void OnLateUpdate() { }

    /// <summary>True once after the creation, then at each change.</summary>
    public virtual void OnFocus(bool hasFocus) { }

    public virtual void OnQuit() { }

    /// <summary>The service counts as initialised and, if it wants to, joins the calls of every frame.</summary>
    protected virtual void NotifyInitializationComplete()
    {
        s_completedTypes.Add(GetType());
        InitializedServices.Add(this);
        if (NeedsUpdate) ServicesToUpdate.Add(this);
    }

    bool Overrides(string callback) => GetType().GetMethod(callback, [])!.DeclaringType != typeof(Service);
}
