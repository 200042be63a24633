namespace DorvoBrumo.Ads;

/// <summary>The mediation SDK, which asks the ad networks for their offers. It has its key in its own settings.</summary>
public interface IAdMediation : IAdSdk
{
    bool IsInitialized { get; }

    IAdListener<AdInfo>? Listener { set; }

    /// <summary>Calls back on any thread.</summary>
    void Initialize(Action<AdConsent> onInitialized);

    void SetUserId(string userId);

    void SetExtraParameter(string key, string value);

    /// <summary>A null value clears the parameter.</summary>
    void SetUnitParameter(AdKind kind, string unit, string key, string? value);
}
