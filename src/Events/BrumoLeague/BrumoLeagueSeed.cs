using System.Text.Json;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The tier in which a player begins, which the server may name. Its answer is cached.</summary>
/// <param name="changed">Called after every answer.</param>
sealed class BrumoLeagueSeed(Action changed)
{
    const string Context = "brumo-league-seed", LogTag = BrumoLeagueService.LogTag + "[seed]";
    const string VersionKey = "brumo_league_seed_version", LeagueKey = "brumo_league_seed_league";
    const int None = -1;

    bool m_isListening;

    /// <summary>Null if the server has named none.</summary>
    public static BrumoLeagueTier? Tier =>
        Config.Get(LeagueKey, None) is var seed and not None ? BrumoLeagueTiers.Clamp(seed) : null;

    /// <summary>The name of that tier in analytics.</summary>
    public static string? TierId => Tier is { } tier ? BrumoLeagueTiers.Id(tier) : null;

    /// <summary>The save that the answer belongs to is in use. While another one takes its place, nothing can be stored.</summary>
    static bool CanStore => BackendService.Instance.IsConnected
        && !PlayerSaveService.Instance.IsResetPending && !PlayerSaveService.Instance.IsSwitchResetPending;

    static int KnownVersion => int.CreateSaturating(Config.Get(VersionKey, 0L));

    /// <summary>For testers: logs what the server would answer, and stores nothing.</summary>
    public static async Promise TestFetchAsync()
    {
        try
        {
            int known = KnownVersion;
            if (await BackendService.Instance.GetBakedDataAsync(Context, known) is not { } answer)
            {
                Log.Message($"{LogTag} no answer (offline or call failed); keeping v{known}.");
                return;
            }

            string json = answer.Json ?? "";
            Log.Message(
                $"{LogTag} code={answer.Code} version={answer.Version} known={known} "
                + $"json={(json.Length > 0 ? json : "<none>")}");
            if (json.Length == 0) return;
            if (LenientJson.Read<BrumoLeagueSeedDto>(json) is not { } seed) Log.Warning($"{LogTag} parsed to null: {json}");
            else Log.Message($"{LogTag} league={seed.League} ({BrumoLeagueTiers.Clamp(seed.League)}) — TEST ONLY, not applied.");
        }
        catch (Exception exception) { Log.Warning($"{LogTag} fetch failed: {exception}"); }
    }

    public void Listen()
    {
        if (m_isListening) return;
        m_isListening = true;
        BackendService.Instance.Connected += Refresh;
        PlayerSaveService.Instance.ResetCompleted += Refresh;
        Refresh();
    }

    public void StopListening()
    {
        BackendService.Instance.Connected -= Refresh;
        PlayerSaveService.Instance.ResetCompleted -= Refresh;
        m_isListening = false;
    }

    /// <summary>Whatever goes wrong, the cached seed stays.</summary>
    public void Apply(GetBakedDataResponseDto answer)
    {
        if (answer.Code is BakedDataCodes.Data or BakedDataCodes.NoData)
            Store(answer.Version, answer.Code == BakedDataCodes.Data ? answer.Json : null);
        else if (answer.Code != BakedDataCodes.NotModified) Log.Warning($"{LogTag} unknown code '{answer.Code}' — keeping cache.");
        changed();
    }

    static void Store(long version, string? json)
    {
        BrumoLeagueTier? tier = null;
        if (!string.IsNullOrEmpty(json) && (tier = Read(json)) == null) return;

        Config.Set(VersionKey, version, ConfigFlags.Synced);
        Config.Set(LeagueKey, (int?)tier ?? None, ConfigFlags.Synced);
        Log.Message(tier == null
            ? $"{LogTag} no row for this player (v{version}); cleared." : $"{LogTag} start league {tier} (v{version}).");
    }

    static BrumoLeagueTier? Read(string json)
    {
        try
        {
            if (LenientJson.Read<BrumoLeagueSeedDto>(json) is { } seed) return BrumoLeagueTiers.Clamp(seed.League);
            Log.Warning($"{LogTag} parsed to null, keeping cache: {json}");
        }
        catch (JsonException exception) { Log.Warning($"{LogTag} unparseable, keeping cache: {json} ({exception.Message})"); }

        return null;
    }

    void Refresh()
    {
        if (CanStore) RefreshAsync().Forget();
    }

    async Promise RefreshAsync()
    {
        try
        {
            if (await BackendService.Instance.GetBakedDataAsync(Context, KnownVersion) is { } answer && CanStore) Apply(answer);
        }
        catch (Exception exception) { Log.Warning($"{LogTag} refresh failed: {exception}"); }
    }
}
