using Core.AssetPacks;
using Core.Events;
using Engine.Content;
using Engine.UI.Layout;

namespace Core.LiveOps;

/// <summary>
/// Holds the place of a feature's button in a column of the menu. Once the button is wanted and its pack is available, the spawner
/// builds it and removes itself, so nothing of a feature is loaded before the player gets near it.
/// </summary>
public abstract class LiveOpsMenuButtonSpawner : Component, IEventHandler<MainSequenceStartedEvent>
{
    const int MaxSpawnAttempts = 3;

    [Authored] TemplateReference? m_buttonRef;

    SceneObject? m_instance;
    int m_spawnAttempts;
    bool m_gaveUp, m_requesting;

    [Authored] public LiveOpsButtonKind Column { get; private set; }

    protected abstract string FeatureKey { get; }

    protected virtual TemplateReference? ButtonRef => m_buttonRef;

    public override void OnCreate() => Owner.GetOrAdd<LayoutElement>().IgnoreLayout = true;

    public override void OnEnable()
    {
        LiveOpsAssetService.Instance.EventReady += OnEventReady;
        Service.EventManager.AddListener<MainSequenceStartedEvent>(this);
        LiveOpsSessionPhase.Exited += OnTriggered;
        SubscribeTriggers();
        Request();
    }

    public override void OnDisable()
    {
        LiveOpsAssetService.Instance.EventReady -= OnEventReady;
        Service.EventManager.RemoveListener<MainSequenceStartedEvent>(this);
        LiveOpsSessionPhase.Exited -= OnTriggered;
        UnsubscribeTriggers();
    }

    public virtual void OnEventReceived(ref MainSequenceStartedEvent evt) => Request();

    /// <returns>Whether the button exists now.</returns>
    public bool Request()
    {
        if (m_instance != null) return true;
        if (m_gaveUp || m_requesting) return false;
        m_requesting = true;
        try
        {
            if (WantsButton() && IsBundleReady()) Spawn();
            return m_instance != null;
        }
        finally { m_requesting = false; }
    }

    protected abstract bool WantsButton();

    protected virtual bool IsBundleReady()
    {
        if (LiveOpsAssetService.Instance.HasPack(FeatureKey)) return LiveOpsAssetService.IsReady(FeatureKey);
        GiveUp($"no pack.xml has the feature key {FeatureKey} — its menu button will never exist.");
        return false;
    }

    protected virtual bool ListensTo(string featureKey) => featureKey == FeatureKey;

    /// <summary>Called before the button is first active.</summary>
    protected virtual void OnSpawned(SceneObject instance) { }

    protected virtual void SubscribeTriggers() { }

    protected virtual void UnsubscribeTriggers() { }

    protected void OnTriggered() => Request();

    protected void GiveUp(string reason)
    {
        Log.Error($"[{GetType().Name}] {reason}", this);
        (m_gaveUp, Enabled) = (true, false);
    }

    void OnEventReady(string featureKey)
    {
        if (ListensTo(featureKey)) Request();
    }

    void Spawn()
    {
        if (ButtonRef is not { IsValid: true } reference)
            GiveUp($"the button reference is unassigned or not addressable — the {FeatureKey} menu button will never exist.");
        else if (Owner.Parent == null)
            GiveUp($"The placeholder has no parent — the {FeatureKey} menu button has no column to go in.");
        else if (!TryBuild(reference, Owner.Parent) && ++m_spawnAttempts >= MaxSpawnAttempts)
        {
            GiveUp($"{reference.Key} could not be instantiated after {MaxSpawnAttempts} attempts — "
                + $"the {FeatureKey} menu button will not exist this session.");
        }
    }

    bool TryBuild(TemplateReference reference, SceneObject column)
    {
        var staging = new SceneObject(Owner.Name + "_Staging");
        staging.SetActive(false);
        try
        {
            m_instance = CDNAssetService.Instance.InstantiateAssetBlocking(reference, staging);
            if (m_instance == null) return false;
            m_instance.Name = m_instance.Name.Replace("(Clone)", "");
            Wire(m_instance);
            m_instance.SetParent(column, keepWorldPlace: false);
            m_instance.SiblingIndex = Owner.SiblingIndex;
            Owner.Destroy();
            return true;
        }
        finally { staging.Destroy(); }
    }

    void Wire(SceneObject button) =>
        Log.Guard($"[{GetType().Name}] OnSpawned failed for the {FeatureKey} menu button.", () => OnSpawned(button));
}
