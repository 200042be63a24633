using System.Text.Json.Nodes;

namespace AppsFlyerSupport;

/// <summary>The attribution SDK's result for a link that opened the game.</summary>
/// <param name="Status">FOUND, NOT_FOUND or ERROR.</param>
/// <param name="RawText">The whole callback, as JSON.</param>
/// <param name="IsDeferred">The game was installed through the link.</param>
public sealed record DeepLinkResult(string Status, JsonObject? DeepLink, string? RawText, bool IsDeferred, string? Error = null);
