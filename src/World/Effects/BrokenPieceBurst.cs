using System.Numerics;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>
/// Holds fresh pieces together for a few physics steps, then lets them fly. The delay matches the burst to the visible hit, since
/// interpolated bodies are drawn behind the physics. Whatever the pieces touch meanwhile, such as the floor, can't push them
/// apart.
/// </summary>
public sealed class BrokenPieceBurst : Component
{
    PieceKick[] m_pieces = [];
    Vector3 m_carry;
    int m_stepsToSkip;
    int m_rampStepsLeft;
    bool m_isHeld;
    Action? m_onKick;

    /// <param name="host">Lives at least as long as the pieces.</param>
    /// <param name="pieces">Ownership passes to the burst.</param>
    /// <param name="inherited">The velocity that all have in common.</param>
    /// <param name="delaySteps">Physics steps until the pieces fly.</param>
    /// <param name="rampSteps">Physics steps over which they reach their speed.</param>
    /// <param name="onKick">Called when they begin to fly.</param>
    public static void Schedule(
        SceneObject host, PieceKick[] pieces, Vector3 inherited, int delaySteps, int rampSteps, Action? onKick = null)
    {
        if (delaySteps < 1)
        {
            SetVelocity(pieces, inherited);
            if (rampSteps <= 1)
            {
                Kick(pieces);
                onKick?.Invoke();
                return;
            }
        }
        else
        {
            SetKinematic(pieces, true);
        }

        int ramp = Math.Max(1, rampSteps);
        foreach (ref var piece in pieces.AsSpan()) (piece.Linear, piece.Angular) = (piece.Linear / ramp, piece.Angular / ramp);
        var burst = host.Add<BrokenPieceBurst>();
        (burst.m_pieces, burst.m_carry, burst.m_onKick) = (pieces, inherited, onKick);
        (burst.m_isHeld, burst.m_stepsToSkip, burst.m_rampStepsLeft) = (delaySteps > 0, Math.Max(0, delaySteps), ramp);
    }

    public override void OnPhysicsStep()
    {
        if (m_stepsToSkip > 0)
        {
            m_stepsToSkip--;
            Carry(m_carry * Time.PhysicsStep);
            return;
        }

        Release();
        Kick(m_pieces);
        m_onKick?.Invoke();
        m_onKick = null;
        if (--m_rampStepsLeft <= 0) Destroy();
    }

    public override void OnDestroy() => Release();

    static void Kick(PieceKick[] pieces)
    {
        foreach (var (body, linear, angular) in pieces)
        {
            if (body == null) continue;
            body.Velocity += linear;
            body.AngularVelocity += angular;
        }
    }

    void Carry(Vector3 way)
    {
        if (way.LengthSquared() < 1e-10f) return;
        foreach (var piece in m_pieces)
        {
            if (piece.Body != null) piece.Body.MoveTo(piece.Body.Position + way);
        }
    }

    void Release()
    {
        if (!m_isHeld) return;
        m_isHeld = false;
        SetKinematic(m_pieces, false);
        SetVelocity(m_pieces, m_carry);
    }

    static void SetKinematic(PieceKick[] pieces, bool isKinematic)
    {
        foreach (var piece in pieces)
        {
            if (piece.Body != null) piece.Body.IsKinematic = isKinematic;
        }
    }

    static void SetVelocity(PieceKick[] pieces, Vector3 velocity)
    {
        foreach (var piece in pieces)
        {
            if (piece.Body != null) piece.Body.Velocity = velocity;
        }
    }
}
