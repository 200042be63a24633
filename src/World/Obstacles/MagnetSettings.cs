using System.Numerics;
using Engine.Maths;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>How all magnets pull and push, and how they snap together.</summary>
public sealed class MagnetSettings : DataAsset
{
    /// <summary>Share of the force over the gap between two magnets, from 0 for touching to 1 for out of reach.</summary>
    [Authored] Curve? m_falloffCurve = Curve.Straight(0, 1, 1, 0);

    /// <summary>Scales the pull sideways.</summary>
    [Authored] float m_horizontalMultiplier = 1;

    [Authored] float m_upMultiplier = 1;

    /// <summary>Slow at first, then with a snap.</summary>
    [Authored] Curve? m_snapCurve = new(new CurveKey(0, 0, 0), new CurveKey(1, 1, 2.5f));

    /// <summary>Magnets whose middles are further apart feel nothing.</summary>
    [Authored] public float FieldRadius { get; private set; } = 6;

    /// <summary>Between a blue and a red one.</summary>
    [Authored] public float AttractionForce { get; private set; } = 60;

    [Authored] public bool SameColorRepulsion { get; private set; } = true;

    [Authored] public float RepulsionForce { get; private set; } = 60;

    /// <summary>Played when two magnets meet.</summary>
    [Authored] public Feedback? SnapFeedback { get; private set; }

    /// <summary>In seconds.</summary>
    [Authored] public float SnapDuration { get; private set; } = 0.07f;

    public float Falloff(float gap) =>
        m_falloffCurve == null || m_falloffCurve.Keys.Length == 0 ? 1 : m_falloffCurve.Evaluate(gap);

    public float SnapEase(float time) => m_snapCurve == null || m_snapCurve.Keys.Length == 0 ? time : m_snapCurve.Evaluate(time);

    public Vector3 ShapePairForce(Vector3 force) =>
        force * new Vector3(m_horizontalMultiplier, m_upMultiplier, m_horizontalMultiplier);
}
