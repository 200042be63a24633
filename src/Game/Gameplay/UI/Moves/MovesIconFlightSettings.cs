using Core.UI;

namespace Core.Gameplay.UI;

/// <summary>The badge that flies into the ball counter.</summary>
public sealed class MovesIconFlightSettings : IconFlightSettings
{
    public MovesIconFlightSettings() => (Duration, EndScale) = (0.55f, 0.35f);

    [Authored] public EaseSelector AddMovesScaleEase { get; set; } = JTEase.InOutQuad;

    [Authored] public EaseSelector WinStreakScaleEase { get; set; } = JTEase.InOutQuad;

    public EaseSelector ScaleEaseFor(MovesIconFlightSource source) =>
        source == MovesIconFlightSource.WinStreak ? WinStreakScaleEase : AddMovesScaleEase;
}

/// <summary>From where balls fly into the counter.</summary>
public enum MovesIconFlightSource
{
    AddMoves = 0,
    WinStreak = 1,
}
