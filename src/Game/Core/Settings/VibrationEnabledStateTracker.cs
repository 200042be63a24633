using Foundation.Haptics;

namespace Core.Settings;

/// <summary>Switches vibration on and off with the player's setting. One instance anywhere in the scene is enough.</summary>
public sealed class VibrationEnabledStateTracker : Component, IEventHandler<ChangeEvent<bool>>
{
    [Authored] BoolVariable m_vibrationsEnabled = null!;

    public override void OnStart()
    {
        TalvenVibration.SetEnabled(m_vibrationsEnabled.Value);
        m_vibrationsEnabled.AddValueChangedListener(this);
    }

    public override void OnDestroy() => m_vibrationsEnabled.RemoveValueChangedListener(this);

    public void OnEventReceived(ref ChangeEvent<bool> evt) => TalvenVibration.SetEnabled(evt.NewValue);
}
