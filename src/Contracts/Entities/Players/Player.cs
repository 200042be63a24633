/*
 * Holds an account as it travels in MessagePack and JSON, along with values that the server keeps
 * or works out for itself. The integer keys are positions in a MessagePack array, with slots 0 to
 * 37, so changing or reusing a key makes a peer with the older layout read the wrong field.
 * TeamMember and TeamJoinRequest copy the name, picture and premium expiry from here, and their
 * copied names and expiries go stale until their Update is called.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players.Auth;

namespace ZarederIdeve.Contracts.Entities.Players;

/// <summary>The server's record of an account. The gaps among the keys belong to fields that are no longer sent.</summary>
[MessagePackObject]
public sealed class Player
{
    public const int FirstGeneration = 1;

    /// <summary>
    /// Deserializers start here and then fill the properties, so the fallbacks of the other
    /// constructor do not run: a player read with a null username keeps null.
    /// </summary>
    [SerializationConstructor]
    public Player() { }

    public Player(string? id, string? shortId, int generation, string? countryCode, ProfilePictureInfo? profilePicture,
        string? username, bool isSandbox)
    {
        (Id, ShortId, Generation, CountryCode, IsSandbox) = (id, shortId, generation, countryCode, isSandbox);
        // Null alone triggers the fallback, so an empty name stays empty. With shortId "AB12" the
        // name becomes "Player_AB12".
        Username = username ?? "Player_" + shortId;
        // Default builds a new object on each call, so players without a picture do not share one
        // that SetFrame would change for all of them.
        ProfilePicture = profilePicture ?? ProfilePictureInfo.Default;
    }

    [Key(0), JsonPropertyName("id")] public string? Id { get; set; }

    [Key(1), JsonPropertyName("short_id")] public string? ShortId { get; set; }

    [Key(2), JsonPropertyName("username")] public string? Username { get; set; }

    [Key(3), JsonPropertyName("country_code")] public string? CountryCode { get; set; }

    [Key(4), JsonPropertyName("created_at")] public DateTime CreatedAt { get; set; } = DateTime.UtcNow;

    [Key(5), JsonPropertyName("profile_picture")] public ProfilePictureInfo? ProfilePicture { get; set; }

    [Key(8), JsonPropertyName("team_id")] public string? TeamId { get; set; } = "";

    [Key(9), JsonPropertyName("team_name")] public string? TeamName { get; set; } = "";

    [Key(10), JsonPropertyName("rejected_team_ids")] public HashSet<string> RejectedTeamIds { get; set; } = [];

    [Key(11), JsonPropertyName("applied_team_ids")] public HashSet<string> AppliedTeamIds { get; set; } = [];

    [Key(15), JsonPropertyName("devices")] public List<PlayerDevice> Devices { get; set; } = [];

    [Key(16), JsonPropertyName("username_change_count")] public int UsernameChangeCount { get; set; }

    [Key(21), JsonPropertyName("is_sandbox")] public bool IsSandbox { get; set; }

    [Key(22), JsonPropertyName("is_deleted")] public bool IsDeleted { get; set; }

    /// <summary>
    /// Drawn once per new object, at least 0 and below 1; a stored value replaces it on reading.
    /// </summary>
    [Key(24), JsonPropertyName("random_seed")] public double RandomSeed { get; set; } = Random.Shared.NextDouble();

    [Key(25), JsonPropertyName("social_auth")] public PlayerSocialAuth? SocialAuth { get; set; } = new();

    [Key(26), JsonPropertyName("last_login_at")] public DateTime? LastLoginAt { get; set; }

    /// <summary>
    /// The longer constructor overwrites this starting value with whatever it is given, 0 included.
    /// </summary>
    [Key(27), JsonPropertyName("generation")] public int Generation { get; set; } = FirstGeneration;

    [Key(28), JsonPropertyName("last_disconnected_at")] public DateTime? LastDisconnectedAt { get; set; }

    /// <summary>Unix time in seconds.</summary>
    [Key(29), JsonPropertyName("premium_expires_at")] public int PremiumExpiresAt { get; set; }

    [Key(30), JsonPropertyName("referred_by")] public string? ReferredBy { get; set; } = "";

    [Key(31), JsonPropertyName("referral_attribution_count")] public int ReferralAttributionCount { get; set; }

    [Key(32), JsonPropertyName("attribution")] public PlayerAttribution? Attribution { get; set; }

    /// <summary>The player's id at the attribution service.</summary>
    [Key(33), JsonPropertyName("mmp_id")] public string? MmpId { get; set; }

    [Key(34), JsonPropertyName("last_app_version")] public string? LastAppVersion { get; set; }

    [Key(35), JsonPropertyName("install_app_version")] public string? InstallAppVersion { get; set; }

    [Key(36), JsonPropertyName("purchases")] public PlayerPurchaseCounters? Purchases { get; set; } = new();

    [Key(37), JsonPropertyName("entitlements")] public List<string>? Entitlements { get; set; } = [];

    /// <summary>Sent in JSON only.</summary>
    [IgnoreMember, JsonPropertyName("is_payer")] public bool IsPayer { get; set; }

    // These five stay on the server.
    [IgnoreMember, JsonIgnore] public int? LastActiveBuild { get; set; }
    [IgnoreMember, JsonIgnore] public int? LastInstallBuild { get; set; }
    [IgnoreMember, JsonIgnore] public string LastPlatform { get; set; } = "";
    [IgnoreMember, JsonIgnore] public string? LastAppVersionSort { get; set; }
    [IgnoreMember, JsonIgnore] public string? InstallAppVersionSort { get; set; }

    /// <summary>
    /// The initial "", null and plain spaces all count as having no team.
    /// </summary>
    [IgnoreMember, JsonIgnore] public bool HasTeam => !string.IsNullOrWhiteSpace(TeamId);

    /// <summary>
    /// The expiry second itself no longer counts: with PremiumExpiresAt at 1000 this is true at 999
    /// and false at 1000. The initial 0 therefore means no premium.
    /// </summary>
    [IgnoreMember, JsonIgnore] public bool HasPremium => DateTimeOffset.UtcNow.ToUnixTimeSeconds() < PremiumExpiresAt;

    /// <summary>
    /// Gives, for example, "ios (120), android (98)", or an empty string without devices. A null
    /// build leaves its brackets empty.
    /// </summary>
    [IgnoreMember, JsonIgnore]
    public string PlayerDeviceSummary => string.Join(", ", Devices.Select(device => $"{device.Platform} ({device.Build})"));
}
