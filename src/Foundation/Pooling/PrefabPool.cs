using System.Text;
using Engine.Objects;

namespace Foundation;

/// <summary>
/// A pool of one template's instances: effects, flying rewards, rows of a list. Callers don't need the pool itself;
/// <see cref="Rent(PoolObject, bool)"/> finds it by the template, or makes one that lives as long as the active scene.
/// </summary>
[ExecutionOrder(-100)]
public sealed class PrefabPool : Component
{
    /// <summary>For <see cref="PoolObject.AutoReturnAfterMs"/>: only its user gives the instance back.</summary>
    public const int NeverReturn = -1;
    const int RuntimeCapacity = 10;

    static readonly Dictionary<PoolObject, PrefabPool> s_map = new(128);
    static float? s_capacityMultiplier;

    readonly List<PoolObject> m_objects = [];
    readonly List<PoolObject> m_allObjects = [];

    /// <summary>Hide and take back everything when the scene says that it is about to be hidden.</summary>
    [Authored] public bool RecallAllOnDisable { get; set; } = true;

    /// <summary>Instances stay at the top of the scene instead of below the pool.</summary>
    [Authored] public bool KeepAtRoot { get; set; }

    [Authored] public PoolObject Template { get; internal set; } = null!;

    /// <summary>How many instances are free.</summary>
    public int AvailableCount => m_objects.Count;

    /// <summary>The share of their authored size that pools have; less on devices with little memory.</summary>
    public static float CapacityMultiplier
    {
        get => s_capacityMultiplier ??= GCUtility.DeviceMemoryMultiplier;
        set => s_capacityMultiplier = value;
    }

    /// <summary>Instances made when the pool is created.</summary>
    [Authored] public int MinCapacity { get; internal set; }

    /// <summary>Instances that survive a shortage of memory. More can be rented at any time.</summary>
    [Authored] public int MaxCapacity { get; internal set; }

    /// <summary>Show new instances once at the scene's start, so that their first use doesn't cost a frame.</summary>
    [Authored] public bool WarmUpOnAwake { get; set; }

    /// <summary>Warm up all of them instead of one.</summary>
    [Authored] public bool WarmUpAllInstances { get; set; } = true;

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

    /// <summary>Rents an instance of the template. It is shown unless that is prevented or the template says otherwise.</summary>
    public static PoolObject Rent(PoolObject template, bool preventAutoSetActive = false)
    {
        if (template == null) throw new ArgumentNullException(nameof(template), "Template cannot be null.");
        var pool = FindPool(template);
        return (pool != null ? pool : CreateRuntimePool(template)).Rent(preventAutoSetActive);
    }

    /// <summary>Gives an instance back. What was returned already is ignored; what has no pool any more is destroyed.</summary>
    public static void TryReturnInstance(PoolObject? instance)
    {
        if (instance == null) return;
        if (instance.Pool != null) instance.Pool.TryReturn(instance);
        else DestroyOrphan(instance, showErrors: true);
    }

    /// <summary>As <see cref="TryReturnInstance"/>, but reports what is missing or not in use.</summary>
    public static void ReturnInstance(PoolObject? instance, bool showErrors = true)
    {
        if (instance == null) Log.Exception(new InvalidOperationException("Cannot return null to pool"));
        else if (instance.Pool != null) instance.Pool.Return(instance);
        else DestroyOrphan(instance, showErrors);
    }

    public static PrefabPool GetPool(PoolObject template)
    {
        if (template == null) throw new ArgumentNullException(nameof(template), "Template is null");
        var pool = FindPool(template);
        return pool != null
            ? pool
            : throw new InvalidOperationException($"Pool for template {template.Owner.Name} does not exist.");
    }

    /// <summary>Rents of the template go to this pool from now on.</summary>
    public static void RegisterPool(PoolObject template, PrefabPool pool) => s_map[template] = pool;

    public static void UnregisterPool(PoolObject template, PrefabPool pool)
    {
        if (!ReferenceEquals(template, null) && ReferenceEquals(s_map.GetValueOrDefault(template), pool)) s_map.Remove(template);
    }

    public static PrefabPool CreateRuntimePool(PoolObject template)
    {
        var pool = new SceneObject("RuntimePool_" + template.Owner.Name).Add<PrefabPool>();
        (pool.Template, pool.MaxCapacity) = (template, RuntimeCapacity);
        pool.Open();
        return pool;
    }

    /// <summary>Destroys what pools hold beyond their size.</summary>
    /// <returns>The number of instances.</returns>
    public static int TruncateAll()
    {
        int destroyed = 0;
        foreach (var pool in s_map.Values) destroyed += pool.Truncate();
        return destroyed;
    }

