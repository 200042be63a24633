namespace Core.UI;

/// <summary>Which label of a reward tile shows the amount.</summary>
public enum CountLabelPlacement
{
    /// <summary>Below the icon for coins, points and durations; on its corner for things that are counted one by one.</summary>
    ByType = 0,
    Center = 1,
    Corner = 2,
}
