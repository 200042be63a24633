using System.Text.Json.Serialization;

namespace Core.LiveOps.WelcomeBack;

/// <summary>The document of the comeback gift.</summary>
public sealed record WelcomeBackConfigDto([property: JsonPropertyName("tiers")] List<WelcomeBackTierDto?>? Tiers);
