using System.Numerics;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>The pieces of a broken toy shrink and fade, and then the toy is destroyed.</summary>
sealed class DebrisRetirement
{
    const float LowQuality = 0.6f;

    readonly Obstacle m_toy;
    readonly List<SceneObject> m_debris;
    readonly PierceRipple? m_ripple;
    readonly Plan m_plan;

    /// <param name="pieces">All that there are, unless a rocket made more of them.</param>
    /// <param name="ripple">Its last slice comes loose before the first piece goes.</param>
    public DebrisRetirement(Obstacle toy, List<SceneObject> pieces, PierceRipple? ripple)
    {
        (m_toy, m_debris, m_ripple) = (toy, ripple?.Debris ?? pieces, ripple);
        m_plan = ripple is { Hit: { DebrisFadeDelay: >= 0, DebrisFadeDuration: > 0 } hit }
            ? PlanFading(hit, ripple.Duration)
            : PlanShrinking(ripple?.Duration ?? 0);
    }

    /// <summary>Shortens everything while the machine is too slow for many bodies.</summary>
    static float Pace =>
        PhysicsPerformanceManager.Instance != null && PhysicsPerformanceManager.Instance.QualityNormalized < LowQuality
            ? ObstacleBreakSettings.Current.LowQualityDurationScale
            : 1;

    public async Promise RunAsync()
    {
        if (m_plan.Start > 0) await Promise.Wait(m_plan.Start);
        while (m_toy != null && m_ripple is { IsRunning: true }) await Promise.Yield();
        if (m_toy == null) return;

        var settings = ObstacleBreakSettings.Current;
        var pieces = RememberPieces();
        BrokenPieceFader? fader = null;
        for (float elapsed = m_plan.Start; elapsed < m_plan.End;)
        {
            await Promise.Yield();
            if (m_toy == null) return;
            elapsed += Time.Delta;
            Shrink(pieces, settings.ShrinkRemaining(elapsed, m_plan.ShrinkDelay, m_plan.ShrinkDuration));
            if (elapsed < m_plan.FadeDelay) continue;
            fader ??= CreateFader(pieces);
            float alpha = m_plan.IsLinear
                ? ObstacleBreakSettings.Remaining(elapsed, m_plan.FadeDelay, m_plan.FadeDuration)
                : settings.FadeRemaining(elapsed, m_plan.FadeDelay, m_plan.FadeDuration);
            fader.SetAlpha(alpha, settings.ShadowCutoffAlpha);
        }

        m_toy.Owner.Destroy();
    }

    /// <summary>Pieces torn off by a rocket only fade, with the rocket's timing.</summary>
    static Plan PlanFading(in PierceHit hit, float after)
    {
        float delay = hit.DebrisFadeDelay + after, duration = hit.DebrisFadeDuration * Pace;
        return new Plan(delay + duration, 1, delay, duration, IsLinear: true);
    }

    static Plan PlanShrinking(float after)
    {
        var settings = ObstacleBreakSettings.Current;
        return new Plan(
            settings.ShrinkDelay + after, settings.ShrinkDuration * Pace,
            settings.FadeDelay + after, settings.FadeDuration * Pace, IsLinear: false);
    }

    List<Piece> RememberPieces()
    {
        var pieces = new List<Piece>();
        foreach (var piece in m_debris)
        {
            var renderer = piece != null ? PieceShapes.RendererOf(piece) : null;
            if (renderer != null) pieces.Add(new Piece(renderer, renderer.Owner.LocalScale));
        }

        return pieces;
    }

    static BrokenPieceFader CreateFader(List<Piece> pieces)
    {
        var fader = new BrokenPieceFader();
        foreach (var piece in pieces) fader.Add(piece.Renderer, writeDepth: true);
        return fader;
    }

    static void Shrink(List<Piece> pieces, float remaining)
    {
        foreach (var (renderer, scale) in pieces)
        {
            if (renderer == null || Vector3.DistanceSquared(renderer.Owner.LocalScale, scale * remaining) < 1e-10f) continue;
            var center = renderer.Bounds.Center;
            renderer.Owner.LocalScale = scale * remaining;
            renderer.Owner.Position += center - renderer.Bounds.Center;
        }
    }

    readonly record struct Piece(MeshRenderer Renderer, Vector3 Scale);

    readonly record struct Plan(float ShrinkDelay, float ShrinkDuration, float FadeDelay, float FadeDuration, bool IsLinear)
    {
        public float Start => MathF.Min(ShrinkDelay, FadeDelay);

        public float End => MathF.Min(ShrinkDelay + ShrinkDuration, FadeDelay + FadeDuration);
    }
}
