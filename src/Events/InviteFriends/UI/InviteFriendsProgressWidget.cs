/*
 * Draws one step of the invitation ladder as a bar, a count and a prize icon, and plays its
 * motion: filling, swapping to the next step, popping, and sending up copies of the rewards.
 * SetStep stores the target and rewards that later calls work with, so it comes before the
 * animations. ShowProgress sets the bar, the label and Displayed, which the screen reads back to
 * decide what is left to animate. The icon and claim animations remember m_version and give up
 * once it has changed, and m_flyingCopies holds the rented copies so that OnDisable can return
 * them.
 */
using System.Numerics;
using Core.Economy;
using Core.UI;
using Engine.Drawing;
using Engine.Maths;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Feedbacks;

namespace Core.LiveOps.InviteFriends;

/// <summary>The bar of one step, with its prize at the end. It shows what the screen tells it, and knows no ladder.</summary>
public sealed class InviteFriendsProgressWidget : Component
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
    [Authored] PoolObject m_animatedRewardItemPrefab = null!;
    [Authored] RewardItemAnimationConfig m_rewardAnimConfig = null!;

    /// <summary>The copies' parent; the fan stays within it.</summary>
    [Authored] Rect m_rewardAnimRoot = null!;

    [Authored] float m_delayBetweenRewards = 0.08f, m_claimHoldDuration = 0.6f;
    [Authored] float m_bundleItemScale = 0.6f, m_bundleSpreadDuration = 0.3f;
    [Authored] JTEase m_bundleSpreadEase = JTEase.OutQuad;

    /// <summary>In multiples of the height of a copy's icon.</summary>
    [Authored] float m_bundleItemSpacing = 0.8f, m_bundleItemJitter, m_bundleEdgeMargin = 0.25f;

    /// <summary>More copies than this move closer together.</summary>
    [Authored] int m_bundleMaxFanCount = 3;

    /// <summary>
    /// Rented copies still in flight. Whichever code takes a copy off this list returns it to the
    /// pool, so no copy goes back twice.
    /// </summary>
    readonly List<PoolObject> m_flyingCopies = [];
    IReadOnlyList<Reward> m_rewards = [];
    /// <summary>
    /// Set by RefreshRewardIcon; it turns on the tooltip and makes the copies smaller and spread in
    /// a fan.
    /// </summary>
    bool m_rewardIsBundle;
    TweenHandle m_fillTween, m_popTween;

    /// <summary>Incremented when the widget is disabled, which stops pending waits.</summary>
    int m_version;

    public event Action? UserIconClicked;

    /// <summary>
    /// Set when a fill starts, not when it ends, so during the animation it already holds the final
    /// value, from 0 to Target.
    /// </summary>
    public int Displayed { get; private set; }

    /// <summary>
    /// At least 1, because ShowProgress divides by it.
    /// </summary>
    public int Target { get; private set; } = 1;

    public Vector3 RewardWorldPosition => m_rewardIcon.Owner.Position;

    /// <summary>
    /// The place of a copy in spacings from the prize: 0, 1, -1, 2 and so on, squeezed into the width of the fan.
    /// </summary>
    public static float GetFanSlot(int index, int copies, int fan)
    {
        float slot = (index + 1) / 2 * (index % 2 == 1 ? 1 : -1);
        if (copies <= fan) return slot;
        // An even number of copies has no middle one, so they start half a spacing out: 0.5, -0.5,
        // 1.5, -1.5.
        if (copies % 2 == 0) slot = (index / 2 + 0.5f) * (index % 2 == 0 ? 1 : -1);
        int high = fan / 2, low = -((fan - 1) / 2);
        // With 5 copies and a fan of 3, the slots 0, 1, -1, 2, -2 become 0, 0.5, -0.5, 1, -1. A
        // fan of 2 spans 0 to 1, so its centre of 0.5 is added. The divisor is at least 1 as long
        // as fan is, since copies exceeds fan here.
        return slot * (high - low) / (copies - 1) + (high + low) / 2f;
    }

    public override void OnCreate()
    {
        m_userIconButton.Owner.SetActive(m_showUserIcon);
        // The lambda reads the event at the click, so handlers added after OnCreate are reached
        // too.
        m_userIconButton.Clicked.Add(() => Listeners.Notify(UserIconClicked));
    }

    public override void OnDisable()
    {
        // Raised first, so that launch loops and waits that resume later see the change and start
        // nothing new.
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

    /// <summary>
    /// Shows a step at once, without animation. Target is assigned first because ShowProgress
    /// clamps and divides by it, and the rewards because RefreshRewardIcon reads them.
    /// </summary>
    public void SetStep(InviteFriendsService.StepView step, int achieved, bool complete)
    {
        (Target, m_rewards) = (Math.Max(1, step.Target), step.Rewards);
        StopMotion();
        ShowProgress(achieved, 0);
        RefreshRewardIcon(step.ChestType);
        m_rewardIcon.SetTick(complete, animate: false);
    }

    /// <summary>
    /// The wait lasts the full fill time even if the widget is inactive and the bar has jumped to
    /// its end.
    /// </summary>
    public Promise AnimateToAsync(int achieved)
    {
        m_fillFeedback?.Play();
        ShowProgress(achieved, m_fillDuration);
        return Promise.Wait(m_fillDuration);
    }

    /// <summary>The bar runs empty while the prize shrinks, and the next prize grows in its place.</summary>
    public async Promise PlayStepAdvanceAsync(InviteFriendsService.StepView next)
    {
        // The new target is set before the bar empties, so the label reads 0 of the next target
        // while the old prize is still shrinking.
        Target = Math.Max(1, next.Target);
        ShowProgress(0, m_iconScaleDownDuration);
        if (!await ScaleIconAsync(m_iconSwapScale, m_iconScaleDownDuration, m_iconScaleDownEase)) return;
        SetStep(next, 0, complete: false);
        // SetStep has put the icon back to full size through StopMotion; it must be small again
        // for the next prize to grow.
        m_rewardIcon.Owner.LocalScale = new Vector3(m_iconSwapScale);
        await ScaleIconAsync(1, m_iconScaleUpDuration, m_iconScaleUpEase);
    }

    public async Promise PlayCompletePopAsync()
    {
        m_rewardIcon.Owner.LocalScale = Vector3.One;
        if (await ScaleIconAsync(m_completePopScale, m_completePopDuration, m_completePopEase))
            await ScaleIconAsync(1, m_completeSettleDuration, JTEase.OutQuad);
    }

    /// <summary>
    /// Launches the copies of the current rewards. With waitForCopies it ends when the last copy
    /// has landed or the widget is disabled; otherwise it ends after m_claimHoldDuration while
    /// copies may still be flying.
    /// </summary>
    public async Promise PlayClaimAsync(bool waitForCopies)
    {
        if (!Owner.IsActive) return;
        // A new version also ends the launch loop of an earlier claim and makes a pending
        // ScaleIconAsync return false.
        int version = ++m_version;
        if (!waitForCopies)
        {
            LaunchRewardCopiesAsync(version).Forget();
            await Promise.Wait(m_claimHoldDuration);
            return;
        }

        await LaunchRewardCopiesAsync(version);
        while (version == m_version && m_flyingCopies.Count > 0) await Promise.NextFrame();
    }

    /// <returns>False if the widget was switched off.</returns>
    async Promise<bool> ScaleIconAsync(float scale, float duration, JTEase ease)
    {
        if (!Owner.IsActive) return false;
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
        Displayed = Math.Clamp(achieved, 0, Target);
        m_progressText.Value = $"{Displayed}/{Target}";
        // The float width is multiplied first, which avoids integer division: 600 * 2 / 5 gives
        // 240.
        var size = m_fillTransform.SizeDelta with { X = m_fillMaxWidth * Displayed / Target };
        m_fillTween.Kill();
        if (duration > 0 && Owner.IsActive) m_fillTween = m_fillTransform.JTSizeDelta(size, duration, m_fillEase);
        else m_fillTransform.SizeDelta = size;
    }

    void RefreshRewardIcon(int chestType)
    {
        HideRewardTooltip();
        // A chest type outside the list gives null, and the first reward's own picture is used
        // instead.
        var chest = m_chestIcons.ElementAtOrDefault(chestType);
        // Under a chest a single reward already counts as a bundle, since the chest hides what it
        // is; without one it takes two.
        m_rewardIsBundle = m_rewards.Count > (chest != null ? 0 : 1);
        m_rewardTooltipTrigger.Enabled = m_rewardTooltipTrigger.Button.Enabled = m_rewardIsBundle;
        m_rewardTooltipTrigger.Bind(m_rewardTooltip, m_rewardIsBundle ? m_rewards : null);
        m_rewardIcon.Owner.SetActive(m_rewards.Count > 0);
        if (chest != null) m_rewardIcon.SetIcon(chest);
        else if (m_rewards.Count > 0) m_rewardIcon.SetData(m_rewards[0]);
    }

    /// <summary>Copies of the rewards rise from the prize, those of a bundle in a fan.</summary>
    async Promise LaunchRewardCopiesAsync(int version)
    {
        var rewards = m_rewards.Where(static reward => reward.Amount > 0).ToList();
        var root = m_rewardAnimRoot.Owner;
        // World position and height are converted to the root's units, in which the holders are
        // placed and scaled.
        var origin = (m_rewardIcon.IconWorldCenter - root.Position) / root.LossyScale.X;
        float height = m_rewardIcon.IconWorldHeight / root.LossyScale.Y * (m_rewardIsBundle ? m_bundleItemScale : 1);
        int fan = Math.Max(1, m_bundleMaxFanCount);
        // Copies beyond the fan are squeezed into its width, so the fan's size is enough to
        // measure the space needed.
        float shift = GetFanShift(origin.X, Math.Min(rewards.Count, fan), height);
        for (int i = 0; i < rewards.Count && version == m_version; i++)
        {
            // A random value from 0 to 1 becomes a jitter of up to m_bundleItemJitter either way,
            // which GetFanShift allows for in its pad.
            float jitter = m_bundleItemJitter * (2 * Rng.Shared.Value - 1);
            float offset = m_rewardIsBundle
                ? shift + (GetFanSlot(i, rewards.Count, fan) * m_bundleItemSpacing + jitter) * height
                : 0;
            SpawnAndAnimateCopyAsync(origin, rewards[i], height, offset).Forget();
            if (i < rewards.Count - 1) await Promise.Wait(m_delayBetweenRewards);
        }
    }

    /// <summary>How far the whole fan has to move to stay within the root.</summary>
    float GetFanShift(float x, int copies, float height)
    {
        if (copies < 2) return 0;
        // The pad is half an icon plus jitter and margin. With x 250, height 100, edge 300, 3
        // copies, spacing 0.8, margin 0.25 and no jitter, right is 250 + 100 * 1.55 = 405, so the
        // fan moves by -105.
        float pad = 0.5f + m_bundleItemJitter + m_bundleEdgeMargin, edge = m_rewardAnimRoot.Width / 2;
        float right = x + height * (pad + m_bundleItemSpacing * (copies / 2));
        float left = x - height * (pad + m_bundleItemSpacing * ((copies - 1) / 2));
        // If the fan is too wide for both sides, the right edge wins.
        return right > edge ? edge - right : MathF.Max(0, -edge - left);
    }

    /// <summary>A holder scales and spreads the copy, whose own animation moves it.</summary>
    async Promise SpawnAndAnimateCopyAsync(Vector3 origin, Reward reward, float height, float offset)
    {
        var holder = new SceneObject("RewardCopyHolder");
        holder.Add<Rect>();
        holder.SetParent(m_rewardAnimRoot.Owner, keepWorldPlace: false);
        var copy = PrefabPool.Rent(m_animatedRewardItemPrefab);
        m_flyingCopies.Add(copy);
        try
        {
            var tile = copy.Get<UIRewardItem>()!;
            tile.Owner.SetParent(holder, keepWorldPlace: false);
            (tile.Owner.LocalPosition, tile.Owner.LocalScale) = (Vector3.Zero, Vector3.One);
            // The tile needs its data before its icon height is used for the holder's scale, which
            // brings the icon to the requested height.
            tile.SetData(reward);
            (holder.LocalPosition, holder.LocalScale) = (origin, new Vector3(height / tile.IconRectHeight));
            _ = holder.JTLocalMoveX(origin.X + offset, m_bundleSpreadDuration, m_bundleSpreadEase);
            await tile.PlayRewardAnimationAsync(m_rewardAnimConfig);
        }
        finally
        {
            // Remove fails if ReturnCopies has already taken the copy. The copy goes back before
            // its holder is destroyed.
            if (m_flyingCopies.Remove(copy)) PrefabPool.TryReturnInstance(copy);
            if (holder != null) holder.Destroy();
        }
    }

    void ReturnCopies()
    {
        // The list is emptied before the copies go back, so the cleanup in
        // SpawnAndAnimateCopyAsync finds nothing to return again.
        PoolObject[] copies = [.. m_flyingCopies];
        m_flyingCopies.Clear();
        foreach (var copy in copies) PrefabPool.TryReturnInstance(copy);
    }
}
