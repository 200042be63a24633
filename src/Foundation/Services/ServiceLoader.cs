using System.Collections;
using Engine.Loop;
using Engine.Objects;

namespace Foundation;

/// <summary>
/// Holds the game's services and drives their lifecycle: prepared when it is created, initialised in its third frame, created
/// late in its sixth, and called in every frame from then on.
/// </summary>
[ExecutionOrder(-50_000)]
public sealed class ServiceLoader : SingletonBehaviour<ServiceLoader>
{
    [Authored] public List<Service> Managers = [];

    /// <summary>Initialise the services at once instead of in the third frame.</summary>
    [Authored] bool m_initializeOnAwake;

    bool m_isInitialized;
    bool m_isForwarding;

    public override void OnCreate()
    {
        if (!SetupInstance(persistOnLoad: true)) return;
        Managers.Sort(Service.ByExecutionOrder);
        foreach (var service in Managers) service.PrepareSingletonInstance();
        if (m_initializeOnAwake) Initialize();
    }

    public override void OnStart()
    {
        if (IsInstance) StartRoutine(StartServices());
    }

    public override void OnUpdate()
    {
        if (m_isForwarding) Service.NotifyUpdate();
    }

    public override void OnLateUpdate()
    {
        if (m_isForwarding) Service.NotifyLateUpdate();
    }

    public override void OnFocus(bool hasFocus)
    {
        if (m_isInitialized) Service.NotifyApplicationFocus(hasFocus);
    }

    public override void OnQuit()
    {
        if (m_isForwarding) Service.NotifyApplicationQuit();
    }

    public override void OnDestroy() => Scenes.Loaded -= OnSceneLoaded;

    IEnumerator StartServices()
    {
        yield return null;
        yield return null;
        if (!m_initializeOnAwake) Initialize();
        m_isForwarding = true;
        yield return null;
        yield return null;
        yield return null;
        Service.NotifyLateCreate();
    }

    void Initialize()
    {
        Scenes.Loaded += OnSceneLoaded;
        Service.RuntimeInitializeManagers(this, Managers);
        Service.NotifyApplicationFocus(App.HasFocus);
        m_isInitialized = true;
    }

    void OnSceneLoaded(Scene scene, SceneLoadMode mode)
    {
        if (m_isForwarding) Service.NotifySceneLoad(scene, mode);
    }
}
