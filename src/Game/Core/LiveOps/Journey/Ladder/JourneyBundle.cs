using Engine.Loop;

namespace Core.LiveOps.Journey;

/// <summary>Cache of the remote document: it stays the same object for as long as its text does.</summary>
public static class JourneyBundle
{
    public const string Key = "journey_config";

    static readonly LiveOpsDocument<JourneyBundleDto> s_document = new(Key, JourneyService.LogTag);

    static JourneyBundle() => FreshStart.Add(ClearCache);

    public static JourneyBundleDto? Doc => s_document.Doc;

    public static JourneyBundleDto? Parse(string? raw) => s_document.Parse(raw);

    public static JourneyBundleDto? ParseLenient(string json) => LiveOpsDocument<JourneyBundleDto>.ParseLenient(json);

    public static void ClearCache() => s_document.ClearCache();
}
