using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Objects;

namespace Foundation;

/// <summary>
/// A thread-safe object pool. It creates items when it is empty, and hands out the most recently returned one first.
/// </summary>
public sealed class Pool<T> : Pool, IDisposable where T : class
{
    const int SmallestGrowth = 4;

    static Pool<T>? s_sharedPool;

    readonly Lock m_lock = new();
    readonly Func<T> m_factory;
    readonly Stack<T> m_availableItems;
    readonly Dictionary<T, bool> m_isAvailable;

    public Pool(string? name, int initialCapacity) : this(name, Activator.CreateInstance<T>, initialCapacity)
    {
    }

    public Pool(string? name, Func<T> factory, int initialCapacity)
    {
        CurrentCapacity = Math.Max(0, initialCapacity);
        Name = name ?? $"?<{typeof(T).Name}>?";
        m_factory = factory;
        m_availableItems = new Stack<T>(CurrentCapacity);
        m_isAvailable = new Dictionary<T, bool>(CurrentCapacity, ReferenceEqualityComparer.Instance);
        Populate(CurrentCapacity);
        RegisterInstance(this);
    }

    /// <summary>The shared pool for items of this class.</summary>
    public static Pool<T> Shared => s_sharedPool ??= new Pool<T>("Shared", 1);

    public static bool IsInitialized { get; private set; }

    public override string Name { get; }

    public override Type ItemType => typeof(T);

    public int CurrentCapacity { get; private set; }

    public override int TotalCount => m_isAvailable.Count;

    public override int InUseCount => m_isAvailable.Count - m_availableItems.Count;

    /// <summary>Says how the shared pool makes its items. Only the first call counts.</summary>
    public static void Initialize(Func<T> factory, int capacity)
    {
        if (IsInitialized) return;
        IsInitialized = true;
        s_sharedPool = new Pool<T>("Shared", factory, capacity);
    }

    public T Get()
    {
        lock (m_lock)
        {
            if (m_availableItems.Count == 0) Grow();
            var item = m_availableItems.Pop();
            m_isAvailable[item] = false;
            return item;
        }
    }

    /// <summary>Rents an item until the returned value is disposed of.</summary>
    public DisposablePoolOperation GetDisposable(out T item)
    {
        item = Get();
        return new DisposablePoolOperation(this, item);
    }

    public void Release(T item)
    {
        if (item is null) throw new InvalidOperationException($"Pool<{typeof(T).FullName}> cannot release null item.");
        if (PutBack(item, out bool isOwn)) return;
        throw new InvalidOperationException(isOwn
            ? $"Pool<{typeof(T).FullName}> already contains item."
            : $"Item does not belong to Pool<{typeof(T).FullName}>.");
    }

    /// <summary>As <see cref="Release"/>, but ignores what can't be returned.</summary>
    public void TryRelease(T? item)
    {
        if (item is not null) PutBack(item, out _);
    }

    public override int Truncate()
    {
        lock (m_lock)
        {
            int removed = m_availableItems.Count;
            while (m_availableItems.TryPop(out var item))
            {
                m_isAvailable.Remove(item);
                if (item is IPoolDisposable disposable) disposable.PoolDispose();
                else if (item is EngineObject engineObject) engineObject.Destroy();
            }
            CurrentCapacity = m_isAvailable.Count;
            return removed;
        }
    }

    /// <summary>For a pool that lives shorter than the process.</summary>
    public void Dispose()
    {
        UnregisterInstance(this);
        Truncate();
    }

    void Grow()
    {
        int count = Math.Max(SmallestGrowth, InUseCount / 4);
        CurrentCapacity += count;
        Populate(count);
    }

    void Populate(int count)
    {
        for (int i = 0; i < count; i++)
        {
            var item = m_factory();
            m_isAvailable.Add(item, true);
            m_availableItems.Push(item);
        }
    }

    bool PutBack(T item, out bool isOwn)
    {
        lock (m_lock)
        {
            ref bool isAvailable = ref CollectionsMarshal.GetValueRefOrNullRef(m_isAvailable, item);
            isOwn = !Unsafe.IsNullRef(ref isAvailable);
            // Two separate checks: combined, the compiler would read the entry even when there is none.
            if (!isOwn) return false;
            if (isAvailable) return false;
            isAvailable = true;
            m_availableItems.Push(item);
            return true;
        }
    }

    public readonly struct DisposablePoolOperation(Pool<T> pool, T item) : IDisposable
    {
        public void Dispose() => pool.Release(item);
    }
}

/// <summary>An item that holds something to be freed when its pool drops it.</summary>
public interface IPoolDisposable
{
    void PoolDispose();
}
