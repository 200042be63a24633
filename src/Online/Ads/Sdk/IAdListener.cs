namespace DorvoBrumo.Ads;

/// <summary>Receives an SDK's ad callbacks, on any thread. Banners only report their revenue.</summary>
public interface IAdListener<in TAd>
{
    /// <param name="isExpiredReload">The SDK has replaced an expired ad by itself.</param>
    void OnLoaded(AdKind kind, string? unit, TAd? ad, bool isExpiredReload = false);

    void OnLoadFailed(AdKind kind, string? unit, AdError? error);

    void OnDisplayed(AdKind kind, string? unit, TAd? ad);

    void OnDisplayFailed(AdKind kind, string? unit, TAd? ad, AdError? error);

    void OnClicked(AdKind kind);

    void OnRewardEarned();

    void OnHidden(AdKind kind, string? unit, TAd? ad);

    void OnRevenuePaid(AdKind kind, string? unit, TAd? ad);
}
