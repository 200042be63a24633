using System.Text;
using Engine.Loop;
using Engine.Objects;

namespace Foundation;

/// <summary>Finds the pool of a template.</summary>
public sealed partial class PrefabPool
{
    const int RuntimeCapacity = 10;

    static readonly Dictionary<PoolObject, PrefabPool> s_map = new(128);
    static float? s_capacityMultiplier;

    static PrefabPool() => FreshStart.Add(static () =>
    {
        s_map.Clear();
        s_capacityMultiplier = null;
    });

    /// <summary>The share of their authored size that pools have; less on devices with little memory.</summary>
    public static float CapacityMultiplier
    {
        get => s_capacityMultiplier ??= GCUtility.DeviceMemoryMultiplier;
        set => s_capacityMultiplier = value;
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
}
