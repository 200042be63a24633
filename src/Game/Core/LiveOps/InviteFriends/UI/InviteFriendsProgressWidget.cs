/*
 * Draws the progress bar and prize of a single step and plays their animations. SetStep puts
 * everything in place at once, while AnimateToAsync and PlayStepAdvanceAsync get there with tweens
 * and return when the time is up. ShowProgress does the drawing for all of them, and sets
 * Displayed and the text at the start of a fill, not at its end. Waits run on time rather than on
 * the tweens, so ScaleIconAsync compares m_version afterwards to learn whether it was interrupted.
 * Disabling the widget raises that number, stops the tweens and takes back the flying copies.
 */
using System.Numerics;
using Core.Economy;
using Core.UI;
using Engine.Drawing;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Feedbacks;

namespace Core.LiveOps.InviteFriends;

/// <summary>The bar of one step, with its prize at the end. It shows what the screen tells it, and knows no ladder.</summary>
public sealed partial class InviteFriendsProgressWidget : Component
{
    [Authored] Rect m_fillTransform = null!;
    [Authored] Text m_progressText = null!;
    [Authored] UIRewardItem m_rewardIcon = null!;
    [Authored] Tooltip? m_rewardTooltip;
    [Authored] TooltipTrigger m_rewardTooltipTrigger = null!;
    [Authored] Button m_userIconButton = null!;
    [Authored] bool m_showUserIcon = true;
    [Authored] Feedback? m_fillFeedback;

    /// <summary>By chest type.</summary>
    [Authored] List<Sprite> m_chestIcons = [];

    [Authored] float m_fillMaxWidth = 600, m_fillDuration = 0.4f;
    [Authored] float m_iconSwapScale = 0.4f, m_iconScaleDownDuration = 0.15f, m_iconScaleUpDuration = 0.15f;
    [Authored] float m_completePopScale = 1.4f, m_completePopDuration = 0.25f, m_completeSettleDuration = 0.12f;
    [Authored] JTEase m_fillEase = JTEase.OutQuad, m_completePopEase = JTEase.OutBack;
    [Authored] JTEase m_iconScaleDownEase = JTEase.InBack, m_iconScaleUpEase = JTEase.OutBack;

    IReadOnlyList<Reward> m_rewards = [];
    bool m_rewardIsBundle;
    /// <summary>
    /// Kept so that a new tween can kill the one before it; two at once would fight over the same
    /// size or scale.
    /// </summary>
    TweenHandle m_fillTween, m_popTween;

    /// <summary>Incremented when the widget is disabled, which stops pending waits.</summary>
    int m_version;

    public event Action? UserIconClicked;

    /// <summary>
    /// What the bar shows or is moving towards, from 0 to Target. The screen compares it with a
    /// step's progress to decide whether to fill.
    /// </summary>
    public int Displayed { get; private set; }

    /// <summary>
    /// At least 1, since ShowProgress divides by it.
    /// </summary>
    public int Target { get; private set; } = 1;

    public Vector3 RewardWorldPosition => m_rewardIcon.Owner.Position;

    public override void OnCreate()
    {
        m_userIconButton.Owner.SetActive(m_showUserIcon);
        m_userIconButton.Clicked.Add(() => UserIconClicked?.Invoke());
    }

    public override void OnDisable()
    {
        // Raised before the rest, so that a wait ending later sees a changed number and leaves the
        // icon alone.
        m_version++;
        StopMotion();
        HideRewardTooltip();
        ReturnCopies();
    }

    public void SetUserIconInteractable(bool interactable) => m_userIconButton.Interactable = interactable;

    public void HideRewardTooltip()
    {
        if (m_rewardTooltip != null) m_rewardTooltip.Hide();
    }

    public void SetStep(InviteFriendsService.StepView step, int achieved, bool complete)
    {
        (Target, m_rewards) = (Math.Max(1, step.Target), step.Rewards);
        // Also resets the icon's scale to one, so a caller that wants another scale has to set it
        // after SetStep.
        StopMotion();
        ShowProgress(achieved, 0);
        RefreshRewardIcon(step.ChestType);
        m_rewardIcon.SetTick(complete, animate: false);
    }

