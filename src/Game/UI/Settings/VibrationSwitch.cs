using Engine.Device;
using Foundation.Haptics;

namespace Core.UI;

/// <summary>Shows the switch for vibration only where something can vibrate.</summary>
public sealed class VibrationSwitch : Component
{
    [Authored] SceneObject m_switch = null!;

    public override void OnEnable() => m_switch.SetActive(Platform.Vibrator.IsPresent);
}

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
