using Core.Economy;
using Core.UI;

namespace Core.LiveOps;

/// <summary>All that a results popup needs for one showing. Claiming and closing each take effect only once.</summary>
public sealed class ResultsShowing(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed)
{
    bool m_isClaimed, m_isClosed;

    public IReadOnlyList<Reward> Rewards => rewards;

    /// <summary>What the feature says about this showing: its kind, or a message for the player.</summary>
    public string? Detail { get; init; }

    /// <summary>Null while the menu's Play button can't be seen.</summary>
    public SceneObject? BoosterTarget { get; init; }

    /// <summary>Null while the lives counter can't be seen.</summary>
    public SceneObject? LivesTarget { get; init; }

    public RewardFlyConfig? BoosterFlyConfig { get; init; }

    public RewardFlyConfig? LivesFlyConfig { get; init; }

    /// <summary>Keeps the coins out of all counters, if they were paid before they are shown.</summary>
    public CoinHold? HeldCoins { get; set; }

    /// <summary>Pays the rewards. If that throws it is logged, so that the popup can still close.</summary>
    public void Claim() => RunOnce(ref m_isClaimed, onClaim);

    public void Closed()
    {
        HeldCoins?.Dispose();
        RunOnce(ref m_isClosed, onClosed);
    }

    static void RunOnce(ref bool hasRun, Action? callback)
    {
        if (hasRun) return;
        hasRun = true;
        if (callback != null) Log.Guard(callback);
    }
}
