using System.Numerics;
using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.Gameplay.UI;

/// <summary>Flies a badge into the ball counter, which keeps its old number until the landing. It grants nothing.</summary>
public sealed class MovesIconFlightFX : IconFlightFX<MovesIconFlightSettings>
{
    [Authored] Rect? m_target;
    [Authored] MoveCounterView? m_moveCounter;

    public static MovesIconFlightFX? Instance { get; private set; }

    protected override string LogTag => "[AddMoves]";

    protected override Rect? LandingPoint => m_target;

    public override void OnCreate() => Instance = this;

    public override void OnDestroy()
    {
        base.OnDestroy();
        if (ReferenceEquals(Instance, this)) Instance = null;
    }

    /// <param name="source">The image that the badge lifts off; it is disabled at takeoff.</param>
    /// <param name="onFlightEnded">Called once with whether the badge landed.</param>
    public async Promise Play(Image? source, Sprite? icon, MovesIconFlightSource flightSource, Action<bool>? onFlightEnded = null)
    {
        if (source == null || icon == null || !IsActiveAndEnabled)
        {
            onFlightEnded?.Invoke(false);
            return;
        }

        if (!TryBegin(source, onFlightEnded, out var flyer, out int run)) return;
        flyer.Badge!.Sprite = icon;
        flyer.ShowBadge();
        source.Enabled = false;
        flyer.StartTrail();
        if (!await Runs.WaitAsync(run, flyer.StartDelay)) return;

        flyer.ScaleTo(flyer.EndScale, flyer.Duration, flyer.ScaleEaseFor(flightSource));
        flyer.MoveTo(m_target!, bow: Vector2.Zero);
        if (await Runs.WaitAsync(run, flyer.Duration)) await LandAsync(flyer, run);
    }

    protected override void SetCounterHeld(bool isHeld)
    {
        if (m_moveCounter == null) return;
        if (isHeld) m_moveCounter.HoldUpdates();
        else m_moveCounter.ReleaseUpdates();
    }
}
