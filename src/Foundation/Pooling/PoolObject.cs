using System.Diagnostics.CodeAnalysis;
using Engine.Animation;
using Engine.Objects;

namespace Foundation;

/// <summary>
/// The root component of a pooled template and its instances. The renter returns it with <see cref="Release"/>, or it returns
/// itself after an authored time. Derive from it to reset state on each rent.
/// </summary>
public class PoolObject : Component, IDisposable
{
    /// <summary>A return that takes no longer than this happens at once.</summary>
    const float ShortestDelay = 0.001f;

    [Authored] List<IPoolWarmUpReceiver> m_warmUpReceivers = [];
    [Authored] PoolObjectActivationController? m_selfActivationController;
    [Authored] AuthoredEvent? m_onRent;
    [Authored] AuthoredEvent? m_onReturn;

    /// <summary>What to set the animator to; empty leaves it as it is authored.</summary>
    [Authored] bool? m_animatorWriteDefaultValuesOnDisable = false;
    [Authored] bool? m_animatorKeepAnimatorStateOnDisable = true;

    /// <summary>Logs every rent and return.</summary>
    [Authored] bool m_log;

    /// <summary>Renting shows the instance and returning hides it.</summary>
    [Authored] public bool AutoSetActive { get; set; } = true;

    /// <summary>Milliseconds of play after which a rented instance goes back by itself; -1 for never.</summary>
    [Authored] public int AutoReturnAfterMs { get; set; } = 5000;

    /// <summary>The first animator on or below the object unless authored.</summary>
    [Authored] public Animator? SelfAnimator { get; private set; }

    /// <summary>The pool that made this instance; null for a template, or once the pool has ended.</summary>
    public PrefabPool? Pool { get; private set; }

    public PoolObject? Template { get; private set; }

    public bool InUse { get; internal set; }

    /// <summary>Counts rents and returns, so that a late return can tell that the instance has been rented again.</summary>
    public int Version { get; private set; }

    /// <summary>Set in the template, so that the renter of an instance need not search it.</summary>
    [Authored] public EngineObject? CustomReference { get; set; }

    /// <inheritdoc cref="CustomReference"/>
    [Authored] public List<EngineObject> CustomReferences { get; set; } = [];

    internal bool HidesWholeObject => AutoSetActive && m_selfActivationController == null;

    /// <summary>Gives the instance back to its pool, at once or after seconds of play.</summary>
    public void Release(float delaySeconds = 0)
    {
        if (delaySeconds <= ShortestDelay) PrefabPool.TryReturnInstance(this);
        else ReleaseInternalAsync(delaySeconds).Forget();
    }

    public void Dispose() => PrefabPool.TryReturnInstance(this);

    public void SetActive(bool active)
    {
        if (m_selfActivationController != null) m_selfActivationController.SetActive(active);
        else Owner.SetActive(active);
    }

    public bool GetActive() => m_selfActivationController != null ? m_selfActivationController.GetActive() : Owner.ActiveSelf;

    /// <summary>Puts everything that the animator moves back to where it was at first.</summary>
    public void WriteDefaults()
    {
        if (SelfAnimator != null) SelfAnimator.WriteDefaults();
    }

    /// <summary>Reparents the instance to its pool without moving it.</summary>
    public void ResetParent()
    {
        if (Pool == null) return;
        Owner.SetParent(Pool.InstanceParent);
        Owner.LocalScale = System.Numerics.Vector3.One;
    }

    /// <summary>Called when the instance is rented.</summary>
    /// <returns>Milliseconds of play after which it goes back by itself; never unless above 0.</returns>
    protected internal virtual long OnRent()
    {
        Version++;
        InUse = true;
        if (m_log) Log.Message($"OnRent: {Owner.Name} (Version: {Version})", this);
        if (AutoSetActive) SetActive(true);
        if (SelfAnimator != null) SelfAnimator.Rebind();
        Owner.LocalRotation = Template!.Owner.LocalRotation;
        m_onRent?.Invoke();
        return AutoReturnAfterMs;
    }

    /// <summary>Called when the instance is returned.</summary>
    protected internal virtual void OnReturn()
    {
        if (m_log) Log.Message($"OnReturn: {Owner.Name} (Version: {Version})", this);
        Version++;
        if (AutoSetActive) SetActive(false);
        m_onReturn?.Invoke();
    }

    /// <summary>The first picked object of that class.</summary>
    public T? GetReference<T>() where T : class
    {
        if (CustomReference is T only) return only;
        foreach (var reference in CustomReferences)
        {
            if (reference is T wanted) return wanted;
        }
        return null;
    }

    public bool TryGetReference<T>([NotNullWhen(true)] out T? reference) where T : class
    {
        reference = GetReference<T>();
        return reference is not null;
    }

    /// <summary>Adds all picked objects of that class to a list.</summary>
    public void GetReferences<T>(List<T> list) where T : class => list.AddRange(GetReferences<T>());

    public IEnumerable<T> GetReferences<T>() where T : class
    {
        if (CustomReference is T only) yield return only;
        for (int i = 0; i < CustomReferences.Count; i++)
        {
            if (CustomReferences[i] is T wanted) yield return wanted;
        }
    }

    /// <summary>For the pool that has just made this instance.</summary>
    internal void Prepare(PrefabPool pool, PoolObject template)
    {
        (Pool, Template) = (pool, template);
        if (SelfAnimator == null) SelfAnimator = Owner.GetBelow<Animator>(includeInactive: true);
        if (SelfAnimator == null) return;
        SelfAnimator.WritesDefaultsOnDisable = m_animatorWriteDefaultValuesOnDisable ?? SelfAnimator.WritesDefaultsOnDisable;
        SelfAnimator.KeepsStateOnDisable = m_animatorKeepAnimatorStateOnDisable ?? SelfAnimator.KeepsStateOnDisable;
    }

    internal void WarmUp()
    {
        foreach (var receiver in m_warmUpReceivers) Listeners.Notify(receiver.OnPoolWarmUp);
    }

    async Promise ReleaseInternalAsync(float delaySeconds)
    {
        int version = Version;
        await Promise.Wait(delaySeconds);
        if (version == Version) PrefabPool.TryReturnInstance(this);
    }
}

/// <summary>A component that can prepare something ahead of the first rent of its instance.</summary>
public interface IPoolWarmUpReceiver
{
    void OnPoolWarmUp();
}
