namespace Foundation.UIComponents;

public sealed class RecyclingScrollViewLayoutSettings
{
    /// <summary>Between two rows.</summary>
    [Authored] public float Spacing { get; set; } = 10;
}
