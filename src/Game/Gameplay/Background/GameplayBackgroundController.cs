namespace Core.Gameplay;

/// <summary>Shows what lies behind and below the level: one arena at a time.</summary>
public sealed class GameplayBackgroundController : Component
{

    /// <summary>Holds the arena; defaults to the component's own object.</summary>
    [Authored] SceneObject? m_container;

    /// <summary>The last request.</summary>
    (LevelDifficulty Difficulty, int Index, int DebugIndex) m_applied = (LevelDifficulty.Normal, -1, -1);

    bool m_appliedOnce;
    bool m_appliedFallback;

    public static GameplayBackgroundController? Instance { get; private set; }

    public override void OnCreate()
    {
        Instance = this;
        if (m_container == null) m_container = Owner;
        int level = PlayerLevel.Value;
        Apply(LevelDifficultyResolver.ResolveArena(level), LevelDifficultyResolver.ResolveBackgroundIndex(level));
    }

    public override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this)) Instance = null;
    }

    /// <param name="difficulty">Of the arena.</param>
    /// <param name="backgroundIndex">Below 0 for the one of the difficulty.</param>
    public void Apply(LevelDifficulty difficulty, int backgroundIndex)
    {
        var request = (difficulty, backgroundIndex, GameplayBackgroundLoaderService.DebugBackgroundIndex);
        bool isShown = m_appliedOnce && m_container!.ChildCount > 0;
        if (isShown && !m_appliedFallback && request == m_applied) return;
        var template = GameplayBackgroundLoaderService.Instance.GetBackground(difficulty, backgroundIndex, out bool isFallback);
        if (template == null) return;
        m_applied = request;
        if (isShown && isFallback && m_appliedFallback) return;

        // The old arena must be gone, with its floor and all that depends on it, before the new one searches the scene.
        for (int i = m_container!.ChildCount - 1; i >= 0; i--) m_container.Child(i).DestroyNow();
        template.Clone(m_container);
        (m_appliedOnce, m_appliedFallback) = (true, isFallback);
        GameplayBackgroundLoaderService.Instance.ReleaseStale();
    }

    public void ApplyForDifficulty(LevelDifficulty difficulty) => Apply(difficulty, -1);

    /// <summary>Rebuilds the arena, as for a new <see cref="GameplayBackgroundLoaderService.DebugBackgroundIndex"/>.</summary>
    public void Reapply()
    {
        if (!m_appliedOnce) return;
        m_appliedOnce = false;
        Apply(m_applied.Difficulty, m_applied.Index);
    }
}
