namespace Core.LiveOps.Traps;

/// <summary>A row of a winner table: how many finish a run, the player included, and the row's weight.</summary>
public sealed record WinnerCountWeight
{
    [Authored] public int WinnerCount { get; set; }
    [Authored] public float Percent { get; set; }

    /// <summary>The first percentage is that of one winner, the second that of two, and so on.</summary>
    public static List<WinnerCountWeight> BuildWinnerTable(params int[] percents) =>
        [.. percents.Select(static (percent, i) => new WinnerCountWeight { WinnerCount = i + 1, Percent = percent })];

    public static List<WinnerCountWeight> DefaultFinalWinnerCountWeights() =>
        BuildWinnerTable(3, 4, 5, 6, 7, 10, 11, 9, 8, 7, 5, 4, 4, 3, 3, 3, 3, 2, 2, 1);
}
