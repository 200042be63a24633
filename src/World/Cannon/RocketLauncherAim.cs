using System.Numerics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// Lets only some parts of a launcher follow the aim: its base stands still, its turret turns, and its tubes turn and pitch.
/// The whole model hangs below the object that the cannon turns, so every part is put back to where it should be.
/// </summary>
[ExecutionOrder(-1)]
public sealed class RocketLauncherAim : Component
{
    const string BaseName = "Rocket3", ShellName = "Rocket2";

    static readonly string[] s_pitchingNames = ["Rocket1", ShellName, "PS_RocketSpark"];

    /// <summary>What the cannon turns; defaults to the parent.</summary>
    [Authored] SceneObject? m_aim;

    [Authored] Quaternion m_restAimLocalRotation = Quaternion.Identity;
    [Authored] SceneObject? m_fixed;
    [Authored] SceneObject? m_yawOnly;
    [Authored] List<SceneObject> m_pitching = [];

    /// <summary>What the tubes turn about.</summary>
    [Authored] SceneObject? m_hinge;

    /// <summary>Use <see cref="m_hingeLocalPosition"/> instead of the hinge object.</summary>
    [Authored] bool m_overrideHinge;

    [Authored] Vector3 m_hingeLocalPosition;

    /// <summary>How much of the aim's pitch the tubes follow.</summary>
    [Authored] float m_pitchScale = 1;

    /// <summary>
    /// How much of the aim's turn to the side they follow: what is seen to lie in them has to point where it will fly, which is
    /// less than the cannon turns.
    /// </summary>
    [Authored] float m_turnScale = 1;

    /// <summary>The tubes may lie flat in the model: measure by how much they have to be raised.</summary>
    [Authored] bool m_alignNoseToAim = true;

    [Authored] Vector3 m_noseAxis = Vector3.UnitZ;

    readonly List<Part> m_parts = [];
    Vector3 m_hingeLocal;
    float m_nosePitchOffset;
    bool m_ready;

    enum Mode { Fixed, Yaw, YawAndPitch }

    /// <summary>Degrees by which the tubes point above the aim.</summary>
    public float PitchLift { get; set; }

    public override void OnCreate()
    {
        FindParts();
        Capture(m_fixed, Mode.Fixed);
        Capture(m_yawOnly, Mode.Yaw);
        foreach (var part in m_pitching) Capture(part, Mode.YawAndPitch);
        m_hingeLocal = m_overrideHinge ? m_hingeLocalPosition : m_hinge != null ? m_hinge.LocalPosition : Vector3.Zero;
        m_ready = m_aim != null && m_aim.Parent != null && m_parts.Count > 0;
        if (m_alignNoseToAim && m_pitching.Count > 0) m_nosePitchOffset = MeasureNose(m_pitching[0]);
    }

    public override void OnLateUpdate() => Pose();

    public void Pose()
    {
        var parent = m_ready && m_aim != null ? m_aim.Parent : null;
        if (parent == null) return;
        var rest = m_restAimLocalRotation;
        var restForward = Vector3.Transform(Vector3.UnitZ, rest);
        var aimForward = Vector3.Transform(Vector3.UnitZ, m_aim!.LocalRotation);
        float turn = Angles.Difference(YawOf(restForward), YawOf(aimForward)) * m_turnScale;
        float pitch = m_nosePitchOffset - (PitchOf(aimForward) - PitchOf(restForward)) * m_pitchScale - PitchLift;
        var yaw = Quaternion.CreateFromAxisAngle(Vector3.UnitY, turn * Angles.ToRadians);
        var yawAndPitch = yaw * Quaternion.CreateFromAxisAngle(TiltAxis(rest), pitch * Angles.ToRadians);
        var hinge = AtRest(m_hingeLocal);
        var baseRotation = rest * Owner.LocalRotation;
        foreach (var part in m_parts)
        {
            var turned = part.Mode switch { Mode.Yaw => yaw, Mode.YawAndPitch => yawAndPitch, _ => Quaternion.Identity };
            var center = part.Mode == Mode.Fixed ? Vector3.Zero : hinge;
            var position = center + Vector3.Transform(AtRest(part.LocalPos) - center, turned);
            part.Tf.SetPlace(parent.ToWorld(position), parent.Rotation * turned * baseRotation * part.LocalRot);
        }
    }

    /// <summary>The position of a point of the launcher at zero aim, in the space of the aim's parent.</summary>
    Vector3 AtRest(Vector3 point)
    {
        var inAim = Owner.LocalPosition + Vector3.Transform(Owner.LocalScale * point, Owner.LocalRotation);
        return m_aim!.LocalPosition + Vector3.Transform(inAim, m_restAimLocalRotation);
    }

    void FindParts()
    {
        if (m_aim == null) m_aim = Owner.Parent;
        if (m_fixed == null) m_fixed = Owner.Find(BaseName);
        if (m_pitching.Count == 0)
        {
            foreach (string name in s_pitchingNames)
            {
                var part = Owner.Find(name);
                if (part != null) m_pitching.Add(part);
            }
        }

        if (m_hinge == null) m_hinge = Owner.Find(ShellName);
        if (m_hinge == null && m_pitching.Count > 0) m_hinge = m_pitching[0];
    }

    void Capture(SceneObject? part, Mode mode)
    {
        if (part != null) m_parts.Add(new Part(part, part.LocalPosition, part.LocalRotation, mode));
    }

    float MeasureNose(SceneObject tube)
    {
        var restForward = Vector3.Transform(Vector3.UnitZ, m_restAimLocalRotation);
        var nose = Vector3.Transform(
            Vector3.Normalize(m_noseAxis), m_restAimLocalRotation * Owner.LocalRotation * tube.LocalRotation);
        if (Vector3.Dot(nose, restForward) < 0) nose.Y = -nose.Y;
        return PitchOf(nose) - PitchOf(restForward);
    }

    static Vector3 TiltAxis(Quaternion rest)
    {
        var right = Vector3.Transform(Vector3.UnitX, rest) with { Y = 0 };
        return right.LengthSquared() < 1e-6f ? Vector3.UnitX : Vector3.Normalize(right);
    }

    static float YawOf(Vector3 forward) => MathF.Atan2(forward.X, forward.Z) * Angles.ToDegrees;

    static float PitchOf(Vector3 forward) => MathF.Asin(Math.Clamp(forward.Y, -1, 1)) * Angles.ToDegrees;

    readonly record struct Part(SceneObject Tf, Vector3 LocalPos, Quaternion LocalRot, Mode Mode);
}
