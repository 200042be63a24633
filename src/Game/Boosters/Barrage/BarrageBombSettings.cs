using Foundation.Feedbacks;

namespace Core.Boosters;

/// <summary>How a bomb of the barrage lands, burns and blasts.</summary>
public sealed class BarrageBombSettings
{
    /// <summary>Seconds from the landing to the blast.</summary>
    [Authored] public float FuseSeconds { get; set; } = 1;

    /// <summary>A bomb that has hit nothing by then is taken away.</summary>
    [Authored] public float MaxFlightSeconds { get; set; } = 3;

    /// <summary>How far before the surface a bomb sits.</summary>
    [Authored] public float SurfaceOffset { get; set; } = 0.1f;

    /// <summary>Radius of the sphere that is swept along the flight.</summary>
    [Authored] public float CastRadius { get; set; } = 0.12f;

    [Authored] public SceneObject? ImpactVfx { get; set; }

    [Authored] public Feedback? ImpactFeedback { get; set; }

    [Authored] public Feedback? FuseFeedback { get; set; }

    /// <summary>The change of speed at the middle of the blast.</summary>
    [Authored] public float BlastSpeed { get; set; } = 12;

    [Authored] public float BlastRadius { get; set; } = 6;

    /// <summary>How far below the bomb the push comes from, which throws toys up.</summary>
    [Authored] public float BlastUpwards { get; set; } = 1;

    [Authored] public SceneObject? ExplosionVfx { get; set; }

    [Authored] public Feedback? ExplodeFeedback { get; set; }

    /// <summary>For tuning: a line in the log for each blast.</summary>
    [Authored] public bool LogBlast { get; set; }

    /// <summary>Sets off explosive toys near the blast.</summary>
    [Authored] public bool ChainDetonateTnt { get; set; } = true;

    [Authored] public float AutoTriggerTntRange { get; set; } = 2.5f;

    /// <summary>How fast the fire reaches them.</summary>
    [Authored] public float AutoTriggerTntSpeed { get; set; } = 20;
}
