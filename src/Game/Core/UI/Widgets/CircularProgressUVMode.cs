namespace Core.UI;

/// <summary>How a sprite lies on a <see cref="CircularProgress"/>.</summary>
public enum CircularProgressUVMode
{
    /// <summary>Over the ring's square.</summary>
    Cartesian,

    /// <summary>The picture's width runs along the arc, its height across the ring.</summary>
    Polar,
}
