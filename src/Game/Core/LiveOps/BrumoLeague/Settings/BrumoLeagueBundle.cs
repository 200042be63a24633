namespace Core.LiveOps.BrumoLeague;

/// <summary>The league's remote document.</summary>
public static class BrumoLeagueBundle
{
    static readonly LiveOpsDocument<BrumoLeagueBundleDto> s_document = new("brumo_league_config", BrumoLeagueService.LogTag);

    public static BrumoLeagueBundleDto? Doc => s_document.Doc;

    public static BrumoLeagueBundleDto? Parse(string? raw) => s_document.Parse(raw);
}
