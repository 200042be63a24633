namespace Core.LiveOps.TowerTrap;

/// <summary>The heights of a tower. Station 0 is its foot, and each win leads one station up, the last to the top.</summary>
public readonly record struct TowerTrapTowerLayout(
    float StartY, float FirstPlatformY, float PlatformSpacing, float TopGap, float TopHeight, bool FirstPlatformOnRight)
{
    /// <summary>Keeps rounding from dropping a copy that stands just at the end of its row.</summary>
    const float RepeatTolerance = 0.0001f;

    public static int RepeatCount(float startY, float endY, float spacing) =>
        endY < startY ? 0 : spacing <= 0 ? 1 : (int)((endY - startY) / spacing + RepeatTolerance) + 1;

    /// <summary>How far the view is scrolled up when the target stands at that share of its height.</summary>
    public static float ScrollOffset(float targetY, float viewportHeight, float contentHeight, float focus) =>
        Math.Clamp(targetY - Math.Clamp(focus, 0, 1) * viewportHeight, 0, MathF.Max(0, contentHeight - viewportHeight));

    public float PlatformY(int station) => FirstPlatformY + PlatformSpacing * (station - 1);

    public float TopY(int requiredWins) => (requiredWins < 2 ? StartY : PlatformY(requiredWins - 1)) + TopGap;

    public float ArtHeight(int requiredWins) => TopY(requiredWins) + TopHeight;

    public float StationY(int station, int requiredWins) =>
        station < 1 ? StartY : station < requiredWins ? PlatformY(station) : TopY(requiredWins);

    public float EdgeY(TowerTrapTowerEdge edge, int requiredWins) =>
        edge == TowerTrapTowerEdge.ArtTop ? ArtHeight(requiredWins) : TopY(requiredWins);

    public bool IsOnRight(int station) => int.IsOddInteger(station) == FirstPlatformOnRight;
}

/// <summary>A height of the tower that depends on the number of wins.</summary>
public enum TowerTrapTowerEdge
{
    TopStation,

    /// <summary>The end of all that stands above the top station.</summary>
    ArtTop,
}
