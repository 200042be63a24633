namespace Foundation.ParticleSystems;

/// <summary>Plays an effect with pooled particle systems, which it rents for as long as particles are visible.</summary>
public sealed class ParticleSystemInstance : Component
{
    /// <summary>Parents before their children. Empty while nothing is shown.</summary>
    readonly List<PooledParticleSystemEntry> m_allSystems = [];

    ParticleSystemTemplateAsset? m_template;
    bool m_waitingForRelease;

    [Authored]
    public ParticleSystemTemplateAsset? Template
    {
        get => m_template;
        set
        {
            Release();
            m_template = value;
        }
    }

    /// <summary>Otherwise the caller must call <see cref="Release"/>.</summary>
    [Authored] public bool AutoRelease { get; set; } = true;

    public IReadOnlyList<PooledParticleSystemEntry> AllSystems => m_allSystems;

    public override void OnEnable()
    {
        if (m_template != null && m_template.RootTemplate is { PlayOnAwake: true }) Play();
    }

    public override void OnDestroy() => Release();

    public void Play(bool withChildren = true)
    {
        if (m_allSystems.Count == 0 && m_template != null && m_template.RootTemplate is { } root) Construct(root, Owner);
        if (m_allSystems.Count == 0) return;
        m_allSystems[0].System.Play(withChildren);
        if (AutoRelease) WaitAndReleaseAsync().Forget();
    }

    public void Stop(bool withChildren = true, bool clear = false)
    {
        if (m_allSystems.Count > 0) m_allSystems[0].System.Stop(withChildren, clear);
    }

    /// <summary>Particles live or are still to come.</summary>
    public bool AnyAlive()
    {
        foreach (var entry in m_allSystems)
        {
            if (entry.System != null && entry.System.IsAlive(withChildren: false)) return true;
        }

        return false;
    }

    /// <summary>Gives all systems back, whatever they show.</summary>
    public void Release()
    {
        for (int i = m_allSystems.Count - 1; i >= 0; i--) ParticleService.Instance.ReleaseParticleSystem(m_allSystems[i]);
        m_allSystems.Clear();
    }

    /// <summary>Gives all systems back once the effect is over or hidden.</summary>
    public async Promise WaitAndReleaseAsync()
    {
        if (m_waitingForRelease) return;
        m_waitingForRelease = true;
        do await Promise.Yield();
        while (this != null && Owner.IsActive && AnyAlive());
        m_waitingForRelease = false;
        if (this != null) Release();
    }

    void Construct(ParticleSystemTemplate template, SceneObject parent)
    {
        var entry = ParticleService.Instance.RentParticleSystem();
        m_allSystems.Add(entry);
        var o = entry.Object;
        o.SetParent(parent, keepWorldPlace: false);
        (o.LocalPosition, o.LocalRotation, o.LocalScale) = (template.LocalPosition, template.LocalRotation, template.Scale);
        o.Layer = Owner.Layer;
        template.ApplyTo(entry);
        foreach (var child in template.Children) Construct(child, o);
        o.SetActive(template.InitialState);
    }
}