    public static void GetSummary(StringBuilder sb)
    {
        int instances = 0;
        foreach (var pool in s_map.Values) instances += pool.m_allObjects.Count;
        sb.Append($"PrefabPool Count={s_map.Count}\nPoolObject Count={instances}\n");
    }

    /// <summary>Makes instances ahead of their use.</summary>
    public void AddNew(int count = 1)
    {
        for (int i = 0; i < count; i++)
        {
            var instance = CloneTemplate();
            instance.Prepare(this, Template);
            if (WarmUpAllInstances) instance.WarmUp();
            m_objects.Add(instance);
            m_allObjects.Add(instance);
        }
    }

    /// <summary>Destroys free instances beyond <see cref="MaxCapacity"/>, the longest unused first.</summary>
    /// <returns>How many.</returns>
    public int Truncate()
    {
        ForgetDestroyed();
        int excess = m_allObjects.Count - MaxCapacity;
        if (excess <= 0) return 0;
        if (excess > m_objects.Count)
        {
            Log.Error(Describe($"Truncating {Owner.Name} by {excess} would result in truncating items in use. " +
                $"Removing all items that are not in use ({m_objects.Count})."), this);
            excess = m_objects.Count;
        }

        for (int i = 0; i < excess; i++) m_objects[i].Owner.Destroy();
        ForgetDestroyed();
        return excess;
    }

    void TakeBack(PoolObject instance)
    {
        if (ApplicationUtility.IsQuitting) return;
        // First of all: an instance that returns itself when it is hidden must not be taken back twice.
        instance.InUse = false;

        // What was hidden with its screen would wake up below the pool for a moment, and be heard.
        if (instance.HidesWholeObject && !instance.Owner.IsActive) instance.SetActive(false);
        if (!KeepAtRoot) instance.Owner.SetParent(Owner, keepWorldPlace: false);
        instance.OnReturn();
        m_objects.Add(instance);
    }

    bool IsLeftBehind(SceneObject instance) => instance.Parent == null && instance.Scene == Owner.Scene;

    void HideAll()
    {
        // Those that are being hidden may rent others.
        foreach (var instance in m_allObjects.ToArray())
        {
            if (instance != null) instance.SetActive(false);
        }
    }

    void Report(string message) => Log.Exception(new InvalidOperationException(Describe(message)), this);

    string Describe(string message) => $"{message} ({Owner.Name} | {m_objects.Count}/{m_allObjects.Count})";

    static PrefabPool? FindPool(PoolObject template) => s_map.TryGetValue(template, out var pool) && pool != null ? pool : null;

    static void DestroyOrphan(PoolObject instance, bool showErrors)
    {
        // A pool that ended with its scene is the usual way to get here; anything else is a mistake.
        bool hadPool = !ReferenceEquals(instance.Template, null);
        if (!hadPool && showErrors)
        {
            Log.Exception(
                new InvalidOperationException(
                    $"Template is null for instance {instance.Owner.Name}. Cannot return to pool, destroying instead."),
                instance);
        }
        instance.Owner.Destroy();
    }

    void Open()
    {
        RegisterPool(Template, this);
        MinCapacity = Scale(MinCapacity);
        MaxCapacity = Math.Max(MinCapacity, Scale(MaxCapacity));
        AddNew(MinCapacity);

        static int Scale(int capacity) => Math.Max(0, (int)MathF.Round(capacity * CapacityMultiplier));
    }

    PoolObject CloneTemplate()
    {
        // A prewarmed copy must stay inactive, and silent, until it is rented.
        var original = Template.Owner;
        bool makesHidden = Template.HidesWholeObject && original.ActiveSelf && original.Scene == null;
        if (makesHidden) original.SetActive(false);
        var instance = Template.Clone(InstanceParent);
        if (makesHidden) original.SetActive(true);
        if (Template.AutoSetActive) instance.SetActive(false);
        return instance;
    }

    void WarmUp()
    {
        int count = WarmUpAllInstances ? m_objects.Count : Math.Min(1, m_objects.Count);
        for (int i = 0; i < count; i++)
        {
            bool wasActive = m_objects[i].GetActive();
            m_objects[i].SetActive(true);
            m_objects[i].SetActive(wasActive);
            m_objects[i].WarmUp();
        }
    }

    int ForgetDestroyed()
    {
        m_objects.RemoveAll(static o => o == null);
        return m_allObjects.RemoveAll(static o => o == null);
    }
}
