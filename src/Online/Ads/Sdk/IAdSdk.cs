namespace DorvoBrumo.Ads;

/// <summary>The operations that the mediation SDK and the ad floor SDK have in common.</summary>
public interface IAdSdk
{
    /// <summary>Known once the SDK has started.</summary>
    AdConsent Consent { get; }

    bool HasSupportedConsentPlatform { get; }

    /// <summary>The consent dialog has stored a privacy string under this key.</summary>
    bool HasPrivacyString(string key);

    /// <summary>An ad is playing in the game's own window, so a return of the focus doesn't mean that it is over.</summary>
    bool IsPlayingInWindow { get; }

    void Load(AdKind kind, string unit);

    bool IsReady(AdKind kind, string unit);

    void Show(AdKind kind, string unit, string? placement);

    /// <summary>At the bottom centre; hidden until it is shown.</summary>
    void CreateBanner(string unit);

    void SetBannerVisible(string unit, bool isVisible);

    void SetUserConsent(bool hasConsent);

    /// <summary>Calls back on any thread.</summary>
    void ShowConsentFlow(Action onCompleted);

    void TrackEvent(string name, IReadOnlyDictionary<string, string>? parameters);

    void ShowDebugger();
}
