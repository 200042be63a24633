using System.Numerics;
using Core.Economy;
using Core.UI;
using Engine.Drawing;
using Engine.Loop;
using Engine.UI;

namespace Core.LiveOps.DailyTask;

/// <summary>
/// The week's lightning and its milestones. Lightning that is claimed flies here, and the bar grows as it lands.
/// </summary>
public sealed class DailyTaskLightningBar : Component
{
    readonly List<DailyTaskLightningReward> m_milestones = [];

    [Authored] SizeDeltaProgressBar m_bar = null!;
    [Authored] Text m_countText = null!;
    [Authored] SceneObject m_milestonePrefab = null!;

    /// <summary>Spans the bar.</summary>
    [Authored] Rect m_milestoneContainer = null!;

    /// <summary>A child of the milestones' container; it is put at the bar's new tip whenever that grows.</summary>
    [Authored] ParticleSystem m_lightningParticle = null!;

    [Authored] RewardHitFeedback m_flyTarget = null!;
    [Authored] SceneObject m_flyLayer = null!;
    [Authored] PoolObject m_flyLightningItemTemplate = null!;

    /// <summary>The arcs of the bolts, by the place of their row from the top; the last serves all further rows.</summary>
    [Authored] List<UIRewardItem.FlyToTargetParams> m_lightningFlyShapes = [];

    [Authored] JTEase m_flyMoveEase = JTEase.Linear;
    [Authored] int m_flyMinCount = 3, m_flyMaxCount = 10;
    [Authored] float m_flyStagger = 0.1f, m_flyEmitWindow = 0.8f, m_flyDuration = 0.45f;

    /// <summary>Follows the bar as it grows, so that milestones are ticked as it passes them.</summary>
    float m_displayedLightnings;

    float m_growthPerSecond;
    int m_targetLightnings, m_streamsInFlight;

    public bool IsHeld => m_streamsInFlight > 0;

    static DailyTaskService Feature => DailyTaskService.Instance;

    public override void OnUpdate()
    {
        if (m_displayedLightnings >= m_targetLightnings) return;
        m_displayedLightnings = MathF.Min(m_targetLightnings, m_displayedLightnings + m_growthPerSecond * Time.UnscaledDelta);
        foreach (var milestone in m_milestones)
        {
            if (milestone.Target <= m_displayedLightnings) milestone.CollectAnim();
        }
    }

    /// <summary>Lays out the week's milestones, and shows the given lightning without animation.</summary>
    public void Build(int lightnings, Tooltip tooltip)
    {
        foreach (var milestone in m_milestones) milestone.Owner.Destroy();
        m_milestones.Clear();
        foreach (var milestone in Feature.GetLightningThresholds())
        {
            var marker = m_milestonePrefab.Clone(m_milestoneContainer.Owner).Get<DailyTaskLightningReward>()!;
            marker.Get<Rect>()!.AnchoredPosition = PlaceOnBar(milestone.Threshold);
            marker.SetData(milestone, lightnings >= milestone.Threshold, tooltip);
            m_milestones.Add(marker);
        }

        m_displayedLightnings = lightnings;
        Fill(lightnings, animated: false);
    }

    public void Refresh()
    {
        if (!IsHeld && Feature.Lightnings != m_targetLightnings) Fill(Feature.Lightnings, animated: true);
    }

    /// <summary>Sends a stream of bolts from a row's tile to the bar, which waits for the first of them.</summary>
    /// <param name="rowPlace">Of the tile's row, from the top.</param>
    /// <returns>The seconds until the last one has taken off, and until it has landed.</returns>
    public (float TakenOff, float Landed) Fly(Reward reward, UIRewardItem tile, int rowPlace)
    {
        int count = (int)Math.Clamp(reward.Amount / 10 + 2, m_flyMinCount, Math.Max(m_flyMinCount, m_flyMaxCount));
        float stagger = count > 1 ? MathF.Min(m_flyStagger, m_flyEmitWindow / (count - 1)) : 0;
        for (int i = 0; i < count; i++) FlyOneAsync(RentBolt(reward, tile, rowPlace), stagger * i, holdsBar: i == 0).Forget();
        return (stagger * (count - 1), stagger * (count - 1) + m_flyDuration);
    }

    static float Share(int lightnings) => Math.Clamp((float)lightnings / Feature.LightningBarMax, 0, 1);

    Vector2 PlaceOnBar(int lightnings) => new((Share(lightnings) - 0.5f) * m_milestoneContainer.Width, 0);

    /// <summary>A bolt that lies on the tile, behind those that take off before it.</summary>
    UIRewardItem RentBolt(Reward reward, UIRewardItem tile, int rowPlace)
    {
        var bolt = PrefabPool.Rent(m_flyLightningItemTemplate).Get<UIRewardItem>()!;
        bolt.Owner.SetParent(m_flyLayer, keepWorldPlace: false);
        (bolt.Owner.SiblingIndex, bolt.Owner.Position, bolt.Owner.LocalScale) = (0, tile.Owner.Position, tile.Owner.LocalScale);
        bolt.SetData(reward, showCount: false);
        if (m_lightningFlyShapes.Count > 0)
            bolt.FlyToTargetParameters = m_lightningFlyShapes[Math.Clamp(rowPlace, 0, m_lightningFlyShapes.Count - 1)];
        return bolt;
    }

    async Promise FlyOneAsync(UIRewardItem bolt, float delay, bool holdsBar)
    {
        if (holdsBar) m_streamsInFlight++;
        try
        {
            if (delay > 0) await Promise.Wait(delay);
            if (bolt != null && Owner.IsActive)
                await bolt.FlyToAsync(m_flyTarget.Owner, m_flyDuration, moveEaseOverride: m_flyMoveEase);
        }
        finally
        {
            if (holdsBar) m_streamsInFlight--;
            if (bolt != null) PrefabPool.TryReturnInstance(bolt.Get<PoolObject>());
        }

        if (this == null || !Owner.IsActive) return;
        m_flyTarget.PlayHit();
        Refresh();
    }

    void Fill(int lightnings, bool animated)
    {
        if (animated && Share(lightnings) > m_bar.Progress)
        {
            m_lightningParticle.Get<Rect>()!.AnchoredPosition = PlaceOnBar(lightnings);
            m_lightningParticle.Play();
        }

        (m_targetLightnings, m_growthPerSecond) = (lightnings, (lightnings - m_displayedLightnings) / m_bar.ProgressDuration);
        m_countText.Value = $"{lightnings}";
        m_bar.SetMaxProgress(Feature.LightningBarMax);
        m_bar.SetProgress(Share(lightnings), lightnings, animated);
    }
}
