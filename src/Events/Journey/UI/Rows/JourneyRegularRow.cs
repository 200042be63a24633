/*
 * Shows a rung that pays rewards and plays its claim. Bind sets the settled look, locked or ticked
 * off, and PlayClaimAnimationAsync leads from one to the other: squash, change of art, then the
 * breaking lock and the pop together, and the tick last. The row can be recycled in between, so
 * each wait is followed by a check of the rung's id, and one tween handle governs the scale.
 */
using System.Numerics;
using Core.Economy;
using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.Journey;

/// <summary>The row of a rung that pays rewards: locked, or ticked off.</summary>
public sealed class JourneyRegularRow : JourneyRow
{
    [Authored] List<UIRewardItem> m_rewardItems = [];
    [Authored] SceneObject m_rewardAnchor = null!;
    [Authored] List<StateImage> m_stateImages = [];
    [Authored] List<StateFont> m_stateFonts = [];
    [Authored] SceneObject m_completedTick = null!;
    [Authored] SceneObject m_scaleRoot = null!;
    [Authored] Vector3 m_squashScale = new(0.8f, 0.8f, 1);
    [Authored] Vector3 m_neutralScale = Vector3.One;
    [Authored] float m_squashDuration = 0.12f;
    [Authored] JTEase m_squashEase = JTEase.InQuad;
    [Authored] float m_popDuration = 0.25f;
    [Authored] JTEase m_popEase = JTEase.OutBack;

    TweenHandle m_scaleTween;

    /// <summary>Where the claimed rewards float up from.</summary>
    public Vector3 RewardAnchorPosition => m_rewardAnchor.Position;

    /// <summary>
    /// A row that goes out of use stops scaling; Bind restores the neutral scale when it returns.
    /// </summary>
    public override void OnDisable() => m_scaleTween.Kill();

    public override void Bind(in JourneyRowData data)
    {
        base.Bind(data);
        LevelText.Value = $"{data.UnlockLevel}";
        for (int i = 0; i < m_rewardItems.Count; i++)
        {
            // Spare items are hidden: with 4 items and 2 rewards, the last two go off. Rewards
            // beyond the number of items are not shown on the card.
            m_rewardItems[i].Owner.SetActive(i < data.Rewards.Count);
            if (i < data.Rewards.Count) m_rewardItems[i].SetData(Reward.From(data.Rewards[i]));
        }

        ApplyState(data.Claimed);
        m_completedTick.SetActive(data.Claimed);
        // Killed before the reset, or a squash still running would overwrite the neutral scale.
        m_scaleTween.Kill();
        m_scaleRoot.LocalScale = m_neutralScale;
    }

    /// <summary>Squashes the card, breaks the lock while it pops back, and ticks it off.</summary>
    public async Promise PlayClaimAnimationAsync()
    {
        string id = MilestoneId;
        // The particle is scheduled against the length of the squash; any lead that is returned is
        // waited out after it, before the lock breaks.
        float particleLead = Lock.ScheduleParticle(m_squashDuration);
        await ScaleTo(m_squashScale, m_squashDuration, m_squashEase);
        if (!StillShows(id)) return;

        // The art changes while the card is at its smallest, and the tick is held back until the
        // lock has broken.
        ApplyState(claimed: true);
        m_completedTick.SetActive(false);
        if (particleLead > 0) await Promise.Wait(particleLead);
        if (!StillShows(id)) return;

        await Promise.WhenAll(Lock.BreakAsync(), ScaleTo(m_neutralScale, m_popDuration, m_popEase));
        if (StillShows(id)) m_completedTick.SetActive(true);
    }

    Promise ScaleTo(Vector3 scale, float duration, JTEase ease)
    {
        // The squash and the pop drive the same scale, so the earlier tween has to end before the
        // next one starts.
        m_scaleTween.Kill();
        m_scaleTween = m_scaleRoot.JTScale(scale, duration, ease);
        return m_scaleTween.ToPromise();
    }

    void ApplyState(bool claimed)
    {
        // Sprites and text styles switch together from the one flag, so the card never shows a
        // mixture of both states.
        foreach (var state in m_stateImages) state.Image.Sprite = claimed ? state.Claimed : state.NotClaimed;
        foreach (var state in m_stateFonts) state.Label.Style = claimed ? state.Claimed : state.NotClaimed;
    }

    /// <summary>An image that changes with the claim.</summary>
    public sealed class StateImage
    {
        [Authored] public Image Image { get; set; } = null!;
        [Authored] public Sprite Claimed { get; set; } = null!;
        [Authored] public Sprite NotClaimed { get; set; } = null!;
    }

    /// <summary>A text whose style, with its outline and gradient, changes with the claim.</summary>
    public sealed class StateFont
    {
        [Authored] public Text Label { get; set; } = null!;
        [Authored] public TextStyle Claimed { get; set; } = null!;
        [Authored] public TextStyle NotClaimed { get; set; } = null!;
    }
}
