using System.Numerics;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;
using Foundation.Feedbacks;
using Foundation.Haptics;

namespace Core.Gameplay;

/// <summary>What a toy looks like, whole and broken, how it sounds, and how its pieces fly.</summary>
public sealed class ObstacleCommon : Component
{
    /// <summary>Seconds between the sounds of any two bumps: a tower that topples rattles, and leaves room for the hits.</summary>
    const float BumpSoundInterval = 0.05f;

    static double s_nextBumpSound;

    [Authored] SceneObject? m_renderer;
    [Authored] SceneObject? m_brokenPiecesRoot;
    [Authored] SceneObject? m_pierceBrokenPiecesRoot;
    [Authored] Feedback? m_hitFeedback;
    [Authored] Feedback? m_explodeFeedback;

    List<SceneObject>? m_brokenPieces;
    List<SceneObject>? m_pierceBrokenPieces;

    /// <summary>The speed at which pieces burst away from the middle.</summary>
    [Authored] public float BreakForce { get; set; } = 2;

    /// <summary>Pieces so far from the middle don't feel the burst.</summary>
    [Authored] public float BreakRadius { get; set; } = 2;

    /// <summary>How far below the toy the burst comes from, which throws the pieces up.</summary>
    [Authored] public float BreakUpwards { get; set; } = 0.5f;

    /// <summary>No piece leaves faster than this.</summary>
    [Authored] public float BreakMaxSpeed { get; set; } = 4;

    /// <summary>The fastest tumbling of pieces, in degrees a second.</summary>
    [Authored] public float BreakSpin { get; set; } = 360;

    /// <summary>Played on hits.</summary>
    public Feedback? HitFeedback => m_hitFeedback;

    /// <summary>Played when the toy breaks or explodes.</summary>
    public Feedback? ExplodeFeedback => m_explodeFeedback;

    /// <summary>Shows the toy as long as it is whole.</summary>
    public SceneObject? Renderer => m_renderer;

    /// <summary>Holds the pieces; switched off until the toy breaks.</summary>
    public SceneObject? BrokenPiecesRoot => m_brokenPiecesRoot;

    public List<SceneObject> BrokenPieces => m_brokenPieces ??= FindPieces(m_brokenPiecesRoot);

    /// <summary>
    /// Alternative pieces for a toy that a rocket bores through, for toys whose usual break doesn't shatter (a can only
    /// crumples). Defaults to the usual pieces.
    /// </summary>
    public SceneObject? PierceBrokenPiecesRoot => m_pierceBrokenPiecesRoot;

    public List<SceneObject> PierceBrokenPieces => m_pierceBrokenPieces ??= FindPieces(m_pierceBrokenPiecesRoot);

    public override void OnStart()
    {
        if (m_renderer == null || m_brokenPiecesRoot == null) return;
        var whole = m_renderer.GetBelow<MeshRenderer>(includeInactive: true);
        foreach (var piece in m_brokenPiecesRoot.GetAllBelow<MeshRenderer>(includeInactive: true))
        {
            var material = piece.Material == null && whole != null ? whole.Material : piece.Material;
            if (material != null) piece.Prepare(material);
        }
    }

    /// <summary>Vibration only; where nothing can vibrate, a soft sound stands in for it.</summary>
    /// <param name="strength">From 0 to 1.</param>
    public void PlayBump(float strength)
    {
        if (HapticPlayer.Enabled)
        {
            m_hitFeedback?.Play(strength, Feedback.Type.Haptic);
        }
        else if (Time.Now >= s_nextBumpSound)
        {
            s_nextBumpSound = Time.Now + BumpSoundInterval;
            m_hitFeedback?.Play(strength, Feedback.Type.Sfx);
        }
    }

    /// <summary>Sends the pieces of a broken toy off.</summary>
    /// <param name="center">Of the toy.</param>
    /// <param name="inherited">What they take along of its velocity.</param>
    /// <param name="burst">They fly apart, too.</param>
    public void ScatterPieces(Vector3 center, Vector3 inherited, bool burst)
    {
        var kicks = new List<PieceKick>(BrokenPieces.Count);
        foreach (var piece in BrokenPieces)
        {
            var body = piece != null ? piece.Get<Rigidbody>() : null;
            if (body != null)
                kicks.Add(new PieceKick(body, burst ? BurstVelocity(body, center) : Vector3.Zero, RandomBreakSpin()));
        }

        if (kicks.Count == 0) return;
        var settings = ObstacleBreakSettings.Current;
        BrokenPieceBurst.Schedule(
            m_brokenPiecesRoot!, [.. kicks], inherited, settings.BurstDelaySteps, settings.BurstRampSteps);
    }

    /// <summary>In radians a second.</summary>
    public Vector3 RandomBreakSpin() =>
        BreakSpin > 0 ? Rng.Shared.OnSphere() * (Rng.Shared.Value * BreakSpin * Angles.ToRadians) : Vector3.Zero;

    /// <summary>Away from a point below the toy's middle.</summary>
    Vector3 BurstVelocity(Rigidbody piece, Vector3 center)
    {
        if (BreakForce <= 0) return Vector3.Zero;
        var way = piece.WorldCenterOfMass - (center - new Vector3(0, BreakUpwards, 0));
        float distance = way.Length();
        var direction = distance > 1e-4f ? way / distance : Vector3.UnitY;
        float share = BreakRadius > 0 ? Math.Clamp(1 - distance / BreakRadius, 0, 1) : 1;
        return direction * MathF.Min(share * BreakForce, BreakMaxSpeed);
    }

    /// <summary>Pieces without a material of their own look like the toy, except for the figure painted on it.</summary>
    List<SceneObject> FindPieces(SceneObject? root)
    {
        var pieces = new List<SceneObject>();
        if (root == null) return pieces;
        var whole = m_renderer != null ? m_renderer.GetBelow<MeshRenderer>(includeInactive: true) : null;
        foreach (var body in root.GetAllBelow<Rigidbody>(includeInactive: true))
        {
            pieces.Add(body.Owner);
            var renderer = PieceShapes.RendererOf(body.Owner);
            if (whole == null || whole.Material == null || renderer == null || renderer.Materials.Length > 0) continue;
            renderer.Materials = whole.Materials;
            var pattern = whole.Material.Values.GetVector(ToyMaterial.PatternValue);
            renderer.Overrides.Set(ToyMaterial.PatternValue, pattern with { Y = (int)ToyFigure.None });
        }

        return pieces;
    }
}
