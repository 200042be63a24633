using Engine.Content;

namespace Core.LiveOps;

/// <summary>The file at-stake.xml of an event: its card in the warning.</summary>
public sealed class EventWarningCard : DataAsset
{
    [Authored] public string Event { get; set; } = "";

    /// <summary>A template derived from features/event-warnings/Card, with an <see cref="EventWarningInfo"/>.</summary>
    [Authored] public TemplateReference Prefab { get; set; } = null!;

    /// <summary>The card is left out while this pack is missing.</summary>
    [Authored] public string FeatureKey { get; set; } = "";
}
