using Engine.Drawing;
using Engine.Physics;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>What a toy looks like, whole and broken, how it sounds, and how its pieces fly.</summary>
public sealed class ObstacleCommon : Component
{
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
