using Engine.Objects;

namespace Foundation;

/// <summary>
/// A pool of one template's instances: effects, flying rewards, rows of a list. Callers don't need the pool itself;
/// <see cref="Rent(PoolObject, bool)"/> finds it by the template, or makes one that lives as long as the active scene.
/// </summary>
[ExecutionOrder(-100)]
public sealed partial class PrefabPool : Component
{
    /// <summary>For <see cref="PoolObject.AutoReturnAfterMs"/>: only its user gives the instance back.</summary>
    public const int NeverReturn = -1;

    readonly List<PoolObject> m_objects = [];
    readonly List<PoolObject> m_allObjects = [];

    /// <summary>Hide and take back everything when the scene says that it is about to be hidden.</summary>
    [Authored] public bool RecallAllOnDisable { get; set; } = true;

    /// <summary>Instances stay at the top of the scene instead of below the pool.</summary>
    [Authored] public bool KeepAtRoot { get; set; }

    [Authored] public PoolObject Template { get; internal set; } = null!;

    /// <summary>How many instances are free.</summary>
    public int AvailableCount => m_objects.Count;

    internal SceneObject? InstanceParent => KeepAtRoot ? null : Owner;

    public override void OnCreate()
    {
        if (Template != null) Open();
    }

    public override void OnStart()
    {
        if (WarmUpOnAwake) WarmUp();
    }

    public override void OnDisable()
    {
        if (KeepAtRoot) HideAll();
    }

    public override void OnDestroy()
    {
        UnregisterPool(Template, this);
        foreach (var instance in m_allObjects)
        {
            // Instances that were moved to another scene stay rented until they are returned.
            if (instance != null && (!instance.InUse || IsLeftBehind(instance.Owner))) instance.Owner.Destroy();
        }
    }

    /// <summary>Rents the instance that was returned last, or a new one.</summary>
    public PoolObject Rent(bool preventAutoSetActive = false)
    {
        if (m_objects.Count == 0) AddNew();
        var instance = m_objects[^1];
        m_objects.RemoveAt(m_objects.Count - 1);
        if (instance == null)
        {
            Report($"Pooled object is invalid. Filtering pooled objects: {ForgetDestroyed()}");
            return Rent(preventAutoSetActive);
        }

        bool autoSetActive = instance.AutoSetActive;
        instance.AutoSetActive &= !preventAutoSetActive;
        long returnsAfterMs = instance.OnRent();
        instance.AutoSetActive = autoSetActive;
        if (returnsAfterMs > 0) instance.Release(returnsAfterMs / 1000f);
        return instance;
    }

    public void Return(PoolObject? instance)
    {
        if (instance == null) Report("Cannot return null to pool");
        else if (!instance.InUse) Report("Pool object is not in use, cannot return to pool.");
        else TakeBack(instance);
    }

    /// <summary>As <see cref="Return"/>, but ignores what has been returned already.</summary>
    public void TryReturn(PoolObject? instance)
    {
        if (instance != null && instance.InUse) TakeBack(instance);
    }

    public void RecallAllInstances()
    {
        for (int i = 0; i < m_allObjects.Count; i++) TryReturn(m_allObjects[i]);
    }

    /// <summary>Call it before the pool's scene is hidden for a while, so nothing hangs in the air when it comes back.</summary>
    public void OnSceneWillDisable()
    {
        if (RecallAllOnDisable) RecallAllInstances();
        if (KeepAtRoot) HideAll();
    }

    void TakeBack(PoolObject instance)
    {
        if (ApplicationUtility.IsQuitting) return;
        // First of all: an instance that returns itself when it is hidden must not be taken back twice.
        instance.InUse = false;
        if (!KeepAtRoot) instance.Owner.SetParent(Owner, keepWorldPlace: false);
        instance.OnReturn();
        m_objects.Add(instance);
    }

    bool IsLeftBehind(SceneObject instance) => instance.Parent == null && instance.Scene == Owner.Scene;

    void HideAll()
    {
        foreach (var instance in m_allObjects)
        {
            if (instance != null) instance.SetActive(false);
        }
    }

    void Report(string message) => Log.Exception(new InvalidOperationException(Describe(message)), this);

    string Describe(string message) => $"{message} ({Owner.Name} | {m_objects.Count}/{m_allObjects.Count})";
}
