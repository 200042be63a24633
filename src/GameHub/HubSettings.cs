using System.Globalization;

namespace DorvoBrumo.Backend;

/// <summary>A hub connection's address, protocol, and the headers that identify game, player and build.</summary>
public sealed record HubSettings(string Url, string GameId, string PlayerId)
{
    public const string GameIdHeader = "QEB-Game-Id";
    public const string PlayerIdHeader = "QEB-Player-Id";
    public const string DeviceIdHeader = "QEB-Device-Id";
    public const string DevicePlatformHeader = "QEB-Client-Platform";
    public const string DeviceBuildHeader = "QEB-Client-Build";
    public const string ClientVersionHeader = "QEB-Client-Version";
    public const string ClientInstallBuildHeader = "QEB-Client-InstallBuild";
    public const string ClientInstallVersionHeader = "QEB-Client-InstallVersion";
    public const string ClientSandboxHeader = "QEB-Client-Sandbox";
    public const string ActiveBuildHeader = "QEB-Active-Build";
    public const string InstallBuildHeader = "QEB-Install-Build";
    public const string LegacyBuildHeader = "QEB-Build";
    public const string PlatformHeader = "QEB-Platform";
    public const string MmpIdHeader = "QEB-Mmp-Id";

    /// <summary>Called for the bearer token before every connect, on any thread.</summary>
    public Func<Task<string?>>? AccessTokenProvider { get; init; }

    /// <summary>Skips the negotiation of a transport.</summary>
    public bool WebSocketsOnly { get; init; } = true;

    /// <summary>Otherwise JSON.</summary>
    public bool UseMessagePack { get; init; } = true;

    /// <summary>The delay before the next reconnect attempt, by the number of attempts so far.</summary>
    public Func<long, TimeSpan> RetryDelay { get; init; } = DefaultRetryDelay;

    public string? DeviceId { get; init; }

    public string? Platform { get; init; }

    public string? Build { get; init; }

    public string? Version { get; init; }

    public string? InstallBuild { get; init; }

    public string? InstallVersion { get; init; }

    public string? Sandbox { get; init; }

    /// <summary>The install's id at the attribution service.</summary>
    public string? MmpId { get; init; }

    /// <summary>At once, then after 2, 4, 8, and from then on 15 seconds.</summary>
    public static TimeSpan DefaultRetryDelay(long tries) =>
        TimeSpan.FromSeconds(tries == 0 ? 0 : Math.Min(15, 1 << (int)Math.Min(tries, 4)));

    /// <summary>Game and player are always sent; the other headers only if they have a value.</summary>
    public IEnumerable<(string Name, string Value)> Headers()
    {
        (string Name, string? Value)[] optional =
        [
            (DeviceIdHeader, DeviceId),
            (DevicePlatformHeader, Platform),
            (DeviceBuildHeader, Build),
            (ClientVersionHeader, Version),
            (ClientInstallBuildHeader, InstallBuild),
            (ClientInstallVersionHeader, InstallVersion),
            (ActiveBuildHeader, AsNumber(Build)),
            (InstallBuildHeader, AsNumber(InstallBuild)),
            (LegacyBuildHeader, AsNumber(InstallBuild)),
            (PlatformHeader, Platform),
            (ClientSandboxHeader, Sandbox),
            (MmpIdHeader, MmpId),
        ];
        yield return (GameIdHeader, GameId);
        yield return (PlayerIdHeader, PlayerId);
        foreach (var (name, value) in optional)
        {
            if (!string.IsNullOrEmpty(value)) yield return (name, value);
        }
    }

    static string? AsNumber(string? text) => int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out int number)
        ? number.ToString(CultureInfo.InvariantCulture)
        : null;
}
