using Engine.Device;

namespace Core.Settings;

/// <summary>Shows the switch for vibration only where something can vibrate, such as a gamepad.</summary>
public sealed class VibrationSwitch : Component
{
    [Authored] SceneObject m_switch = null!;

    public override void OnEnable() => m_switch.SetActive(Platform.Vibrator.IsPresent);
}
