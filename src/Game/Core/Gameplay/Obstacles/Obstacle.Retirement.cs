using System.Numerics;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>The pieces of a broken toy shrink and fade, and then all of it is gone.</summary>
public partial class Obstacle
{
    const float LowQuality = 0.6f;

    /// <summary>Seconds by which the pieces leave later, since they came loose one after the other.</summary>
    float m_debrisRetireOffset;

    async Promise WaitAndDestroySelfAsync()
    {
        var settings = ObstacleBreakSettings.Current;
        var plan = PlanRetirement(settings);
        if (plan.Start > 0) await Promise.Wait(plan.Start);
        while (this != null && m_pierceRippleActive) await Promise.Yield();
        if (this == null) return;

        var pieces = RememberPieces();
        BrokenPieceFader? fader = null;
        for (float elapsed = plan.Start; elapsed < plan.End;)
        {
            await Promise.Yield();
            if (this == null) return;
            elapsed += Time.Delta;
            ShrinkPieces(pieces, settings.ShrinkRemaining(elapsed, plan.ShrinkDelay, plan.ShrinkDuration));
            if (elapsed < plan.FadeDelay) continue;
            fader ??= CreateFader(pieces);
            float alpha = plan.IsLinear
                ? ObstacleBreakSettings.Remaining(elapsed, plan.FadeDelay, plan.FadeDuration)
                : settings.FadeRemaining(elapsed, plan.FadeDelay, plan.FadeDuration);
            fader.SetAlpha(alpha, settings.ShadowCutoffAlpha);
        }

        Owner.Destroy();
    }

    /// <summary>What a rocket tore off only fades, as fast as the rocket says.</summary>
    RetirementPlan PlanRetirement(ObstacleBreakSettings settings)
    {
        float pace = PhysicsQualityIsLow ? settings.LowQualityDurationScale : 1;
        if (m_pierce.DebrisFadeDelay >= 0 && m_pierce.DebrisFadeDuration > 0)
        {
            float delay = m_pierce.DebrisFadeDelay + m_debrisRetireOffset, duration = m_pierce.DebrisFadeDuration * pace;
            return new RetirementPlan(delay + duration, 1, delay, duration, IsLinear: true);
        }

        return new RetirementPlan(
            settings.ShrinkDelay + m_debrisRetireOffset, settings.ShrinkDuration * pace,
            settings.FadeDelay + m_debrisRetireOffset, settings.FadeDuration * pace, IsLinear: false);
    }

    /// <summary>The machine is too slow for many bodies.</summary>
    static bool PhysicsQualityIsLow =>
        PhysicsPerformanceManager.Instance != null && PhysicsPerformanceManager.Instance.QualityNormalized < LowQuality;

    List<RetiringPiece> RememberPieces()
    {
        var pieces = new List<RetiringPiece>();
        foreach (var piece in m_debris ?? m_common!.BrokenPieces)
        {
            if (piece != null) pieces.Add(new RetiringPiece(piece, piece.LocalScale, piece.Get<MeshRenderer>()));
        }

        return pieces;
    }

    static BrokenPieceFader CreateFader(List<RetiringPiece> pieces)
    {
        var fader = new BrokenPieceFader();
        foreach (var piece in pieces) fader.Add(piece.Renderer, writeDepth: true);
        return fader;
    }

    static void ShrinkPieces(List<RetiringPiece> pieces, float remaining)
    {
        foreach (var (piece, scale, renderer) in pieces)
        {
            if (piece == null || Vector3.DistanceSquared(piece.LocalScale, scale * remaining) < 1e-10f) continue;
            var center = CentreOf(piece, renderer);
            piece.LocalScale = scale * remaining;
            piece.Position += center - CentreOf(piece, renderer);
        }
    }

    static Vector3 CentreOf(SceneObject piece, Renderer? renderer) => renderer != null ? renderer.Bounds.Center : piece.Position;

    readonly record struct RetiringPiece(SceneObject Piece, Vector3 Scale, MeshRenderer? Renderer);

    readonly record struct RetirementPlan(float ShrinkDelay, float ShrinkDuration, float FadeDelay, float FadeDuration, bool IsLinear)
    {
        public float Start => MathF.Min(ShrinkDelay, FadeDelay);

        public float End => MathF.Min(ShrinkDelay + ShrinkDuration, FadeDelay + FadeDuration);
    }
}
