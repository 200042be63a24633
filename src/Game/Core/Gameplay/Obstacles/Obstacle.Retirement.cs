using System.Numerics;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>The pieces of a broken toy shrink and fade, and then the toy is destroyed.</summary>
public partial class Obstacle
{
    const float LowQuality = 0.6f;

    /// <summary>Extra seconds before the pieces start to go, since they came loose one after the other.</summary>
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

    /// <summary>Pieces torn off by a rocket only fade, with the rocket's timing.</summary>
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
            var renderer = piece != null ? PieceShapes.RendererOf(piece) : null;
            if (renderer != null) pieces.Add(new RetiringPiece(renderer, renderer.Owner.LocalScale));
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
        foreach (var (renderer, scale) in pieces)
        {
            if (renderer == null || Vector3.DistanceSquared(renderer.Owner.LocalScale, scale * remaining) < 1e-10f) continue;
            var center = renderer.Bounds.Center;
            renderer.Owner.LocalScale = scale * remaining;
            renderer.Owner.Position += center - renderer.Bounds.Center;
        }
    }

    readonly record struct RetiringPiece(MeshRenderer Renderer, Vector3 Scale);

    readonly record struct RetirementPlan(
        float ShrinkDelay, float ShrinkDuration, float FadeDelay, float FadeDuration, bool IsLinear)
    {
        public float Start => MathF.Min(ShrinkDelay, FadeDelay);

        public float End => MathF.Min(ShrinkDelay + ShrinkDuration, FadeDelay + FadeDuration);
    }
}
