using System.Numerics;
using Engine.Maths;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Replaces a broken toy by its pieces.</summary>
public partial class Obstacle
{
    /// <summary>The share of the toy's own speed that its pieces take along.</summary>
    const float InheritedSpeed = 0.5f;

    /// <summary>What to remove after the break, if it is more than the usual pieces.</summary>
    List<SceneObject>? m_debris;

    /// <param name="strength">Of the feedback, from 0 to 1.</param>
    /// <param name="burst">The pieces fly apart from the middle.</param>
    /// <param name="pierce">A rocket bored through: the pieces come loose slice by slice.</param>
    protected virtual void SpawnBroken(float strength, bool burst, bool pierce)
    {
        if (m_common == null || m_common.BrokenPiecesRoot == null)
        {
            Owner.Destroy();
            return;
        }

        var (root, pieces) = (m_common.BrokenPiecesRoot, m_common.BrokenPieces);
        if (pierce && m_common.PierceBrokenPiecesRoot != null && m_common.PierceBrokenPieces.Count > 0)
            (root, pieces) = (m_common.PierceBrokenPiecesRoot, m_common.PierceBrokenPieces);
        m_debris = pierce ? [.. pieces] : pieces;
        var inherited = m_body != null ? m_body.Velocity * InheritedSpeed : Vector3.Zero;
        if (pierce) StandIn(pieces);
        LeavePhysics();
        if (m_common.Renderer != null) m_common.Renderer.SetActive(false);
        root.SetActive(true);
        m_common.ExplodeFeedback?.Play(strength);
        if (pierce) PlayPierceRippleAsync(root, pieces, inherited).Forget();
        else ScatterPieces(root, pieces, inherited, burst);
        WaitAndDestroySelfAsync().Forget();
    }

    void ScatterPieces(SceneObject root, List<SceneObject> pieces, Vector3 inherited, bool burst)
    {
        var kicks = new List<PieceKick>(pieces.Count);
        foreach (var piece in pieces)
        {
            var body = piece != null ? piece.Get<Rigidbody>() : null;
            if (body != null) kicks.Add(new PieceKick(body, burst ? BurstVelocity(body) : Vector3.Zero, RandomBreakSpin()));
        }

        if (kicks.Count == 0) return;
        var settings = ObstacleBreakSettings.Current;
        BrokenPieceBurst.Schedule(root, [.. kicks], inherited, settings.BurstDelaySteps, settings.BurstRampSteps);
    }

    /// <summary>Away from a point below the toy's middle.</summary>
    Vector3 BurstVelocity(Rigidbody piece)
    {
        var common = m_common!;
        if (common.BreakForce <= 0) return Vector3.Zero;
        var way = piece.WorldCenterOfMass - (Owner.Position - new Vector3(0, common.BreakUpwards, 0));
        float distance = way.Length();
        var direction = distance > 1e-4f ? way / distance : Vector3.UnitY;
        float share = common.BreakRadius > 0 ? Math.Clamp(1 - distance / common.BreakRadius, 0, 1) : 1;
        return direction * MathF.Min(share * common.BreakForce, common.BreakMaxSpeed);
    }

    /// <summary>In radians a second.</summary>
    Vector3 RandomBreakSpin() =>
        m_common!.BreakSpin > 0
            ? Rng.Shared.OnSphere() * (Rng.Shared.Value * m_common.BreakSpin * Angles.ToRadians)
            : Vector3.Zero;
}
