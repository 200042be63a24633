using Engine.Maths;

namespace Foundation.Tweening;

/// <summary>Turns its object by a step, rests and turns on, as the hand of a clock does.</summary>
public sealed class RotateIndefinitelyTick : Component
{
    int m_enabledCount;

    /// <summary>Degrees.</summary>
    [Authored] public float Step { get; set; } = 90;

    /// <summary>Seconds of rest after each step.</summary>
    [Authored] public float Interval { get; set; } = 0.65f;

    /// <summary>Seconds of each step.</summary>
    [Authored] public float Duration { get; set; } = 0.35f;

    [Authored] public EaseSelector Ease { get; set; } = EaseSelector.Default;

    public override void OnEnable() => LoopAsync(++m_enabledCount).Forget();

    /// <summary>Ends when the component is disabled, or was re-enabled and started another loop.</summary>
    async Promise LoopAsync(int enabledCount)
    {
        while (this != null && Enabled && m_enabledCount == enabledCount)
        {
            await Owner.JTRotate(Owner.Rotation * Angles.FromEuler(0, 0, Step), Duration, Ease);
            await Promise.Wait(Interval);
        }
    }
}
