using System.Text.Json;
using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.LiveOps.BrumoLeague;

/// <summary>
/// The server may name the tier in which a player begins. Its answer is cached, and applies until the first week.
/// </summary>
public sealed partial class BrumoLeagueService
{
    const string SeedContext = "brumo-league-seed", SeedTag = LogTag + "[seed]";
    const string SeedVersionKey = "brumo_league_seed_version", SeedLeagueKey = "brumo_league_seed_league";
    const int NoSeed = -1;

    bool m_backendHooked;

    static int KnownSeedVersion => int.CreateSaturating(Config.Get(SeedVersionKey, 0L));

    static BrumoLeagueTier? SeedTier =>
        Config.Get(SeedLeagueKey, NoSeed) is var seed and not NoSeed ? BrumoLeagueTiers.Clamp(seed) : null;

    /// <summary>For testers: logs what the server would answer, and stores nothing.</summary>
    public static async Promise TestFetchSeedAsync()
    {
        try
        {
            int known = KnownSeedVersion;
            if (await BackendService.Instance.GetBakedDataAsync(SeedContext, known) is not { } answer)
            {
                Log.Message($"{SeedTag} no answer (offline or call failed); keeping v{known}.");
                return;
            }

            string json = answer.Json ?? "";
            Log.Message(
                $"{SeedTag} code={answer.Code} version={answer.Version} known={known} "
                + $"json={(json.Length > 0 ? json : "<none>")}");
            if (json.Length == 0) return;
            if (LiveOpsJson.Read<BrumoLeagueSeedDto>(json) is not { } seed) Log.Warning($"{SeedTag} parsed to null: {json}");
            else Log.Message($"{SeedTag} league={seed.League} ({BrumoLeagueTiers.Clamp(seed.League)}) — TEST ONLY, not applied.");
        }
        catch (Exception exception) { Log.Warning($"{SeedTag} fetch failed: {exception}"); }
    }

    public override void OnQuit()
    {
        if (m_backendHooked) BackendService.Instance.Connected -= OnBackendConnected;
        m_backendHooked = false;
    }

    /// <summary>Whatever goes wrong, the cached seed stays.</summary>
    public void ApplySeedAnswer(GetBakedDataResponseDto answer)
    {
        if (answer.Code is BakedDataCodes.Data or BakedDataCodes.NoData)
            StoreSeed(answer.Version, answer.Code == BakedDataCodes.Data ? answer.Json : null);
        else if (answer.Code != BakedDataCodes.NotModified) Log.Warning($"{SeedTag} unknown code '{answer.Code}' — keeping cache.");
        ApplySeedTierIfUnenrolled();
    }

    static string? SeededLeagueId() => SeedTier is { } tier ? BrumoLeagueTiers.Id(tier) : null;

    static void StoreSeed(long version, string? json)
    {
        BrumoLeagueTier? tier = null;
        if (!string.IsNullOrEmpty(json) && (tier = ReadSeed(json)) == null) return;

        Config.Set(SeedVersionKey, version, ConfigFlags.Synced);
        Config.Set(SeedLeagueKey, (int?)tier ?? NoSeed, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
        Log.Message(tier == null
            ? $"{SeedTag} no row for this player (v{version}); cleared." : $"{SeedTag} start league {tier} (v{version}).");
    }

    static BrumoLeagueTier? ReadSeed(string json)
    {
        try
        {
            if (LiveOpsJson.Read<BrumoLeagueSeedDto>(json) is { } seed) return BrumoLeagueTiers.Clamp(seed.League);
            Log.Warning($"{SeedTag} parsed to null, keeping cache: {json}");
        }
        catch (JsonException exception) { Log.Warning($"{SeedTag} unparseable, keeping cache: {json} ({exception.Message})"); }

        return null;
    }

    void HookBackend()
    {
        if (m_backendHooked) return;
        m_backendHooked = true;
        BackendService.Instance.Connected += OnBackendConnected;
        if (BackendService.Instance.IsConnected) OnBackendConnected();
    }

    void OnBackendConnected() => RefreshSeedAsync().Forget();

    async Promise RefreshSeedAsync()
    {
        try
        {
            if (await BackendService.Instance.GetBakedDataAsync(SeedContext, KnownSeedVersion) is { } answer)
                ApplySeedAnswer(answer);
        }
        catch (Exception exception) { Log.Warning($"{SeedTag} refresh failed: {exception}"); }
    }

    void ApplySeedTierIfUnenrolled()
    {
        if (EverEnrolled || SeedTier is not { } tier || tier == Tier) return;
        State.Tier = tier;
        SaveAndNotify();
    }
}
