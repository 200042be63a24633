using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps;

/// <summary>
/// Takes the place of a menu button's count while its feature, an <see cref="ILiveOpsExpiryWarning"/>, is about to end.
/// </summary>
public sealed class OfferExpiryWarningBadge : Component
{
    const float PollIntervalSeconds = 0.5f;

    [Authored] SceneObject m_badge = null!;
    [Authored] CanvasGroup? m_countBadge;
    [Authored] Button m_button = null!;

    ILiveOpsPrioritizedButton? m_owner;
    double m_nextPollTime;
    float m_countBadgeAlpha = 1;

    public ILiveOpsExpiryWarning? Source => m_owner?.PrioritySource as ILiveOpsExpiryWarning;

    public override void OnCreate()
    {
        m_button.Clicked.Add(OnButtonClicked);
        if (Owner.TryGet(out m_owner)) return;
        Log.Error($"[OfferExpiryWarningBadge] {Owner.Name} has no ILiveOpsPrioritizedButton on the same object — "
            + "the warning badge never shows.");
    }

    public override void OnEnable() => Refresh();

    public override void OnUpdate()
    {
        if (Time.UnscaledNow >= m_nextPollTime) Refresh();
    }

    public void Refresh()
    {
        m_nextPollTime = Time.UnscaledNow + PollIntervalSeconds;
        SetShown(Source is { ShowsExpiryWarning: true });
    }

    void SetShown(bool shown)
    {
        if (m_badge.ActiveSelf == shown) return;
        m_badge.SetActive(shown);
        if (m_countBadge == null) return;
        if (shown) m_countBadgeAlpha = m_countBadge.Alpha;
        m_countBadge.Alpha = shown ? 0 : m_countBadgeAlpha;
    }

    void OnButtonClicked()
    {
        if (!m_badge.ActiveSelf) return;
        Source?.AcknowledgeExpiryWarning();
        SetShown(false);
    }
}
