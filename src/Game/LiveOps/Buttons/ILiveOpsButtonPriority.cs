namespace Core.LiveOps;

/// <summary>Implemented by a feature's service to rank its menu button.</summary>
public interface ILiveOpsButtonPriority
{
    LiveOpsButtonId ButtonId { get; }

    /// <summary>The length of the feature's window, from <see cref="LiveOpsButtonPriority.Score(long, long)"/>.</summary>
    double CalculatePriorityScore();
}
