using System.Collections;
using Engine.Device;
using Engine.Loop;
using Engine.Objects;
using Foundation.Timing;

namespace Foundation;

/// <summary>
/// A global service of the game: a data asset of which one lives for the whole process. The <see cref="ServiceLoader"/> creates
/// all services in ascending <see cref="ExecutionOrder"/> and then runs their lifecycle callbacks.
/// </summary>
public abstract class Service : DataAsset
{
    static readonly HashSet<Type> s_completedTypes = [];
    static CancellationTokenSource s_appQuit = new();
    static CancellationTokenSource? s_appPause;
    static EventManager? s_eventManager;
    static Service[] s_updated = [];
    static bool s_isInitializing;

    string? m_typeName;

    static Service() => FreshStart.Add(Reset);

    public virtual int ExecutionOrder => 0;

    /// <summary>
    /// Read once, after the services have been created: only those that return true are updated every frame. By default it is true
    /// for each class that overrides <see cref="OnUpdate"/> or <see cref="OnLateUpdate"/>.
    /// </summary>
    public virtual bool NeedsUpdate => Overrides(nameof(OnUpdate)) || Overrides(nameof(OnLateUpdate));

    public string TypeName => m_typeName ??= GetType().Name;

    public ServiceLoader? HelperBehaviour { get; private set; }

    /// <summary>In the order of their creation.</summary>
    public static IReadOnlyList<Service> Services { get; private set; } = [];

    /// <summary>The bus of all game events.</summary>
    public static EventManager EventManager => s_eventManager ??= DI.Resolve<EventManager>();

    /// <summary>True once every service has had its late creation.</summary>
    public static bool IsInitialized { get; private set; }

    public static bool AppIsQuitting { get; private set; }

    public static CancellationToken AppQuitCancellationToken => s_appQuit.Token;

    /// <summary>Cancelled when the game loses focus; read it again after each return.</summary>
    public static CancellationToken AppPauseCancellationToken => s_appPause?.Token ?? CancellationToken.None;

    public static float DeltaTime { get; private set; }

    public static float UnscaledDeltaTime { get; private set; }

    public static float CorvelTime { get; private set; }

    public static float UnscaledCorvelTime { get; private set; }

    static List<Service> InitializedServices { get; } = [];

    static List<Service> ServicesToUpdate { get; } = [];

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

    /// <summary>Calls back once services of all these classes have been initialised; at once if they have been already.</summary>
    public static void WaitForInitialization(Action? onCompleted, params Type[] types)
    {
        Routines.Start(Steps());

        IEnumerator Steps()
        {
            while (!Array.TrueForAll(types, s_completedTypes.Contains)) yield return null;
            onCompleted?.Invoke();
        }
    }

    internal static void RuntimeInitializeManagers(ServiceLoader loader, List<Service> services)
    {
        if (s_isInitializing)
        {
            Log.Exception(new InvalidOperationException(
                "GlobalManager.RuntimeInitializeManagers() called recursively. This is not allowed."));
            return;
        }

        s_isInitializing = true;
        AppIsQuitting = ApplicationUtility.IsQuitting = false;
        services.Sort(ByExecutionOrder);
        Services = services;
        ServicesToUpdate.Clear();
        InitializedServices.Clear();
        s_completedTypes.Clear();
        foreach (var service in services) service.HelperBehaviour = loader;
        Call(services, nameof(OnCreate), static s => s.OnCreate());
        Call(services, nameof(NotifyInitializationComplete), static s => s.NotifyInitializationComplete());
        s_isInitializing = false;
    }

    internal static void NotifySceneLoad(Scene scene, SceneLoadMode mode) =>
        Call(Services, nameof(OnSceneLoad), s => s.OnSceneLoad(scene, mode));

    internal static void NotifyLateCreate()
    {
        Call(Services, nameof(OnLateCreate), static s => s.OnLateCreate());
        s_updated = [.. ServicesToUpdate];
        IsInitialized = true;
    }

    internal static void NotifyUpdate()
    {
        DeltaTime = TimeUtility.ClampedDeltaTime;
        UnscaledDeltaTime = TimeUtility.UnscaledDeltaTime;
        CorvelTime = TimeUtility.Time;
        UnscaledCorvelTime = TimeUtility.UnscaledTime;
        Call(s_updated, nameof(OnUpdate), static s => s.OnUpdate());
    }

    internal static void NotifyLateUpdate() => Call(s_updated, nameof(OnLateUpdate), static s => s.OnLateUpdate());

    internal static void NotifyApplicationFocus(bool hasFocus)
    {
        if (hasFocus)
        {
            Platform.CrashReporter.Log("App foreground");
            s_appPause = new CancellationTokenSource();
        }
        else
        {
            Platform.CrashReporter.Log("App background");
            Listeners.Cancel(s_appPause);
        }

        Call(InitializedServices, nameof(OnFocus), s => s.OnFocus(hasFocus));
    }

    internal static void NotifyApplicationQuit()
    {
        Platform.CrashReporter.Log("App quit");
        AppIsQuitting = ApplicationUtility.IsQuitting = true;
        Listeners.Cancel(s_appQuit);
        Call(InitializedServices, nameof(OnQuit), static s => s.OnQuit());
        s_updated = [];
    }

    /// <summary>Ties go by name, so that a new service never changes the order of the others.</summary>
    internal static int ByExecutionOrder(Service a, Service b) => a.ExecutionOrder != b.ExecutionOrder
        ? a.ExecutionOrder.CompareTo(b.ExecutionOrder)
        : string.CompareOrdinal(a.GetType().Name, b.GetType().Name);

    /// <summary>The service counts as initialised and, if it wants to, joins the calls of every frame.</summary>
    protected virtual void NotifyInitializationComplete()
    {
        s_completedTypes.Add(GetType());
        InitializedServices.Add(this);
        if (NeedsUpdate) ServicesToUpdate.Add(this);
    }

    bool Overrides(string callback) => GetType().GetMethod(callback, [])!.DeclaringType != typeof(Service);

    static void Reset()
    {
        (Services, s_updated, IsInitialized, AppIsQuitting) = ([], [], false, false);
        ApplicationUtility.IsQuitting = false;
        (s_appQuit, s_appPause, s_eventManager) = (new CancellationTokenSource(), null, null);
        DI.Dispose<EventManager>();
        s_completedTypes.Clear();
        InitializedServices.Clear();
        ServicesToUpdate.Clear();
    }

    /// <summary>A service that throws is logged, and doesn't stop the others.</summary>
    static void Call(Service[] services, string callback, Action<Service> call)
    {
        foreach (var service in services) Call(service, callback, call);
    }

    static void Call(IReadOnlyList<Service> services, string callback, Action<Service> call)
    {
        for (int i = 0; i < services.Count; i++) Call(services[i], callback, call);
    }

    static void Call(Service service, string callback, Action<Service> call)
    {
        try { call(service); }
        catch (Exception e) { Log.Exception(new ServiceException($"Exception in {service.TypeName}.{callback}()", e)); }
    }
}

/// <summary>Says which service failed, and where; the failure itself is the inner exception.</summary>
public sealed class ServiceException(string message, Exception cause) : Exception(message, cause);
