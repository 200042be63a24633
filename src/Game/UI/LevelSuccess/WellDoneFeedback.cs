using Foundation.Audio;
using Foundation.Haptics;

namespace Core.UI;

/// <summary>The sound and the vibration of a result's title, for its animation to call.</summary>
public sealed class WellDoneFeedback : Component
{
    [Authored] SfxAsset? m_sfx;
    [Authored] HapticTimelineAsset? m_haptic;

    [Callable]
    public void PlayFeedback()
    {
        if (m_sfx != null) SfxPlayer.Instance.PlaySfx(m_sfx, 1);
        if (m_haptic != null) HapticPlayer.PlayTimeline(m_haptic, 1);
    }
}
