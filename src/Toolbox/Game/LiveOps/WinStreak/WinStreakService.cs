using Core.Gameplay;
using Core.Notifications;
using Core.UI;

namespace Core.LiveOps.WinStreak;

/// <summary>Counts wins in a row, and brings extra balls into every level while the row is full.</summary>
public sealed class WinStreakService : Service<WinStreakService>, ILevelListener
{
    /// <summary>The first player's level at which a win counts.</summary>
    const int FirstLevel = 36;

    [Authored] IntVariable m_winStreakCount = null!;

    public ScreenSlot RewardUI { get; } = new("features/win-streak/WinStreakReward", ScreenLayer.Overlays) { Blocks = false };

    public override void OnCreate() => LevelListeners.Add(this);

    void ILevelListener.OnLevelStarted(int level)
    {
        if (!WinStreakFeature.Enabled) m_winStreakCount.SetValue(0);
        else if (m_winStreakCount.Value >= WinStreakView.FullStreak) GiveMovesAsync().Forget();
    }

    void ILevelListener.OnLevelWon(LevelWin win)
    {
        if (!WinStreakFeature.Enabled || PlayerLevel.Value < FirstLevel) return;
        m_winStreakCount.Value = Math.Min(m_winStreakCount.Value + 1, WinStreakView.FullStreak);
    }

    void ILevelListener.OnLevelLost(FailCause cause) => m_winStreakCount.SetValue(0);

    /// <summary>The balls come when the level can be played.</summary>
    async Promise GiveMovesAsync()
    {
        string? before = CurrentAttempt.Id;
        await Promise.WaitUntil(() => CurrentAttempt.Id != before
            && LevelController.Instance is var level && level != null && level.State == AttemptState.Playing);
        if (RewardUI.Show()) await RewardUI.Get<WinStreakAnimator>()!.GiveMoveRewardWithAnim();
        RewardUI.Close();
    }
}
