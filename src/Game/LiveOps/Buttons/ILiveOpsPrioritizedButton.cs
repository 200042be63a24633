namespace Core.LiveOps;

/// <summary>A menu button that its column keeps in order.</summary>
public interface ILiveOpsPrioritizedButton
{
    ILiveOpsButtonPriority? PrioritySource { get; }
}
