namespace Core.Gameplay.UI;

/// <summary>The price climbs with every continue of an attempt, the number of balls with the failures at this level.</summary>
public sealed partial class AddMovesPopup
{
    const int FallbackPrice = 900;
    const int FallbackMoveCount = 5;

    /// <summary>For the first, second and every later continue of an attempt.</summary>
    [Authored] List<int> m_playOnPrices = [900, 1900, 3900];

    /// <summary>One for each tier.</summary>
    [Authored] List<int> m_addMoveCounts = [5, 10, 15, 20, 25, 30];

    /// <summary>The failure from which each tier applies; without any, every failure is a tier.</summary>
    [Authored] List<int> m_tierFirstFail = [1, 4, 8];

    /// <summary>The number of balls when there are no tiers.</summary>
    [Authored] IntVariable? m_failAddMoveCount;

    [Authored] IntVariable? m_currentLevelFailCount;

    static int? PlayOnsThisAttempt => LevelController.Instance != null ? LevelController.Instance.AddMovesUsedThisAttempt : null;

    /// <summary>Failures at this level before this attempt.</summary>
    int? FailsOnThisLevel => m_currentLevelFailCount != null ? m_currentLevelFailCount.Value : null;

    public int GetCurrentPrice() =>
        m_playOnPrices.Count > 0 ? m_playOnPrices[Math.Min(PlayOnsThisAttempt ?? 0, m_playOnPrices.Count - 1)] : FallbackPrice;

    public int GetAddMoveCount()
    {
        if (m_addMoveCounts.Count > 0) return m_addMoveCounts[MoveTierIndex(m_addMoveCounts.Count)];
        return m_failAddMoveCount != null ? m_failAddMoveCount.Value : FallbackMoveCount;
    }

    /// <param name="stepCount">The length of the list that the index is for.</param>
    int MoveTierIndex(int stepCount) => Math.Max(Math.Min(TierIndexForFail((FailsOnThisLevel ?? 0) + 1), stepCount - 1), 0);

    int TierIndexForFail(int failNumber) =>
        m_tierFirstFail.Count > 0 ? Math.Max(m_tierFirstFail.FindLastIndex(first => failNumber >= first), 0) : failNumber - 1;
}
