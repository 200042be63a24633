namespace AppsFlyerSupport;

/// <summary>
/// The attribution SDK: reports where an install came from and creates invite links. It may call back on any thread.
/// </summary>
public interface IAttributionSdk
{
    /// <summary>With the status code and the error of each of its requests.</summary>
    event Action<int, string?>? RequestAnswered;

    event Action<DeepLinkResult>? DeepLinkReceived;

    bool IsDebug { set; }

    /// <summary>Empty shortly after the start; null if the SDK has no install ids.</summary>
    string? InstallId { get; }

    string CustomerUserId { set; }

    void Initialize(string devKey, string appId, AppsFlyerManager listener);

    /// <summary>Conversion data and deep links follow.</summary>
    void Start(int minSecondsBetweenSessions, string pushLinkKey);

    /// <summary>The SDK then reports the revenue of purchases and subscriptions by itself.</summary>
    void ObservePurchases(bool isSandbox);

    void UpdateServerUninstallToken(string pushToken);

    void RegisterUninstall(byte[] deviceToken);

    void SendEvent(string name, IReadOnlyDictionary<string, string> values);

    /// <summary>Reports ad revenue, which the SDK compares with the cost of the install.</summary>
    void LogAdRevenue(
        string network, string mediation, string currency, double revenue, IReadOnlyDictionary<string, string> details);

    void ConfigureInviteLinks(string templateId, string domain);

    /// <summary>The listener later gets the link or a failure.</summary>
    void GenerateUserInviteLink(IReadOnlyDictionary<string, string> parameters);

    void Log(string method, string text);
}
