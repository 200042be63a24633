using DorvoBrumo.Backend.Save;
using Engine.Device;

namespace DorvoBrumo.Ads;

/// <summary>Players can be rid of ads for good, or for a time that grows with each reward.</summary>
public sealed partial class AppLovinMaxService : IPlayerSaveReloadable
{
    const string AdsRemovedKey = "ads_removed";
    const string AdsRemovedUntilKey = "ads_removed_until_ms";

    /// <summary>For good or for now.</summary>
    public bool AdsRemoved => AdsRemovedByPurchase || TimeUtility.UnixMilliseconds < AdsRemovedUntilMs;

    /// <summary>For good.</summary>
    public bool AdsRemovedByPurchase { get; private set; }

    /// <summary>UTC in Unix milliseconds; 0 if there never was such a time.</summary>
    public long AdsRemovedUntilMs { get; private set; }

    public void SetAdsRemoved()
    {
        AdsRemovedByPurchase = true;
        Preferences.SetInt(AdsRemovedKey, 1);
        Preferences.Save();
    }

    /// <summary>Begins now, or at the end of the time that is running.</summary>
    public void SetAdsRemovedForSeconds(long seconds)
    {
        if (seconds <= 0) return;
        AdsRemovedUntilMs = Math.Max(AdsRemovedUntilMs, TimeUtility.UnixMilliseconds) + seconds * 1000;
        Config.Set(AdsRemovedUntilKey, AdsRemovedUntilMs, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
    }

    public void OnPlayerSaveReset() => AdsRemovedUntilMs = Config.Get(AdsRemovedUntilKey, 0L);

    void LoadAdRemoval()
    {
        AdsRemovedByPurchase = Preferences.GetInt(AdsRemovedKey) == 1;
        AdsRemovedUntilMs = Config.Get(AdsRemovedUntilKey, 0L);
    }
}
