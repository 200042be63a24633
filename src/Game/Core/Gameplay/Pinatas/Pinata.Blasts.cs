using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>What the pinata does to the toys around it.</summary>
public sealed partial class Pinata
{
    static readonly Collider[] s_explosionBuffer = new Collider[1024];
    static readonly HashSet<Rigidbody> s_blastHit = [];

    // The first toy that the swinging body bumps into is the centre of a small blast.
    [Authored] float m_firstContactExplosionForce = 3;
    [Authored] float m_firstContactExplosionRadius = 4;
    [Authored] float m_firstContactExplosionUpwards = 0.5f;

    // Force of the blast when the pinata is destroyed.
    [Authored] float m_killBlastForce = 18;
    [Authored] float m_killBlastRadius = 6;
    [Authored] float m_killBlastUpwards = 1;

    /// <summary>Explosive toys that are nearer go off, too.</summary>
    [Authored] float m_killBlastTriggerRange = 2.5f;

    /// <summary>How fast the blast reaches them.</summary>
    [Authored] float m_killBlastTriggerSpeed = 20;

    bool m_firstContactExploded;

    /// <summary>Pushes all nearby bodies except the toy that was hit.</summary>
    void ApplyFirstContactExplosion(Vector3 center, Obstacle directHit)
    {
        float upwards = m_firstContactExplosionUpwards * LighterGameplay.UpwardsFactor;
        foreach (var collider in Around(
            center, m_firstContactExplosionForce, m_firstContactExplosionRadius, Layers.Mask("Obstacle"),
            "First-contact explosion", "obstacles"))
        {
            if (!TryGetPushed(collider, out var body) || !body.Owner.TryGet(out Obstacle? obstacle) || obstacle == directHit)
                continue;
            body.AddExplosion(m_firstContactExplosionForce, center, m_firstContactExplosionRadius, upwards);
        }

        EndBlast();
    }

    void ApplyKillBlast(Vector3 origin)
    {
        foreach (var collider in Around(
            origin, m_killBlastForce, m_killBlastRadius, ~Layers.Mask("Rope"), "Kill blast", "bodies"))
        {
            if (!TryGetPushed(collider, out var body) || body.IsKinematic) continue;
            body.AddExplosion(m_killBlastForce, origin, m_killBlastRadius, m_killBlastUpwards);
            SetOff(collider.Owner.GetAbove<Obstacle>(), origin, m_killBlastTriggerRange, m_killBlastTriggerSpeed);
        }

        EndBlast();
    }

    ReadOnlySpan<Collider> Around(Vector3 center, float force, float radius, int layers, string blast, string pushed)
    {
        if (force <= 0 || radius <= 0) return [];
        int count = Physics.OverlapSphere(center, radius, s_explosionBuffer, layers);
        if (count == s_explosionBuffer.Length)
            Log.Warning($"[Pinata] {blast} overlap filled its {count}-slot buffer at radius {radius} — {pushed} beyond it were "
                + "not pushed.");
        return s_explosionBuffer.AsSpan(0, count);
    }

    /// <summary>False for a collider that has no body, was pushed already or belongs to the pinata.</summary>
    bool TryGetPushed(Collider collider, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out Rigidbody? body)
    {
        body = collider.Body;
        return body != null && body != m_body && s_blastHit.Add(body);
    }

    static void EndBlast()
    {
        s_blastHit.Clear();
        Array.Clear(s_explosionBuffer);
    }
}
