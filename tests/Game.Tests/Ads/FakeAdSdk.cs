using DorvoBrumo.Ads;

namespace Game.Tests.Ads;

/// <summary>A fake of both ad SDKs. It records the calls, and responds when the test says so.</summary>
sealed class FakeAdSdk : IAdMediation, IAdFloorSdk
{
    readonly Dictionary<string, string?> m_floors = [];
    readonly List<string> m_loads = [];

    public HashSet<string> Ready { get; } = [];
    public Queue<(AdKind Kind, string Unit)> Loading { get; } = [];
    public List<(AdKind Kind, string Unit)> Shows { get; } = [];
    public List<string> Tracked { get; } = [];
    public bool Throws { get; set; }
    public bool IsBannerVisible { get; private set; }
    public IAdListener<AdInfo>? Listener { get; set; }
    public IAdListener<FloorAd>? FloorListener { get; private set; }
    public bool IsInitialized { get; private set; }
    public bool IsPlayingInWindow { get; set; }
    public AdConsent Consent { get; } = new(ConsentGeography.Gdpr, "DE");
    public bool HasSupportedConsentPlatform => true;
    public string Version => "1";
    public bool IsLogging { get; set; }

    IAdListener<FloorAd>? IAdFloorSdk.Listener { set => FloorListener = value; }

    /// <summary>The loads since the last call, such as "a b@12.5" for one without and one with a floor.</summary>
    public string TakeLoads()
    {
        string loads = string.Join(' ', m_loads);
        m_loads.Clear();
        return loads;
    }

    public void Initialize(Action<AdConsent> onInitialized)
    {
        IsInitialized = true;
        onInitialized(Consent);
    }

    public void Initialize(
        string apiKey, string appId, string? userId, string mediationKey, Action<FloorSdkResponse?> onInitialized) =>
        onInitialized(Throws ? throw new InvalidOperationException("broken") : new("TRIAL", false, userId));

    public void Load(AdKind kind, string unit)
    {
        Loading.Enqueue((kind, unit));
        m_loads.Add(m_floors.GetValueOrDefault(unit) is { } floor ? $"{unit}@{floor}" : unit);
    }

    public void Show(AdKind kind, string unit, string? placement)
    {
        if (Throws) throw new InvalidOperationException("broken");
        Ready.Remove(unit);
        Shows.Add((kind, unit));
    }

    public bool IsReady(AdKind kind, string unit) => Ready.Contains(unit);
    public void SetUnitParameter(AdKind kind, string unit, string key, string? value) => m_floors[unit] = value;
    public void TrackEvent(string name, IReadOnlyDictionary<string, string>? parameters) => Tracked.Add(name);
    public void SetBannerVisible(string unit, bool isVisible) => IsBannerVisible = isVisible;
    public void ShowConsentFlow(Action onCompleted) => onCompleted();
    public bool HasPrivacyString(string key) => false;
    public void CreateBanner(string unit) { }
    public void SetUserId(string userId) { }
    public void SetExtraParameter(string key, string value) { }
    public void SetUserConsent(bool hasConsent) { }
    public void ShowDebugger() { }
}
