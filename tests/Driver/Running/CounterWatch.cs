using Core;
using Core.LiveOps.DailyReward;
using Core.UI;
using DorvoBrumo.Backend.Save;

namespace Driver;

/// <summary>
/// Reports a coin counter that falls although nothing was spent: it has counted coins before they were shown to the player.
/// </summary>
sealed class CounterWatch
{
    readonly ProblemList m_problems;
    int m_balance, m_spent;
    int? m_shown;
    bool m_isMenu;

    CounterWatch(ProblemList problems) => m_problems = problems;

    /// <summary>The first card's coins count while the second may be turned, and are then set back, to be shown with that one's.</summary>
    static bool IsSecondCardBought => DailyRewardEventService.HasInstance && DailyRewardEventService.Instance.HasBonusPick
        && DailyRewardEventService.Instance.HasPendingRevealRewards;

    public static void Connect(Session session) => session.FrameRan += new CounterWatch(session.Problems).Look;

    void Look()
    {
        // A level also counts what only the menu can reveal.
        bool wasMenu = m_isMenu;
        m_isMenu = UIController.Instance != null && UIController.Instance.MainUI.IsActive;
        if (m_isMenu != wasMenu) m_shown = null;

        // While another save comes, a picture of the old menu covers the counter.
        var counter = IsSecondCardBought ? null : CoinView.Seen;
        if (counter == null || LoadingScreen.CoversAll || PlayerSaveService.IsMirroring
            || !int.TryParse(string.Concat(counter.Label.Value.Where(char.IsDigit)), out int shown))
        {
            m_shown = null;
            return;
        }

        int balance = counter.CoinValue;
        if (m_shown is not { } before) (m_balance, m_spent) = (balance, 0);
        else
        {
            m_spent += Math.Max(0, m_balance - balance);
            if (before - shown > m_spent) m_problems.Add($"the coin counter fell from {before} to {shown} though nothing was spent");
            m_spent = shown == balance ? 0 : Math.Max(0, m_spent - Math.Max(0, before - shown));
        }

        (m_shown, m_balance) = (shown, balance);
    }
}
