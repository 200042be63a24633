using Engine.Drawing;
using Foundation.Accumulation;

namespace Foundation.Cameras;

/// <summary>
/// Lets several effects change the size of one camera at once: each holds a factor of its own. Code that sets the size directly
/// changes what the factors apply to.
/// </summary>
public sealed class CameraSizeController : Component
{
    /// <summary>Smaller differences are rounding.</summary>
    const float Tolerance = 0.001f;

    Camera m_camera = null!;
    PropertyModifierController<float>? m_modifierController;
    float m_prevSize;

    public float BaseSize => Prepare().BaseValue;

    public float Size => Prepare().Value;

    public override void OnCreate() => Prepare();

    public override void OnLateUpdate()
    {
        if (MathF.Abs(m_camera.OrthographicSize - m_prevSize) >= Tolerance) SetBaseValue(m_camera.OrthographicSize);
    }

    public AccumulativeValue<float> AddModifier(float initialValue) => Prepare().AddModifier(initialValue);

    public void RemoveModifier(AccumulativeValue<float> modifier) => Prepare().RemoveModifier(modifier);

    public void SetBaseValue(float value) => Prepare().BaseValue = value;

    /// <summary>Others may ask before this component has been created.</summary>
    PropertyModifierController<float> Prepare()
    {
        if (m_modifierController != null) return m_modifierController;
        m_camera = Owner.Get<Camera>()!;
        m_prevSize = m_camera.OrthographicSize;
        return m_modifierController = new(
            () => m_camera.OrthographicSize, size => m_camera.OrthographicSize = m_prevSize = size,
            accumulate: static (a, b) => a * b, startValue: static () => 1);
    }
}
