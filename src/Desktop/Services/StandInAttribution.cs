using System.Text.Json.Nodes;
using System.Web;
using AppsFlyerSupport;
using DorvoBrumo.Referrals;
using Engine.Device;
using Engine.Loop;
using Engine.Objects;

namespace Desktop.Services;

/// <summary>
/// Attribution without a service behind it: it measures and sends nothing. An install is organic unless its first start came with
/// an invite link, and such a link carries the inviter in its own text.
/// </summary>
public sealed class StandInAttribution : IAttributionSdk
{
    /// <summary>Written at the first start; empty for an organic install.</summary>
    const string InstallLinkKey = "attribution_install_link";

    static readonly string[] s_carriedParameters = ["referrer_id", "channel"];

    AppsFlyerManager m_listener = null!;
    string m_linkBase = "";

    public event Action<int, string?>? RequestAnswered { add { } remove { } }

    public event Action<DeepLinkResult>? DeepLinkReceived;

    public bool IsDebug { get; set; }

    public string? InstallId => null;

    public string CustomerUserId { get; set; } = "";

    public void Initialize(string devKey, string appId, AppsFlyerManager listener) => m_listener = listener;

    /// <summary>The install's data comes at every start, so an invitation outlasts a first start without a connection.</summary>
    public void Start(int minSecondsBetweenSessions, string pushLinkKey)
    {
        bool isFirstLaunch = !Preferences.Has(InstallLinkKey);
        if (isFirstLaunch) Preferences.SetText(InstallLinkKey, ReadInvite(App.LaunchLink) != null ? App.LaunchLink : "");

        App.LinkOpened += link => Open(link, isDeferred: false);
        if (App.LaunchLink.Length > 0) Open(App.LaunchLink, isFirstLaunch);

        var invite = ReadInvite(Preferences.GetText(InstallLinkKey));
        var conversion = invite ?? [];
        conversion["af_status"] = invite != null ? "Non-organic" : "Organic";
        conversion["is_first_launch"] = isFirstLaunch;
        m_listener.OnConversionDataSuccess(conversion.ToJsonString());
    }

    public void ConfigureInviteLinks(string templateId, string domain) => m_linkBase = $"https://{domain}/{templateId}";

    public void GenerateUserInviteLink(IReadOnlyDictionary<string, string> parameters)
    {
        string query = string.Join('&', s_carriedParameters.Select(key => $"{key}={Uri.EscapeDataString(parameters[key])}"));
        m_listener.OnInviteLinkGenerated($"{m_linkBase}/{parameters[AppsFlyerManager.InviteCustomShortLinkParameter]}?{query}");
    }

    public void ObservePurchases(bool isSandbox) { }

    public void UpdateServerUninstallToken(string pushToken) { }

    public void RegisterUninstall(byte[] deviceToken) { }

    public void SendEvent(string name, IReadOnlyDictionary<string, string> values) { }

    public void LogAdRevenue(
        string network, string mediation, string currency, double revenue, IReadOnlyDictionary<string, string> details)
    { }

    public void Log(string method, string text) { }

    static JsonObject? ReadInvite(string link)
    {
        if (!ReferralService.TryParseInviteLink(link, out _, out _, out _)) return null;
        var invite = new JsonObject
        {
            ["link"] = link,
            ["deep_link_value"] = AppsFlyerManager.InviteDeepLinkValue,
            ["campaign"] = AppsFlyerManager.InviteCampaign,
            ["media_source"] = AppsFlyerManager.InviteMediaSource,
        };
        var query = HttpUtility.ParseQueryString(new Uri(link).Query);
        foreach (string key in s_carriedParameters) invite[key] = query[key];
        return invite;
    }

    void Open(string link, bool isDeferred)
    {
        var invite = ReadInvite(link);
        string status = invite != null ? "FOUND" : "NOT_FOUND";
        Listeners.Notify(DeepLinkReceived, new DeepLinkResult(status, invite, invite?.ToJsonString(), isDeferred));
    }
}
