using Engine.Maths;

namespace Core.Boosters;

/// <summary>How the toys that the wand chose float up.</summary>
public sealed class FairyDustLiftSettings
{
    [Authored] public float LiftHeight { get; set; } = 3;

    /// <summary>How far the toys rise at least, even where the top of the screen is nearer.</summary>
    [Authored] public float MinLiftHeight { get; set; } = 1;

    /// <summary>The share of the screen's height that stays free above them.</summary>
    [Authored] public float TopScreenMargin { get; set; } = 0.05f;

    [Authored] public float LiftSeconds { get; set; } = 1.2f;

    [Authored] public Curve LiftCurve { get; set; } = Curve.EaseInOut(0, 0, 1, 1);

    /// <summary>How far they spread from their common middle.</summary>
    [Authored] public float DriftAmount { get; set; } = 0.35f;

    /// <summary>Weightless from the moment they are chosen.</summary>
    [Authored] public bool HoldWhenChosen { get; set; } = true;

    [Authored] public float LinearDamping { get; set; } = 4;

    [Authored] public float AngularDamping { get; set; } = 4;

    /// <summary>Proportional gain: speed towards the target position per unit of distance.</summary>
    [Authored] public float FollowGain { get; set; } = 8;

    [Authored] public float MaxSpeed { get; set; } = 3.5f;

    /// <summary>The toys slip out from between their neighbours without dragging them along.</summary>
    [Authored] public bool Frictionless { get; set; } = true;

    [Authored] public bool DisableCollisions { get; set; }

    [Authored] public bool TumbleEnabled { get; set; } = true;

    [Authored] public float TumbleSpeedDeg { get; set; } = 40;

    [Authored] public float TumbleRampSeconds { get; set; } = 0.5f;

    /// <summary>A toy drifts and tumbles only where nothing else is in its way.</summary>
    [Authored] public bool RequireClearance { get; set; } = true;

    [Authored] public float ClearanceMargin { get; set; } = 0.15f;
}
