namespace Core.LiveOps;

/// <summary>Before a level is given up, shows what the running events would take from the player, one group at a time.</summary>
public sealed class EventWarningService : Service<EventWarningService>
{
    readonly List<string> m_currentEvents = [];

    EventWarningSurface m_activeSurface;
    int m_nextGroupIndex;
    bool m_showing;

    [Authored] public EventWarningConfig Config { get; private set; } = new();

    /// <summary>The events of the group that is being shown.</summary>
    public IReadOnlyList<string> CurrentEvents => m_currentEvents;

    public static IEventAtStake? Find(string type) =>
        Services.OfType<IEventAtStake>().FirstOrDefault(each => each.WarningType == type);

    public static void CollectAtStake(EventWarningConfig config, EventWarningConfig.WarningGroup group, List<string> into)
    {
        into.Clear();
        into.AddRange(config.EventsOf(group).Distinct().Where(type => Find(type) is { IsAtStake: true } && config.IsContentReady(type))
            .Take(group.MaxShown >= 1 ? group.MaxShown : int.MaxValue));
    }

    public override void OnSceneLoad(Scene scene, SceneLoadMode mode) => ResetChain();

    /// <summary>False when no group is left: the caller goes on giving up.</summary>
    public bool TryShowNextShowableGroup(EventWarningSurface surface)
    {
        if (m_showing || UIController.Instance == null) return false;
        if (surface != m_activeSurface) ResetChain();
        (m_activeSurface, m_showing) = (surface, true);
        try
        {
            while (m_nextGroupIndex < Config.Groups.Count)
            {
                CollectAtStake(Config, Config.Groups[m_nextGroupIndex++], m_currentEvents);
                if (m_currentEvents.Count > 0 && UIController.Instance.TryShowEventWarning(surface)) return true;
            }

            ResetChain();
            return false;
        }
        finally { m_showing = false; }
    }

    /// <summary>Nothing is at stake any more, so the plain question takes the warning's place.</summary>
    public void EndWarning()
    {
        if (UIController.Instance != null && UIController.Instance.TryReplaceEventWarning(m_activeSurface)) ResetChain();
    }

    /// <summary>Whether that popup is the one that shows the warning.</summary>
    public bool IsShowingSurface(SceneObject? popup) =>
        popup != null && UIController.Instance != null && popup == UIController.Instance.EventWarningOf(m_activeSurface).Existing;

    /// <summary>The player plays on; the next warning is the first again.</summary>
    public void ResetChain()
    {
        m_nextGroupIndex = 0;
        m_currentEvents.Clear();
    }
}

/// <summary>The two ways of giving a level up.</summary>
public enum EventWarningSurface
{
    /// <summary>Declining more balls.</summary>
    Lose = 0,

    Quit = 1,
}
