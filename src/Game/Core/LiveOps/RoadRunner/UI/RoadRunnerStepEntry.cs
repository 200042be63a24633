using System.Numerics;
using Core.Economy;
using Core.Texts;
using Core.UI;
using Engine.Drawing;
using Engine.UI;
using Foundation.Feedbacks;
using Foundation.Tweening;

namespace Core.LiveOps.RoadRunner;

/// <summary>One floor of the lighthouse: its bar, and its chest in a window that lights up when the floor is reached.</summary>
public sealed class RoadRunnerStepEntry : Component
{
    readonly List<TweenHandle> m_floatTweens = [];

    [Authored] Image m_wall = null!;
    [Authored] List<Sprite> m_walls = [];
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
    [Authored] float m_rewardFloatStagger = 0.2f, m_rewardFloatRise = 170, m_rewardFloatXOffset = 90;
    [Authored] float m_rewardFloatHold = 1.1f, m_rewardFloatFadeOut = 0.35f;

    int m_index;
    bool m_wasClaimed;

    static RoadRunnerEventController Run => RoadRunnerEventController.Instance;

    public override void OnDisable() => m_floatTweens.ForEach(static tween => tween.Kill());

    /// <param name="fillFrom">The bar grows from there to the player's present place.</param>
    public void Bind(int index, Tooltip tooltip, RoadRunnerProgress fillFrom)
    {
        (m_index, m_wasClaimed) = (index, Run.IsStepClaimed(index));
        m_wall.Sprite = m_walls[index % m_walls.Count];
        m_floorText.Value = Loc.Get("road_runner.floor", ("n", index + 1));
        m_tooltipTrigger.Bind(tooltip, Run.Ladder.RewardsAt(index));
        m_bar.Rebuild(Run.Ladder, index);
        m_bar.SetFill(Run.Ladder.FillOf(index, fillFrom));
    }

    public void Refresh()
    {
        var (ladder, at) = (Run.Ladder, Run.Progress);
        bool isClaimed = Run.IsStepClaimed(m_index), isClaimable = !isClaimed && Run.IsStepClaimable(m_index);
        bool isReached = isClaimed || isClaimable || m_index < at.Step;
        float fill = ladder.FillOf(m_index, at);
        m_bar.FillTo(fill, m_fillTweenDuration);
        m_bar.ShowReached(isReached);
        m_light.SetActive(isReached);
        m_claimButton.SetActive(isClaimable);
        m_claimedIcon.SetActive(isClaimed);
        m_rewardChest.Sprite = m_chests.Of(ladder.Steps[m_index].Chest, isClaimed);
        m_tooltipTrigger.Button.Interactable = !isClaimed;

        m_currentCountIndicator.Owner.SetActive(m_index == at.Step);
        m_currentCountIndicator.AnchoredPosition = m_currentCountIndicator.AnchoredPosition with { Y = m_bar.Height * fill };
        m_currentCountText.Value = $"{ladder.GetCumulativeWinStreak(m_index - 1) + at.Wins}";

        if (isClaimed && !m_wasClaimed) PlayClaim(ladder.RewardsAt(m_index));
        m_wasClaimed = isClaimed;
    }

    [Callable]
    public void OnClaimClicked() => Run.ClaimStep(m_index);

    void PlayClaim(List<Reward> rewards)
    {
        m_claimHit.PlayHit();
        m_claimFeedback?.Play();
        foreach (var (index, reward) in rewards.Index())
        {
            float x = rewards.Count < 2 ? 0 : index % 2 == 0 ? -m_rewardFloatXOffset : m_rewardFloatXOffset;
            Float(reward, x, index * m_rewardFloatStagger);
        }
    }

    void Float(Reward reward, float x, float delay)
    {
        var tile = m_floatingReward.Clone(Owner).Get<UIRewardItem>()!;
        var (rect, group) = (tile.Get<Rect>()!, tile.Owner.GetOrAdd<CanvasGroup>());
        tile.SetData(reward);
        (rect.AnchoredPosition, tile.Owner.LocalScale, group.BlocksTouches) = (m_rewardChest.Rect.AnchoredPosition, Vector3.Zero, false);
        var top = rect.AnchoredPosition + new Vector2(x, m_rewardFloatRise);
        m_floatTweens.Add(tile.Owner.JTScale(Vector3.One, m_rewardFloatFadeOut, JTEase.OutBack).SetDelay(delay));
        m_floatTweens.Add(rect.JTAnchoredPos(top, m_rewardFloatHold, JTEase.OutCubic).SetDelay(delay));
        m_floatTweens.Add(group.JTAlpha(0, m_rewardFloatFadeOut, JTEase.OutQuad).SetDelay(delay + m_rewardFloatHold));
    }
}
