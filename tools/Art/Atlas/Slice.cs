namespace Art.Atlas;

/// <summary>
/// Nine-slice borders: the parts of a picture's body that never stretch. What lies between them is squeezed to a few pixels, as
/// it looks alike all along: the columns always, the rows as far as their gradient allows.
/// </summary>
sealed record Slice(float Left, float Bottom, float Right, float Top)
{
    public const int Columns = 4;

    /// <summary>Rows kept between top and bottom.</summary>
    public int Rows { get; init; } = Columns;

    public static Slice Even(float border) => new(border, border, border, border);
}
