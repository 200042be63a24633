namespace Core.Gameplay;

/// <summary>How the rocket of the piercing booster flies, and what it does to toys on its way.</summary>
public sealed class PiercingSettings
{
    /// <summary>The rocket ignores gravity; otherwise it flies in the arc of a ball.</summary>
    [Authored] public bool StraightFlight { get; set; } = true;

    /// <summary>Degrees by which a straight flight starts above its target.</summary>
    [Authored] public float LaunchLift { get; set; } = 30;

    /// <summary>Seconds before it bends towards the target.</summary>
    [Authored] public float LiftHold { get; set; } = 0.1f;

    /// <summary>Seconds that the bend takes.</summary>
    [Authored] public float LiftBlend { get; set; } = 0.25f;

    /// <summary>Toys this near to the flight path are hit; 0 for the rocket's own radius.</summary>
    [Authored] public float BoreRadius { get; set; } = 0.3f;

    /// <summary>The share of speed left after each toy.</summary>
    [Authored] public float Retention { get; set; } = 1;

    /// <summary>Pushes the neighbours of a toy that was hit away from it.</summary>
    [Authored] public float OutwardForce { get; set; } = 8;

    [Authored] public float OutwardRadius { get; set; } = 2;

    /// <summary>The speed of a toy that was hit, along the flight.</summary>
    [Authored] public float Push { get; set; } = 22;

    [Authored] public bool DebrisKick { get; set; } = true;

    [Authored] public float DebrisKickForce { get; set; } = 4;

    /// <summary>Degrees.</summary>
    [Authored] public float DebrisKickSpread { get; set; } = 180;

    [Authored] public float DebrisScale { get; set; } = 0.2f;

    /// <summary>How many pieces fly for each one of the toy.</summary>
    [Authored] public int DebrisMultiplier { get; set; } = 10;

    [Authored] public float DebrisSpread { get; set; } = 0.15f;

    [Authored] public float DebrisRotation { get; set; } = 1;

    /// <summary>Let the pieces fade by the two times below, not by the toy's own.</summary>
    [Authored] public bool OverrideDebrisFade { get; set; } = true;

    [Authored] public float DebrisFadeDelay { get; set; }

    [Authored] public float DebrisFadeDuration { get; set; } = 1;

    /// <summary>Shown at each toy.</summary>
    [Authored] public SceneObject? HitVfx { get; set; }

    /// <summary>Runs through a toy as it falls apart.</summary>
    [Authored] public SceneObject? ImpactVfx { get; set; }

    [Authored] public float ImpactStepDelay { get; set; } = 0.05f;

    [Authored] public float MaxRippleDuration { get; set; } = 1;

    [Authored] public float RippleEase { get; set; } = 1.5f;

    /// <summary>Bouncers throw the rocket back instead of breaking.</summary>
    [Authored] public bool RicochetOffBouncers { get; set; }

    /// <summary>Scales the world's gravity while the rocket is among toys.</summary>
    [Authored] public float GravityMultiplier { get; set; }

    [Authored] public float ImpactShakeStrength { get; set; } = 1;

    /// <summary>The layers on which the rocket explodes.</summary>
    [Authored] public LayerMask ExplodeOn { get; set; }

    [Authored] public SceneObject? ExplosionVfx { get; set; }

    [Authored] public float FadeOutDuration { get; set; } = 0.5f;

    /// <summary>Seconds into the fade at which the exhaust is detached.</summary>
    [Authored] public float ExhaustStopDelay { get; set; } = 0.15f;

    [Authored] public float WaterEntrySpeed { get; set; } = 20;
}
