using System.Collections;
using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.Physics;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>
/// A bundle of paper parts on a rope. Each ball bursts one of them; the last two go together, in a blast that throws about
/// what stands near. Then the rope is pulled up, and the pinata is gone.
/// </summary>
public sealed partial class Pinata : Obstacle
{
    /// <summary>In the order in which they burst.</summary>
    [Authored] readonly List<SceneObject> m_pinataParts = [];

    /// <summary>Switched off in the template: it is built once the body hangs where it should.</summary>
    [Authored] Rope m_rope = null!;

    [Authored] Rigidbody m_body = null!;

    /// <summary>Holds the rope's upper end.</summary>
    [Authored] SceneObject? m_ropeAnchorA;

    /// <summary>Scaled to the size that the level sets.</summary>
    [Authored] SceneObject? m_scaleAnchor;

    [Authored] SceneObject? m_explosionVfx;

    /// <summary>Left behind where a part bursts; one for each part.</summary>
    [Authored] readonly List<SceneObject?> m_partVfx = [];

    /// <summary>Carried along by the pinata; one for each part.</summary>
    [Authored] readonly List<SceneObject?> m_partVfxOnPinata = [];

    [Authored] Feedback? m_hitFeedback;
    [Authored] Feedback? m_explodeFeedback;

    /// <summary>Where the rope holds the body, in the body's own space at its usual size.</summary>
    [Authored] Vector3 m_ropeAttachOffset = new(0, 7, 0);

    /// <summary>How far the rope is pulled up at the end.</summary>
    [Authored] float m_ropeExitHeight = 25;

    [Authored] float m_ropeExitDuration = 2;

    /// <summary>The piñata hangs quite still until the first hit.</summary>
    [Authored] bool m_startFrozen = true;

    [Authored] float m_scale = 1;

    int m_hitsTaken;

    public override ObstacleType Type => ObstacleType.Pinata;

    public override void OnStart()
    {
        base.OnStart();
        if (m_scaleAnchor != null && !Mathx.Approximately(m_scale, 1)) m_scaleAnchor.LocalScale = new Vector3(m_scale);
        RememberRest();
        ApplyFrictionlessMaterial();
        if (m_startFrozen) m_body.IsKinematic = true;
        m_rope.SetDynamicEnd(1, m_body, m_ropeAttachOffset * m_scale);
        m_rope.Enabled = true;
    }

    /// <summary>Makes the colliders frictionless, so that contacts don't spin the pinata.</summary>
    void ApplyFrictionlessMaterial()
    {
        var colliders = Owner.GetAllBelow<Collider>(includeInactive: true);
        if (colliders.Count == 0) return;
        var material = new PhysicsMaterial
        {
            Name = Owner.Name + "_Frictionless",
            DynamicFriction = 0,
            StaticFriction = 0,
            Bounciness = colliders[0].Material != null ? colliders[0].Material!.Bounciness : 0,
            FrictionRule = CombineRule.Minimum,
            BounceRule = CombineRule.Minimum,
        };
        foreach (var collider in colliders) collider.Material = material;
    }

    void TakeHit()
    {
        int hit = m_hitsTaken++, last = m_pinataParts.Count - 1;
        if (hit < last - 1)
        {
            BurstPart(hit);
            m_hitFeedback?.Play();
            return;
        }

        var center = last >= 0 && m_pinataParts[last] != null ? m_pinataParts[last].Position : m_body.Position;
        BurstPart(last - 1);
        BurstPart(last);
        Vfx.SpawnTransientFull(m_explosionVfx, center, Quaternion.Identity);
        m_explodeFeedback?.Play();
        ApplyKillBlast(center);
        Complete();
        StartRoutine(PullRopeOutAndVanish());
    }

    void BurstPart(int index)
    {
        if (index < 0 || index >= m_pinataParts.Count || m_pinataParts[index] == null) return;
        var part = m_pinataParts[index];
        if (index < m_partVfx.Count) Vfx.SpawnTransientFull(m_partVfx[index], part.Position, Quaternion.Identity, m_body.Owner);
        if (index < m_partVfxOnPinata.Count)
            Vfx.SpawnTransientFullAttached(m_partVfxOnPinata[index], part.Position, Quaternion.Identity, m_body.Owner);
        part.SetActive(false);
        part.Destroy();
    }

    IEnumerator PullRopeOutAndVanish()
    {
        var anchor = m_ropeAnchorA;
        if (anchor != null)
        {
            var start = anchor.Position;
            for (float time = 0; time < m_ropeExitDuration;)
            {
                time += Time.Delta;
                anchor.Position = start + new Vector3(0, m_ropeExitHeight * Mathx.SmoothStep(time / m_ropeExitDuration), 0);
                yield return null;
            }
        }

        Owner.Destroy();
    }
}
