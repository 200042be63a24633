using Engine.Maths;
using Foundation.Feedbacks;

namespace Core.Boosters;

/// <summary>How sparkles fly from the wand to the toys.</summary>
public sealed class FairyDustTrailSettings
{
    [Authored] public bool Enabled { get; set; } = true;

    [Authored] public SceneObject? Prefab { get; set; }

    /// <summary>The part of the wand that they leave from.</summary>
    [Authored] public string OriginName { get; set; } = "MagicWand_geo_01";

    [Authored] public float FlightSeconds { get; set; } = 0.5f;

    /// <summary>Seconds between two sparkles.</summary>
    [Authored] public float Stagger { get; set; } = 0.06f;

    [Authored] public Curve FlightCurve { get; set; } = Curve.EaseInOut(0, 0, 1, 1);

    [Authored] public float ArcHeight { get; set; } = 1.2f;

    /// <summary>How far an arc may bend to either side.</summary>
    [Authored] public float ArcSpread { get; set; } = 0.5f;

    [Authored] public bool OrientAlongPath { get; set; }

    [Authored] public Feedback? LandFeedback { get; set; }

    public bool Active => Enabled && Prefab != null;
}
