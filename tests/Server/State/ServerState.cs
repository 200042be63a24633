using System.Globalization;
using System.Text.Json;
using Microsoft.AspNetCore.Http;
using ZarederIdeve.Contracts.Entities.Players;
using ZarederIdeve.Contracts.Entities.Referrals;

namespace Server;

/// <summary>The server's whole state.</summary>
public sealed class ServerState
{
    static readonly JsonSerializerOptions s_json = new() { Converters = { new OpenValueJsonConverter() } };

    public Dictionary<string, Account> Accounts { get; init; } = [];

    /// <summary>Keyed by the id of the request that registered them.</summary>
    public Dictionary<string, Device> Devices { get; init; } = [];

    public List<Session> Sessions { get; init; } = [];

    public Dictionary<string, SignInOffer> Offers { get; init; } = [];

    public Dictionary<string, string> Settings { get; init; } = [];

    public List<ExperimentAssignmentDto> Assignments { get; init; } = [];

    public int SettingsVersion { get; set; } = 1;

    public GetShopResponseDto Shop { get; set; } = new() { ShopVersion = "1" };

    public List<NewsItemDto> News { get; init; } = [];

    /// <summary>JSON documents by name. All have version 1.</summary>
    public Dictionary<string, string> BakedData { get; init; } = [];

    public List<ReferralAttribution> Referrals { get; init; } = [];

    public List<SupportTicket> Tickets { get; init; } = [];

    /// <summary>Where logs are to be uploaded, if not to this server.</summary>
    public string? LogsUrl { get; set; }

    /// <summary>Served at <see cref="TestServer.PackUrl"/>.</summary>
    public byte[] LevelPack { get; set; } = [];

    /// <summary>The country of new accounts.</summary>
    public string CountryCode { get; set; } = "TR";

    /// <summary>The next new install becomes a device of this account.</summary>
    public string? JoinNextInstallTo { get; set; }

    /// <summary>Older builds are told at their login that they must be updated.</summary>
    public int MinBuild { get; set; }

    public bool AsksForRelay { get; set; }

    /// <summary>Tells the games to use Firebase's tokens instead.</summary>
    public bool IsLoginDisabled { get; set; }

    public int LastNumber { get; set; }

    public static ServerState FromJson(string json) => JsonSerializer.Deserialize<ServerState>(json, s_json)!;

    public string ToJson() => JsonSerializer.Serialize(this, s_json);

    /// <summary>The same in every run, so that pictures and logs can be compared.</summary>
    public string NewId(string kind) => $"{kind}-{++LastNumber}";

    public Account CreateAccount()
    {
        string id = NewId("player");
        var player =
            new Player(id, $"B{Accounts.Count + 1:00000}", Player.FirstGeneration, CountryCode, null, null, isSandbox: true);
        return Accounts[id] = new Account { Player = player };
    }

    public void SetRemote(string key, string? value)
    {
        if (value == null) Settings.Remove(key);
        else Settings[key] = value;
        SettingsVersion++;
    }

    public GetRemoteConfigResponseDto RemoteConfig() => new()
    {
        Version = SettingsVersion.ToString(CultureInfo.InvariantCulture),
        Values = new(Settings),
        Assignments = [.. Assignments],
    };

    /// <summary>The games have to sign in again with the keys of their devices.</summary>
    public void RevokeSessions() => Sessions.ForEach(session => session.IsRevoked = true);

    /// <summary>The games have to renew their sessions.</summary>
    public void ExpireTokens() => Sessions.ForEach(session => session.AccessExpires = DateTime.MinValue);

    internal Session OpenSession(string playerId, string deviceId, DateTime now)
    {
        var session = new Session { Id = NewId("session"), PlayerId = playerId, DeviceId = deviceId };
        session.Renew(now);
        Sessions.Add(session);
        return session;
    }

    internal Session? SessionOf(HttpContext request) =>
        Sessions.Find(session => request.Request.Headers.Authorization == "Bearer " + session.AccessToken);

    internal string KindOf(Session session) =>
        Devices.GetValueOrDefault(session.DeviceId)?.PlayerId == session.PlayerId ? "home" : "loaded";
}
