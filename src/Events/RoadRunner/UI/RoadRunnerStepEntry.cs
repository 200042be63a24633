using System.Numerics;
using Core.Economy;
using Core.Texts;
using Core.UI;
using Engine.Drawing;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.RoadRunner;

/// <summary>One floor of the lighthouse: its bar, and its chest in a window that lights up when the floor is reached.</summary>
public sealed class RoadRunnerStepEntry : Component
{
    readonly List<TweenHandle> m_floating = [];

    [Authored] Image m_wall = null!;
    [Authored] List<Sprite> m_walls = [];
    [Authored] Image m_borderImage = null!;
    [Authored] Sprite m_midBorderFrame = null!, m_topBorderFrame = null!;
    [Authored] Text m_floorText = null!;
    [Authored] RoadRunnerProgressSegments m_bar = null!;
    [Authored] Rect m_currentCountIndicator = null!;
    [Authored] Text m_currentCountText = null!;
    [Authored] SceneObject m_light = null!, m_claimButton = null!, m_claimedIcon = null!;
    [Authored] Image m_rewardChest = null!;
    [Authored] RoadRunnerChests m_chests = null!;
    [Authored] TooltipTrigger m_tooltipTrigger = null!;
    [Authored] RewardHitFeedback m_claimHit = null!;
    [Authored] Feedback? m_claimFeedback;
    [Authored] SceneObject m_floatingReward = null!;
    [Authored] float m_fillTweenDuration = 0.35f;
    [Authored] JTEase m_fillTweenEase = JTEase.OutQuad, m_rewardFloatEase = JTEase.OutQuad;
    [Authored] float m_rewardFloatStagger = 0.2f, m_rewardFloatRise = 120, m_rewardFloatXOffset = 40;
    [Authored] float m_rewardFloatFadeIn = 0.25f, m_rewardFloatHold = 0.1f, m_rewardFloatFadeOut = 0.35f;

    RoadRunnerLadder m_ladder;
    int m_index;
    float m_shownFill;
    bool m_wasClaimed;

    static RoadRunnerEventController Run => RoadRunnerEventController.Instance;

    List<Reward> Rewards => m_ladder.RewardsAt(m_index).FindAll(static reward => reward.Amount != 0);

    /// <param name="fillFrom">The bar grows from there to the player's present place.</param>
    public void Bind(RoadRunnerLadder ladder, int index, Tooltip tooltip, RoadRunnerProgress fillFrom)
    {
        (m_ladder, m_index, m_wasClaimed, m_shownFill) = (ladder, index, Run.IsStepClaimed(index), ladder.FillOf(index, fillFrom));
        m_wall.Sprite = m_walls[index % m_walls.Count];
        m_borderImage.Sprite = index == ladder.StepCount - 1 ? m_topBorderFrame : m_midBorderFrame;
        m_floorText.Value = Loc.Get("road_runner.floor", ("n", index + 1));
        m_tooltipTrigger.Bind(tooltip, Rewards);
        m_bar.Rebuild(ladder, index, segments: ladder.RequiredAt(index));
        m_bar.SetFill(m_shownFill);
    }

    public void Refresh()
    {
        var (ladder, at) = (m_ladder, Run.Progress);
        bool isClaimed = Run.IsStepClaimed(m_index), isClaimable = !isClaimed && Run.IsStepClaimable(m_index);
        bool isReached = isClaimed || isClaimable || m_index < at.Step;
        float fill = ladder.FillOf(m_index, at);
        if (fill != m_shownFill) m_bar.FillTo(m_shownFill = fill, m_fillTweenDuration, m_fillTweenEase);
        m_bar.ShowReached(isReached, isClaimed);
        m_light.SetActive(isReached);
        m_claimButton.SetActive(isClaimable);
        m_claimedIcon.SetActive(isClaimed);
        m_rewardChest.Sprite = m_chests.Of(ladder.Steps[m_index].Chest, isClaimed);
        m_tooltipTrigger.Button.Interactable = !isClaimed;

        m_currentCountIndicator.Owner.SetActive(m_index == at.Step);
        m_currentCountIndicator.AnchoredPosition = m_currentCountIndicator.AnchoredPosition with { Y = m_bar.Height * fill };
        m_currentCountText.Value = $"{ladder.ToRunningTotal(at)}";

        if (isClaimed && !m_wasClaimed) PlayClaimAsync(Rewards).Forget();
        m_wasClaimed = isClaimed;
    }

    public override void OnDisable()
    {
        foreach (var tween in m_floating.ToArray()) tween.Kill();
        m_floating.Clear();
    }

    [Callable]
    public void OnClaimClicked() => Run.ClaimStep(m_index);

    async Promise PlayClaimAsync(List<Reward> rewards)
    {
        m_claimHit.PlayHit();
        m_claimFeedback?.Play();
        foreach (var (index, reward) in rewards.Index())
        {
            if (index > 0) await Promise.Wait(m_rewardFloatStagger);
            if (this == null) return;
            float x = rewards.Count < 2 ? 0 : index % 2 == 0 ? -m_rewardFloatXOffset : m_rewardFloatXOffset;
            FloatAsync(reward, x).Forget();
        }
    }

    async Promise FloatAsync(Reward reward, float x)
    {
        var tile = m_floatingReward.Clone(Owner).Get<UIRewardItem>()!;
        var (rect, group) = (tile.Get<Rect>()!, tile.Owner.GetOrAdd<CanvasGroup>());
        tile.SetData(reward);
        rect.AnchoredPosition = m_rewardChest.Rect.AnchoredPosition + new Vector2(x, 0);
        (group.Alpha, group.BlocksTouches) = (0, false);
        float shown = m_rewardFloatFadeIn + m_rewardFloatHold;
        float top = rect.AnchoredPosition.Y + m_rewardFloatRise;
        var rise = rect.JTAnchoredPosY(top, shown + m_rewardFloatFadeOut, m_rewardFloatEase);
        m_floating.AddRange(rise, group.JTAlpha(1, m_rewardFloatFadeIn, m_rewardFloatEase));

        await Promise.Wait(shown);
        if (tile == null) return;
        m_floating.Add(group.JTAlpha(0, m_rewardFloatFadeOut, m_rewardFloatEase));
        await m_floating[^1];
        rise.Kill();
        if (tile != null) tile.Owner.Destroy();
    }
}
