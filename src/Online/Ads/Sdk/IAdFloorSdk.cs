namespace DorvoBrumo.Ads;

/// <summary>The ad floor SDK, which starts the mediation SDK itself and chooses the price floors for it.</summary>
public interface IAdFloorSdk : IAdSdk
{
    string Version { get; }

    bool IsLogging { set; }

    IAdListener<FloorAd>? Listener { set; }

    /// <summary>Calls back on any thread.</summary>
    void Initialize(string apiKey, string appId, string? userId, string mediationKey, Action<FloorSdkResponse?> onInitialized);
}

/// <param name="UserGroup">"TRIAL" or "HOLDOUT".</param>
public sealed record FloorSdkResponse(string? UserGroup, bool IsForcedHoldout, string? UserId);
