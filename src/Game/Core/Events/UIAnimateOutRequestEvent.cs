namespace Core.Events;

/// <summary>Asks the elements of the menu to animate out.</summary>
public struct UIAnimateOutRequestEvent : IEvent
{
    public readonly bool IsConsumed => false;

    /// <inheritdoc cref="UIAnimateInRequestEvent.SourceId"/>
    public string? SourceId { get; set; }

    public bool Instant { get; set; }

    /// <inheritdoc cref="UIAnimateInRequestEvent.Edges"/>
    public UIEdge Edges { get; set; }
}