    public Promise AnimateToAsync(int achieved)
    {
        m_fillFeedback?.Play();
        ShowProgress(achieved, m_fillDuration);
        // The wait takes the full duration even if the widget is inactive and the bar jumped.
        return Promise.Wait(m_fillDuration);
    }

    /// <summary>The bar runs empty while the prize shrinks, and the next prize grows in its place.</summary>
    public async Promise PlayStepAdvanceAsync(InviteFriendsService.StepView next)
    {
        // Set before the bar is emptied, so the text already counts towards the next step, such as
        // 0/5.
        Target = Math.Max(1, next.Target);
        ShowProgress(0, m_iconScaleDownDuration);
        // If interrupted here, the next step's prize isn't set; opening the screen again calls
        // SetStep afresh.
        if (!await ScaleIconAsync(m_iconSwapScale, m_iconScaleDownDuration, m_iconScaleDownEase)) return;
        SetStep(next, 0, complete: false);
        // SetStep has put the scale back to one, and the new prize has to grow from the small
        // size.
        m_rewardIcon.Owner.LocalScale = new Vector3(m_iconSwapScale);
        await ScaleIconAsync(1, m_iconScaleUpDuration, m_iconScaleUpEase);
    }

    public async Promise PlayCompletePopAsync()
    {
        m_rewardIcon.Owner.LocalScale = Vector3.One;
        if (await ScaleIconAsync(m_completePopScale, m_completePopDuration, m_completePopEase))
            await ScaleIconAsync(1, m_completeSettleDuration, JTEase.OutQuad);
    }

    /// <returns>False if the widget was switched off.</returns>
    async Promise<bool> ScaleIconAsync(float scale, float duration, JTEase ease)
    {
        if (!Owner.IsActive) return false;
        // PlayClaimAsync raises the number too, so a claim that starts during the wait also gives
        // false.
        int version = m_version;
        m_popTween.Kill();
        m_popTween = m_rewardIcon.Owner.JTScale(new Vector3(scale), duration, ease);
        await Promise.Wait(duration);
        return version == m_version;
    }

    void StopMotion()
    {
        m_fillTween.Kill();
        m_popTween.Kill();
        m_rewardIcon.Owner.LocalScale = Vector3.One;
    }

    void ShowProgress(int achieved, float duration)
    {
        // Progress past the target is cut: 7 of 5 reads 5/5.
        Displayed = Math.Clamp(achieved, 0, Target);
        m_progressText.Value = $"{Displayed}/{Target}";
        // The width is a float, so multiplying first avoids integer division: 600 * 3 / 5 gives
        // 360.
        var size = m_fillTransform.SizeDelta with { X = m_fillMaxWidth * Displayed / Target };
        // Killed even when the size is set directly, or a running tween would overwrite it.
        m_fillTween.Kill();
        if (duration > 0 && Owner.IsActive) m_fillTween = m_fillTransform.JTSizeDelta(size, duration, m_fillEase);
        else m_fillTransform.SizeDelta = size;
    }

    void RefreshRewardIcon(int chestType)
    {
        HideRewardTooltip();
        // A type outside the list gives null, and the first reward's own icon is used instead.
        var chest = m_chestIcons.ElementAtOrDefault(chestType);
        // A chest hides its contents, so a single reward inside already counts as a bundle.
        // Without a chest it takes two.
        m_rewardIsBundle = m_rewards.Count > (chest != null ? 0 : 1);
        m_rewardTooltipTrigger.Enabled = m_rewardTooltipTrigger.Button.Enabled = m_rewardIsBundle;
        // A single visible reward explains itself, so the tooltip gets no list then.
        m_rewardTooltipTrigger.Bind(m_rewardTooltip, m_rewardIsBundle ? m_rewards : null);
        m_rewardIcon.Owner.SetActive(m_rewards.Count > 0);
        if (chest != null) m_rewardIcon.SetIcon(chest);
        else if (m_rewards.Count > 0) m_rewardIcon.SetData(m_rewards[0]);
    }
}
