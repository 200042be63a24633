namespace Core.LiveOps;

/// <summary>What a feature's service says about the place of its menu button.</summary>
public interface ILiveOpsButtonPriority
{
    LiveOpsButtonId ButtonId { get; }

    /// <summary>The length of the feature's window, from <see cref="LiveOpsButtonPriority.Score(long, long)"/>.</summary>
    double CalculatePriorityScore();
}
