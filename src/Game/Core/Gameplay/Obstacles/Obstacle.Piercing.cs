using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>
/// A rocket doesn't burst a toy: it bores through, and the toy comes apart in slices across its long side, beginning where
/// it was hit.
/// </summary>
public partial class Obstacle
{
    const float LeastDebrisMass = 0.01f;

    PierceHit m_pierce = new();
    bool m_pierceRippleActive;

    /// <param name="strength">Of the feedback, from 0 to 1.</param>
    /// <param name="hit">Where and how.</param>
    /// <param name="impactSpeed">Makes the effect of an explosive toy stronger.</param>
    public void PierceBreak(float strength, in PierceHit hit, float impactSpeed)
    {
        if (IsFrozenForStageSlide || m_completed) return;
        m_pierce = hit;
        if (m_explodes || m_common == null || m_common.BrokenPiecesRoot == null)
        {
            DetonateVisual(strength, null, true, 1, impactSpeed);
            return;
        }

        Complete();
        SpawnBroken(strength, burst: false, pierce: true);
    }

    /// <summary>Until they come loose, the pieces take the place of the toy's own body.</summary>
    static void StandIn(List<SceneObject> pieces)
    {
        foreach (var piece in pieces)
        {
            if (piece == null) continue;
            var body = piece.Get<Rigidbody>();
            if (body != null) body.IsKinematic = true;
            SetPieceLayer(piece, s_obstacleLayer);
        }
    }

    async Promise PlayPierceRippleAsync(SceneObject root, List<SceneObject> pieces, Vector3 inherited)
    {
        var groups = BuildPierceGroups(pieces);
        if (groups.Count == 0) return;
        int[] rings = PierceRippleRings(groups);
        int lastRing = rings.Max();
        float duration = MathF.Min(m_pierce.StepDelay * lastRing, m_pierce.MaxRippleDuration);
        m_debrisRetireOffset = duration;
        m_pierceRippleActive = true;
        double start = Time.Now;
        for (int ring = 0; ring <= lastRing; ring++)
        {
            while (Time.Now < start + PierceRingTime(ring, lastRing, duration))
            {
                await Promise.Yield();
                if (this == null) return;
            }

            for (int i = 0; i < rings.Length; i++)
            {
                if (rings[i] == ring) ReleasePierceGroup(root, groups[i], inherited);
            }
        }

        m_pierceRippleActive = false;
    }

    float PierceRingTime(int ring, int lastRing, float duration) =>
        ring < 1 || lastRing < 1 || duration <= 0 ? 0 : MathF.Pow((float)ring / lastRing, m_pierce.RippleEase) * duration;

    void ReleasePierceGroup(SceneObject root, in PierceGroup group, Vector3 inherited)
    {
        int layer = Layers.Find("BrokenPieces");
        var kicks = new List<PieceKick>();
        foreach (var piece in MultiplyPieces(group.Pieces))
        {
            if (piece == null) continue;
            SetPieceLayer(piece, layer);
            foreach (var collider in piece.GetAllBelow<Collider>()) Physics.ApplyLayer(collider);
            if (!Mathx.Approximately(m_pierce.DebrisScale, 1)) PieceShapes.ScaleAboutVisualCentre(piece, m_pierce.DebrisScale);
            if (m_pierce.DebrisRotation > 0)
                PieceShapes.RotateAboutVisualCentre(piece, PieceShapes.RandomTumble(m_pierce.DebrisRotation));
            var body = piece.Get<Rigidbody>();
            if (body == null) continue;
            body.IsKinematic = false;
            kicks.Add(new PieceKick(body, PierceVelocity(body, inherited), RandomBreakSpin()));
        }

        var (effect, facing, center) = (m_pierce.ImpactVfx, m_pierce.ImpactFacing, group.Centre);
        Action? showImpact = effect != null ? () => Vfx.SpawnTransientFull(effect, center, facing) : null;
        var settings = ObstacleBreakSettings.Current;
        if (kicks.Count == 0) showImpact?.Invoke();
        else
            BrokenPieceBurst.Schedule(root, [.. kicks], inherited, settings.BurstDelaySteps, settings.BurstRampSteps, showImpact);
    }

    /// <summary>The pieces, and as many copies of each as the rocket wants.</summary>
    List<SceneObject> MultiplyPieces(List<SceneObject> pieces)
    {
        if (m_pierce.DebrisMultiplier < 2) return pieces;
        var all = new List<SceneObject>(pieces.Count * m_pierce.DebrisMultiplier);
        foreach (var piece in pieces)
        {
            if (piece == null) continue;
            all.Add(piece);
            for (int i = 1; i < m_pierce.DebrisMultiplier; i++)
            {
                var copy = piece.Clone(piece.Parent);
                if (m_pierce.DebrisSpread > 0) copy.Position += Rng.Shared.InSphere() * m_pierce.DebrisSpread;
                all.Add(copy);
                m_debris!.Add(copy);
            }
        }

        return all;
    }

    /// <summary>What the push adds to the inherited velocity.</summary>
    Vector3 PierceVelocity(Rigidbody body, Vector3 inherited)
    {
        var impulse = m_pierce.DebrisImpulse;
        bool isPushed = impulse.LengthSquared() > 1e-4f, isCarried = inherited.LengthSquared() > 1e-4f;
        if (!isPushed && m_pierce.DebrisSpreadAngle <= 0) return Vector3.Zero;
        var direction = isPushed ? Vector3.Normalize(impulse) : isCarried ? Vector3.Normalize(inherited) : Vector3.UnitY;
        var carry = Vector3.Zero;
        if (m_pierce.DebrisSpreadAngle > 0)
        {
            direction = PieceShapes.RandomInCone(direction, m_pierce.DebrisSpreadAngle);
            carry = inherited.Length() * direction - inherited;
        }

        return carry + impulse.Length() / MathF.Max(body.Mass, LeastDebrisMass) * direction;
    }

    static void SetPieceLayer(SceneObject piece, int layer)
    {
        piece.Layer = layer;
        foreach (var child in piece.Children) SetPieceLayer(child, layer);
    }
}
