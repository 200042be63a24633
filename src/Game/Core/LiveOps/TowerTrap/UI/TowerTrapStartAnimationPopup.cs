using System.Numerics;
using Core.Analytics;
using Core.UI;
using Engine.Loop;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.TowerTrap;

/// <summary>The lobby gathers: faces pop in while a counter climbs. One tap skips that, the next opens the tower.</summary>
public sealed class TowerTrapStartAnimationPopup : LiveOpsPopup<TowerTrapEventController>
{
    const float ProfileStartDelay = 0.5f, ProfilePopDuration = 0.35f, ProfileStagger = 0.075f;

    readonly List<AvatarView> m_slots = [];

    [Authored] Text m_countText = null!;
    [Authored] SceneObject m_profilesRoot = null!, m_tapToContinue = null!;
    [Authored] Feedback? m_popFeedback;

    float m_time;
    int m_shownCount;
    bool m_skipped;

    float PopPhase => m_slots.Count * ProfileStagger;
    bool IsEntered => m_time >= PopPhase + ProfilePopDuration;

    public override void OnUpdate()
    {
        if (!IsEntered) ShowAt(m_time + Time.UnscaledDelta);
    }

    [Callable]
    public void OnTapped()
    {
        if (!IsEntered)
        {
            m_skipped = true;
            ShowAt(PopPhase + ProfilePopDuration);
            return;
        }
        Feature.NotifyMatchmakingClosed(!m_skipped);
        Hide();
        Hub.ShowTowerTrapUI(TowerTrapScreen.OpenMode.Manual, OpenCause.Auto);
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        Feature.NotifyMatchmakingOpened();
        if (m_slots.Count == 0) m_profilesRoot.GetAllBelow(m_slots, includeInactive: true);
        foreach (var (slot, entry) in m_slots.Zip(Feature.GetStationCrowd(0))) slot.ShowWrapped(entry.IconIndex, entry.FrameIndex);
        (m_skipped, m_shownCount, m_time) = (false, -1, -ProfileStartDelay);
        ShowAt(m_time);
    }

    void ShowAt(float time)
    {
        if (time > 0 && time < PopPhase && (int)(time / ProfileStagger) != (int)(m_time / ProfileStagger)) m_popFeedback?.Play();
        m_time = time;
        for (int i = 0; i < m_slots.Count; i++)
        {
            float q = Math.Clamp((time - i * ProfileStagger) / ProfilePopDuration, 0, 1) - 1;
            m_slots[i].Owner.LocalScale = new Vector3(1 + 2.70158f * q * q * q + 1.70158f * q * q);
        }
        float t = Math.Clamp(time / PopPhase, 0, 1);
        int count = (int)MathF.Round(t * Feature.LobbySize);
        if (count != m_shownCount) m_countText.Value = $"{m_shownCount = count}/{Feature.LobbySize}";
        m_countText.Owner.LocalScale = new Vector3(1 + 0.06f * MathF.Sin(3 * MathF.PI * t));
        m_tapToContinue.SetActive(IsEntered);
    }
}
