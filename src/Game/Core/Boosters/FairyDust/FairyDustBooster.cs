using System.Numerics;
using Core.Gameplay;
using Core.Texts;
using Engine.Drawing;
using Foundation.Feedbacks;

namespace Core.Boosters;

/// <summary>Magic Wand: takes the cannon's place, and at its cast the topmost toys light up, float away and pop.</summary>
public sealed partial class FairyDustBooster : Booster
{
    public const string NothingToLiftKey = "booster.fairy_dust.nothing_to_lift";

    [Authored] int m_itemCount = 6;

    [Authored]
    List<ObstacleType> m_excludedTypes =
    [
        ObstacleType.Wormhole, ObstacleType.BlueMagnet, ObstacleType.RedMagnet, ObstacleType.Pinata, ObstacleType.Tnt,
        ObstacleType.Bouncer,
    ];

    /// <summary>Toys that are falling anyway aren't worth the magic.</summary>
    [Authored] bool m_skipAirborne = true;

    /// <summary>How long the wand stays after the use.</summary>
    [Authored] float m_introSeconds = 3.2f;

    /// <summary>The longest wait for the wand's animation to report its cast.</summary>
    [Authored] float m_castSeconds = 2;

    [Authored] Feedback? m_castFeedback;
    [Authored] FairyDustTrailSettings m_trail = new();

    /// <summary>How long all glow before they rise.</summary>
    [Authored] float m_highlightSeconds = 0.4f;

    [Authored] bool m_glowEnabled = true;
    [Authored] Material? m_glowMaterial;
    [Authored] SceneObject? m_glowParticles;
    [Authored] FairyDustGlowSettings m_glow = new();
    [Authored] FairyDustLiftSettings m_lift = new();
    [Authored] Feedback? m_liftFeedback;
    [Authored] float m_holdAtTopSeconds = 0.2f;
    [Authored] SceneObject? m_popVfx;

    /// <summary>One effect for each cell of a toy, instead of one that is scaled.</summary>
    [Authored] bool m_popVfxPerCell = true;

    /// <summary>The effect's scales for the smallest and the largest of <see cref="m_popVfxExtentRange"/>.</summary>
    [Authored] Vector2 m_popVfxScaleRange = new(1, 1.5f);

    [Authored] Vector2 m_popVfxExtentRange = new(1, 5);
    [Authored] Feedback? m_popFeedback;

    /// <summary>Scales the sound and vibration of each toy's breaking, since those of many toys add up.</summary>
    [Authored] float m_popBreakStrength = 1;

    [Authored] float m_popStagger = 0.05f;
    [Authored] float m_settleSeconds = 0.4f;

    public override bool IsSequence => true;

    public override void Prewarm()
    {
        if (m_glowEnabled && m_glowMaterial != null) m_glowMaterial.PrepareShader();
    }

    public override void WarmUp(BoosterWarmupStage stage)
    {
        Prewarm();
        stage.Lend(Wand);
        if (m_trail.Active) stage.SpawnEffect(m_trail.Prefab);
        if (m_glowEnabled)
        {
            stage.SpawnGlow(m_glowMaterial);
            stage.SpawnMeshParticles(m_glowParticles);
        }

        stage.SpawnEffect(m_popVfx);
    }

    public override void OnActivate(BallController cannon)
    {
        ShowWand();
        cannon.SetCannonVariant(CannonVariant.None);
    }

    public override void OnDeactivate(BallController cannon) => PutWandAway(cannon);

    public override bool CanRunSequence(out string? warningText)
    {
        warningText = null;
        var level = LevelController.Instance != null ? LevelController.Instance.CurrentLevel : null;
        if (level == null || m_itemCount < 1) return false;
        if (Choose(level).Count > 0) return true;
        warningText = NothingToLiftWarning(level, "activation refused, charge kept");
        return false;
    }

    /// <summary>Logs a warning and returns the message for the player.</summary>
    static string? NothingToLiftWarning(Level level, string outcome)
    {
        Log.Warning($"[FairyDust] Nothing to lift on '{level.Owner.Name}' — {outcome}.");
        return Loc.GetRequired(NothingToLiftKey);
    }

    List<Obstacle> Choose(Level level)
    {
        level.ReleaseSpawnStabilization();
        return FairyDustTargeting.SelectTop(level, m_itemCount, m_excludedTypes, m_skipAirborne);
    }

    float PopVfxScale(Obstacle toy)
    {
        var (smallest, largest) = (m_popVfxExtentRange.X, m_popVfxExtentRange.Y);
        float share = smallest == largest ? 0 : Math.Clamp((toy.LargestExtent - smallest) / (largest - smallest), 0, 1);
        return float.Lerp(m_popVfxScaleRange.X, m_popVfxScaleRange.Y, share);
    }
}
