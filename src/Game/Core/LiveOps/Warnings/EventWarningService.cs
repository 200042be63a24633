namespace Core.LiveOps;

/// <summary>Before a level is given up, shows what the running events would take from the player.</summary>
public sealed class EventWarningService : Service<EventWarningService>
{
    /// <summary>The events of the group that is being shown.</summary>
    public IReadOnlyList<EventWarningConfig.EventType> CurrentEvents => [];

    /// <summary>False when no group is left: the caller goes on giving up.</summary>
    public bool TryShowNextShowableGroup(EventWarningSurface surface) => false;

    /// <summary>Whether that popup is the one that shows the warning.</summary>
    public bool IsShowingSurface(SceneObject? popup) => false;

    /// <summary>The player plays on; the next warning is the first again.</summary>
    public void ResetChain() { }
}
