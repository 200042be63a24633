using Engine.Device;

namespace Foundation;

/// <summary>Passes the player's consent, as collected by the ads' consent dialog, to Firebase.</summary>
public sealed class FirebaseAnalyticsWrapper
{
    /// <summary>Firebase's vendor id in the vendor list that all consent dialogs share.</summary>
    const int VendorId = 755;

    bool m_definitiveConsentApplied;

    /// <param name="isGdprGeography">Whether the player lives where consent has to be asked for; null if nobody knows.</param>
    public void ApplyConsent(bool? isGdprGeography = null)
    {
        if (OutsideServices.Firebase is not { } firebase) return;
        try
        {
            if (Decide(isGdprGeography) is { } decision) Apply(firebase, decision.Consent, decision.Source);
            else if (!m_definitiveConsentApplied) ApplyLegacyDefaultConsent(firebase);
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }
    }

    /// <summary>The default, until the real value is set.</summary>
    static void ApplyLegacyDefaultConsent(IFirebase firebase)
    {
        firebase.Analytics.SetConsent(new(AdStorage: true, null, null));
        bool att = Config.Get("app_tracking_permission", false);
        Log.Message($"[FirebaseAnalyticsWrapper] consent applied (legacy defaults, att={att})");
    }

    void Apply(IFirebase firebase, FirebaseConsent consent, string source)
    {
        m_definitiveConsentApplied = true;
        firebase.Analytics.SetConsent(consent);
        Log.Message($"[FirebaseAnalyticsWrapper] consent applied ({source}): ad_storage={consent.AdStorage} "
            + $"ad_user_data={consent.AdUserData} ad_personalization={consent.AdPersonalization} analytics_storage=True");
    }

    /// <summary>The dialog's answers are stored under standard keys that all consent dialogs share.</summary>
    static (FirebaseConsent Consent, string Source)? Decide(bool? isGdprGeography)
    {
        if (Preferences.GetInt("IABTCF_gdprApplies", -1) == 1) return ReadDialog();
        if (isGdprGeography is not { } isGdpr) return null;
        return (new(!isGdpr, !isGdpr, !isGdpr), isGdpr ? "gdpr_no_tcf" : "non_gdpr");
    }

    static (FirebaseConsent Consent, string Source) ReadDialog()
    {
        string purposes = Preferences.GetText("IABTCF_PurposeConsents");
        string interests = Preferences.GetText("IABTCF_PurposeLegitimateInterests");
        bool isVendorAllowed = BitAt(Preferences.GetText("IABTCF_VendorConsents"), VendorId);
        bool isVendorInterested = BitAt(Preferences.GetText("IABTCF_VendorLegitimateInterests"), VendorId);
        bool isMeasured = Allows(7) || isVendorInterested && BitAt(interests, 7);
        string source =
            $"tcf p1c={BitAt(purposes, 1)} p3c={BitAt(purposes, 3)} p4c={BitAt(purposes, 4)} p7c={BitAt(purposes, 7)} "
            + $"p7li={BitAt(interests, 7)} v755c={isVendorAllowed} v755li={isVendorInterested}";
        return (new(Allows(1), Allows(1) && isMeasured, Allows(3) && Allows(4)), source);

        bool Allows(int purpose) => isVendorAllowed && BitAt(purposes, purpose);
    }

    /// <summary>Purposes and vendors are counted from 1.</summary>
    static bool BitAt(string bits, int id) => bits.Length >= id && bits[id - 1] == '1';
}

/// <summary>The player's consent. Analytics itself is always allowed; null leaves a setting unchanged.</summary>
public readonly record struct FirebaseConsent(bool AdStorage, bool? AdUserData, bool? AdPersonalization);
