using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Device;

namespace DorvoBrumo.Ads;

/// <summary>Players can remove ads permanently, or for a time that grows with each reward. This also hides the banner.</summary>
public sealed partial class AppLovinMaxService : IPlayerSaveReloadable
{
    const string AdsRemovedKey = "ads_removed";
    const string AdsRemovedUntilKey = "ads_removed_until_ms";

    bool m_bannerCreated;

    /// <summary>The server says that the account sees no ads.</summary>
    public static bool HasNoAdsEntitlement => BackendService.Instance.HasEntitlement("no_ads");

    /// <summary>Permanently or temporarily.</summary>
    public bool AdsRemoved => AdsRemovedByPurchase || AdsRemovedRemainingMs > 0 || HasNoAdsEntitlement;

    /// <summary>There is no removal left to sell. May run the script, so don't call it every frame.</summary>
    public bool AdsRemovedPermanently => AdsRemovedByPurchase || !InterstitialsEnabled || HasNoAdsEntitlement;

    /// <summary>Permanently, on this device.</summary>
    public bool AdsRemovedByPurchase { get; private set; }

    /// <summary>UTC in Unix milliseconds; 0 if there never was such a time.</summary>
    public long AdsRemovedUntilMs => Config.Get(AdsRemovedUntilKey, 0L);

    public long AdsRemovedRemainingMs => Math.Max(0, AdsRemovedUntilMs - TimeUtility.UnixMilliseconds);

    public bool BannersEnabled => AdsEnabled && !AdsRemoved && (Config.Get("banners_enabled", false) || DebugBannerForced);

    public void SetAdsRemoved()
    {
        AdsRemovedByPurchase = true;
        SavePreference(AdsRemovedKey, 1);
        HideBanner();
    }

    /// <summary>Begins now, or at the end of the time that is running.</summary>
    public void SetAdsRemovedForSeconds(long seconds)
    {
        if (seconds <= 0) return;
        SaveAdsRemovedUntil(Math.Max(AdsRemovedUntilMs, TimeUtility.UnixMilliseconds) + seconds * 1000);
        FollowRemoval();
    }

    public void OnPlayerSaveReset() => FollowRemoval();

    /// <summary>Only if <see cref="BannersEnabled"/>.</summary>
    public void ShowBanner()
    {
        if (!BannersEnabled || m_bannerUnit.Length == 0) return;
        if (!m_bannerCreated) Sdk!.CreateBanner(m_bannerUnit);
        m_bannerCreated = true;
        Sdk!.SetBannerVisible(m_bannerUnit, true);
    }

    public void HideBanner()
    {
        if (m_bannerCreated) Sdk!.SetBannerVisible(m_bannerUnit, false);
    }

    void FollowRemoval()
    {
        if (AdsRemoved) HideBanner();
        else ShowBanner();

        // One millisecond extra, so that the wall clock has surely passed the end too.
        if (AdsRemovedRemainingMs > 0) ScheduleOnMainThread((AdsRemovedRemainingMs + 1) / 1000.0, ShowBanner);
    }

    void SaveAdsRemovedUntil(long untilMs)
    {
        Config.Set(AdsRemovedUntilKey, untilMs, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
    }

    void LoadAdRemoval()
    {
        AdsRemovedByPurchase = Preferences.GetInt(AdsRemovedKey) == 1;

        // Earlier versions kept the time among the preferences.
        if (!Preferences.Has(AdsRemovedUntilKey)) return;
        if (long.TryParse(Preferences.GetText(AdsRemovedUntilKey), out long older) && older > AdsRemovedUntilMs)
            SaveAdsRemovedUntil(older);
        Preferences.Delete(AdsRemovedUntilKey);
        Preferences.Save();
    }
}
