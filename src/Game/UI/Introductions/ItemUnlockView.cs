using Core.Gameplay;
using Core.Texts;
using Engine.Content;
using Engine.UI;

namespace Core.UI;

/// <summary>
/// Shows the progress towards the next new kind of toy. After the last one it shows the coins that every few levels bring.
/// </summary>
public sealed class ItemUnlockView : Component
{
    readonly TemplateHolder m_icon = new(), m_effect = new();

    [Authored] ObstacleTutorialConfig? m_tutorialConfig;
    [Authored] LevelRewardConfig m_rewardConfig = null!;
    [Authored] SizeDeltaProgressBar? m_progressBar;
    [Authored] Text? m_progressText;

    /// <summary>A line whose "number" is how many levels are still to be played.</summary>
    [Authored] LocalizedText? m_localizeStringEvent;

    [Authored] string m_remainingKey = "item_unlock.remaining";
    [Authored] string m_reachedKey = "item_unlock.reached";
    [Authored] string m_paidKey = "item_unlock.paid";
    [Authored] SceneObject? m_iconAnchor;
    [Authored] SceneObject? m_unlockEffectAnchor;
    [Authored] TemplateReference? m_defaultUnlockEffect;
    [Authored] int m_effectFrameDelay = 5;
    [Authored] SceneObject? m_unlockObject;
    [Authored] SceneObject? m_progressDescText;
    [Authored] SceneObject? m_rewardObject;
    [Authored] SceneObject? m_rewardText;
    [Authored] Text? m_rewardCountText;

    int m_effectRunId;

    public void UpdateItemUnlockProgress()
    {
        if (m_tutorialConfig == null) return;
        var entries = m_tutorialConfig.Entries.Where(static e => !e.HideFromUnlockProgress).OrderBy(static e => e.Level).ToList();
        if (entries.Count == 0) return;

        int level = PlayerLevel.Value;
        int index = entries.FindIndex(entry => entry.Level >= level);
        if (index < 0) UpdatePostUnlockRewardProgress(level, entries[^1].Level);
        else ShowWayTo(entries[index], level, index > 0 ? entries[index - 1].Level : 1);
    }

    void ShowWayTo(ObstacleTutorialConfig.Entry next, int level, int previous)
    {
        int length = next.Level - previous;
        Present(asReward: false);
        m_icon.Show(next.ProgressIcon ?? next.Icon, m_iconAnchor);
        ApplyProgress(Math.Clamp(level - previous, 0, Math.Max(length, 0)), length);
        SetUnlockEffect(next.ProgressEffect ?? next.Effect, active: next.Level == level);
        ShowRemaining(next.Level - level, m_reachedKey);
    }

    void UpdatePostUnlockRewardProgress(int currentLevel, int lastUnlockedLevel)
    {
        var reward = m_rewardConfig.PostUnlockReward;
        int interval = Math.Max(1, reward.Interval);
        int remainder = (currentLevel - lastUnlockedLevel) % interval;
        int done = remainder == 0 ? interval : remainder;
        Present(asReward: true, reward.Amount);
        m_icon.Show(null, m_iconAnchor);
        ApplyProgress(done, interval);
        SetUnlockEffect(null, active: remainder == 0);
        ShowRemaining(interval - done, m_paidKey);
    }

    void Present(bool asReward, long amount = 0)
    {
        m_unlockObject.SetActiveIfPresent(!asReward);
        m_progressDescText.SetActiveIfPresent(!asReward);
        m_rewardObject.SetActiveIfPresent(asReward);
        m_rewardText.SetActiveIfPresent(asReward);
        if (m_rewardCountText == null) return;
        m_rewardCountText.Owner.SetActive(asReward);
        m_rewardCountText.Value = NumberFormat.Grouped(amount);
    }

    void ApplyProgress(int numerator, int denominator)
    {
        float progress = denominator < 1 ? 1 : (float)numerator / denominator;
        if (m_progressBar != null)
        {
            m_progressBar.SetMaxProgress(denominator);
            m_progressBar.SetProgress(progress, numerator, animated: progress >= m_progressBar.Progress);
        }

        if (m_progressText != null) m_progressText.Value = $"{numerator}/{denominator}";
    }

    void ShowRemaining(int levels, string keyForNone)
    {
        if (m_localizeStringEvent == null) return;
        m_localizeStringEvent.Key = levels == 0 ? keyForNone : m_remainingKey;
        m_localizeStringEvent.SetVariable("number", levels);
    }

    void SetUnlockEffect(TemplateReference? effect, bool active)
    {
        int runId = ++m_effectRunId;
        m_effect.Hide();
        if (active) ActivateUnlockEffectAsync(effect ?? m_defaultUnlockEffect, runId).Forget();
    }

    async Promise ActivateUnlockEffectAsync(TemplateReference? source, int runId)
    {
        for (int i = 0; i < m_effectFrameDelay; i++)
        {
            await Promise.NextFrame();
            if (this == null || !IsActiveAndEnabled || runId != m_effectRunId) return;
        }

        m_effect.Show(source, m_unlockEffectAnchor);
    }
}
