using Core.Texts;
using Engine.Device;

namespace Core;

/// <summary>Requests a store review. The system decides whether it shows anything.</summary>
public sealed partial class UIController
{
    public const string ReviewRequestLevelsKey = "rate_us_show_levels";

    [Authored]
    int[] m_reviewRequestLevels = [12, 91, 151, 201, 311, 501, 751, 1001, 1251, 2001, 3001, 4001, 5001, 6001, 7001, 10001];

    string? m_reviewLevelsRaw;
    int[]? m_reviewLevelsRemote;

    /// <summary>The levels from the remote settings, if they parse; otherwise the authored ones.</summary>
    public int[] ReviewRequestLevels
    {
        get
        {
            string raw = Config.Get(ReviewRequestLevelsKey, "") ?? "";
            if (raw != m_reviewLevelsRaw)
            {
                (m_reviewLevelsRaw, m_reviewLevelsRemote) = (raw, LevelList.Parse(raw));
                if (m_reviewLevelsRemote == null && raw != "")
                {
                    Log.Warning(
                        $"[UIController] {ReviewRequestLevelsKey} '{raw}' is not a level list — using the built-in levels.");
                }
            }

            return m_reviewLevelsRemote ?? m_reviewRequestLevels;
        }
    }

    public void RequestReviewIfDue(int completedLevel)
    {
        if (completedLevel > 0 && ReviewRequestLevels.Contains(completedLevel)) RequestReview();
    }

    public void RequestReview() => Platform.Reviews?.Request(static _ => { });
}
