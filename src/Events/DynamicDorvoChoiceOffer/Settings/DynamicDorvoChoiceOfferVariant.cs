using Core.LiveOps.ChoiceOffers;
using Engine.Content;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>A skin of the themed choice: its id in the settings, its pack and its three templates.</summary>
public sealed class DynamicDorvoChoiceOfferVariant
{
    [Authored] public string Id { get; set; } = "";

    /// <summary>If false, its sale window is ignored and its pack isn't fetched.</summary>
    [Authored] public bool Enabled { get; set; } = true;

    [Authored] public string FeatureKey { get; set; } = "";
    [Authored] public TemplateReference? ButtonRef { get; set; }
    [Authored] public TemplateReference? CanvasRef { get; set; }
    [Authored] public TemplateReference? ResultsRef { get; set; }

    public string TrimmedId => Id.Trim();

    public string? OwnFeatureKey => SettingText.FirstNotBlank(FeatureKey);

    public bool HasButton => ButtonRef is { IsValid: true };

    public bool HasCanvas => CanvasRef is { IsValid: true };

    public bool HasResults => ResultsRef is { IsValid: true };

    public bool IsSelectable => Enabled && !string.IsNullOrWhiteSpace(Id);

    public static bool IdsEqual(string? a, string? b) =>
        a.AsSpan().Trim().Equals(b.AsSpan().Trim(), StringComparison.OrdinalIgnoreCase);
}
