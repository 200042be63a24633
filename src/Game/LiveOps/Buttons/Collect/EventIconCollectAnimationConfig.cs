using System.Numerics;
using Engine.Maths;

namespace Core.LiveOps;

/// <summary>The shape of an icon's jump into a menu button, the same for all events.</summary>
public sealed class EventIconCollectAnimationConfig : DataAsset
{
    const int Segments = 32;

    [Authored] public float SpawnDistance { get; set; } = 150;

    /// <summary>How far the icon first swings away from the button, and up.</summary>
    [Authored] public Vector2 StretchOffset { get; set; } = new(52.5f, 0);

    [Authored] public float MaxHeight { get; set; } = 140;

    [Authored]
    public Curve HeightCurve { get; set; } =
        new(new(0, 0, 0, 0), new(0.3f, 0.489f, 2.379f, 2.379f), new(0.634f, 1, 0, 0), new(1, 0, -5.746f, -5.746f));

    [Authored] public float ArcControlPercent { get; set; }

    [Authored] public float FlightDuration { get; set; } = 0.8f;

    [Authored] public EaseSelector FlightEase { get; set; } = JTEase.InBack;

    /// <summary>A quartic Bezier curve with the height curve on top. It ends exactly at the target.</summary>
    public Vector3[] GetFlightPath(Vector2 start, Vector2 target)
    {
        float arc = Math.Clamp(ArcControlPercent, 0, 1);
        var away = start + StretchOffset * new Vector2(start.X < target.X ? -1 : 1, 1);
        var early = target with { X = float.Lerp(start.X, target.X, arc) };
        var late = target with { X = float.Lerp(target.X, start.X, arc) };

        var points = new Vector3[Segments + 1];
        for (int i = 0; i < Segments; i++)
        {
            float t = (float)i / Segments, u = 1 - t;
            var point =
                u * u * u * (u * start + 4 * t * away) + 6 * u * u * t * t * early + t * t * t * (4 * u * late + t * target);
            points[i] = new Vector3(point.X, point.Y + HeightCurve.Evaluate(t) * MaxHeight, 0);
        }

        points[Segments] = new Vector3(target, 0);
        return points;
    }
}
