using Engine.Objects;
using Engine.UI.Widgets;
using Foundation.Audio;
using Foundation.Haptics;

namespace Foundation.Feedbacks;

/// <summary>Plays a sound and a vibration for a tap on a button or a toggle.</summary>
public sealed class ButtonFeedback : Component
{
    /// <summary>A short click unless another one is given.</summary>
    [Authored] HapticTimelineAsset? m_hapticAsset;

    /// <summary>For devices that know no short click.</summary>
    [Authored] VibrationPreset? m_vibrationPreset;

    [Authored] SfxAsset? m_clickSfx;

    /// <summary>The control on the same object if none is named.</summary>
    [Authored] Button? m_button;

    /// <summary>For a tab that is chosen by itself when its page opens.</summary>
    [Authored] bool m_ignoreFirstTrigger;

    /// <summary>The owner triggers the feedback itself, when a tap had an effect.</summary>
    [Authored] bool m_manualOnly;

    bool m_shouldTrigger;

    public override void OnCreate() => m_shouldTrigger = !m_ignoreFirstTrigger;

    public override void OnStart()
    {
        if (m_manualOnly) return;
        if (m_button == null) m_button = Owner.Get<Button>();
        if (m_button != null) m_button.Clicked.Add(GiveFeedback);
        else if (Owner.TryGet(out Toggle? toggle)) toggle.Changed.Add(isOn => FollowToggle(toggle, isOn));
    }

    [Callable]
    public void GiveFeedback()
    {
        if (!m_shouldTrigger)
        {
            m_shouldTrigger = true;
            return;
        }

        if (m_hapticAsset != null) HapticPlayer.PlayTimeline(m_hapticAsset, 1);
        else if (ApplicationUtility.IsAndroid) HapticPlayer.Click();
        else if (m_vibrationPreset != null) TalvenVibration.Vibrate(m_vibrationPreset);
        if (m_clickSfx != null) SfxPlayer.Instance.PlaySfx(m_clickSfx, 1);
    }

    /// <summary>In a group, the toggle that turns off plays nothing.</summary>
    void FollowToggle(Toggle toggle, bool isOn)
    {
        if (isOn || toggle.Group == null) GiveFeedback();
    }
}
