using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Foundation.Accumulation;

namespace Foundation.Cameras;

/// <summary>
/// Base of the shakers driven by smooth noise: applies offset, rotation and zoom to the view, and returns it to rest.
/// </summary>
public abstract class NoiseCameraShaker : Component
{
    AccumulativeValue<float>? m_cameraSizeModifier;
    bool m_isAtRest = true;

    /// <summary>What moves; the camera hangs below it, and rests where this has no offset.</summary>
    [Authored] protected SceneObject ShakeTransform { get; private set; } = null!;

    [Authored] protected Camera Camera { get; private set; } = null!;

    [Authored] protected CameraSizeController? CameraSizeController { get; private set; }

    /// <summary>What turns about the line of sight.</summary>
    protected virtual SceneObject Turned => Camera.Owner;

    public override void OnEnable() =>
        m_cameraSizeModifier = CameraSizeController != null ? CameraSizeController.AddModifier(1) : null;

    public override void OnDisable()
    {
        Rest();
        if (m_cameraSizeModifier != null && CameraSizeController != null)
            CameraSizeController.RemoveModifier(m_cameraSizeModifier);
    }

    protected void Show(Vector2 offset, float degrees, float sizeFactor)
    {
        m_isAtRest = false;
        ShakeTransform.LocalPosition = new Vector3(offset, 0);
        Turned.LocalRotation = Angles.FromEuler(0, 0, degrees);
        if (m_cameraSizeModifier != null) m_cameraSizeModifier.Value = sizeFactor;
    }

    /// <summary>Costs nothing while the view rests.</summary>
    protected void Rest()
    {
        if (m_isAtRest || ShakeTransform == null || Camera == null) return;
        Show(Vector2.Zero, 0, 1);
        m_isAtRest = true;
    }
}
