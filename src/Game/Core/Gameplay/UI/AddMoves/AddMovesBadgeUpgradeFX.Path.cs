using System.Numerics;
using Core.UI;
using Engine.Input;
using Engine.UI;
using Foundation.Unmanaged;

namespace Core.Gameplay.UI;

/// <summary>Where the small badge appears and how it comes down, in this object's own space.</summary>
public sealed partial class AddMovesBadgeUpgradeFX
{
    /// <summary>From the badge to the spawn point.</summary>
    [Authored] Vector2 m_spawnOffset = new(150, 800);

    /// <summary>When set, the flyer spawns midway between its top edge and the top of the safe area.</summary>
    [Authored] Rect? m_spawnGapBottom;

    /// <summary>How far below that middle it spawns.</summary>
    [Authored] float m_spawnAnchorAboveCentre;

    [Authored] TweenSettings m_flightTween = new();

    /// <summary>From the middle of the straight line to the curve's control point.</summary>
    [Authored] Vector2 m_flightArc = new(140, 60);

    [Authored] int m_flightSamples = 32;

    TweenHandle m_flightHandle;

    Vector3 PlaceOf(Image badge) => Owner.ToLocal(badge.Owner.Position) with { Z = 0 };

    Vector3 SpawnPoint(Image badge)
    {
        var point = PlaceOf(badge) + new Vector3(m_spawnOffset, 0);
        var safeTop = new Vector2(Screen.Width / 2f, Screen.SafeArea.Max.Y);
        if (m_spawnGapBottom == null || !Owner.TryGet(out Rect? own) || !own.TryFromScreen(safeTop, out var top)) return point;
        var gapBottom = Owner.ToLocal(m_spawnGapBottom.Owner.ToWorld(new Vector3(m_spawnGapBottom.Area.Max, 0)));
        return point with { Y = (gapBottom.Y + top.Y) / 2 - m_spawnAnchorAboveCentre };
    }

    void StartFlight(SceneObject flyer, Vector3 to)
    {
        m_flightHandle.Kill();
        if (m_flightTween.Duration <= 0)
        {
            flyer.LocalPosition = to;
            return;
        }

        var from = flyer.LocalPosition;
        using var controls = new UList<Vector3>(3, Allocator.Temp);
        controls.Add(from);
        controls.Add((from + to) / 2 + new Vector3(m_flightArc, 0));
        controls.Add(to);
        using var samples = Bezier.GenerateSamples(controls, m_flightSamples);
        var path = new TweenPathData(samples.AsSpan(), TweenPathDurationMode.DistanceBased);
        m_flightHandle = flyer.JTLocalPath(path, m_flightTween.Duration, m_flightTween.Ease).SetDelay(m_flightTween.Delay);
    }

    public sealed class TweenSettings
    {
        [Authored] public float Duration { get; set; } = 0.4f;

        [Authored] public EaseSelector Ease { get; set; } = JTEase.InOutCubic;

        [Authored] public float Delay { get; set; }
    }
}
