/*
 * Turns the consent that the ad SDK reports into one GDPR answer, which decides whether the
 * privacy options are offered and what Firebase Analytics is told. Countries on an authored list
 * don't count, even when the SDK places them there. Once the consent flow ends, the consent is
 * read anew and applied before the caller continues.
 */
namespace DorvoBrumo.Ads;

/// <summary>The player's consent to what ad networks may know.</summary>
public sealed partial class AppLovinMaxService
{
    static readonly string[] s_iabPrivacyKeys = ["IABGPP_HDR_GppString", "IABUSPrivacy_String", "IABTCF_TCString"];

    /// <summary>Countries that the SDK wrongly counts under the GDPR.</summary>
    [Authored] List<string> m_gdprMisclassifiedCountries = [];

    /// <summary>Only an ad network that asks for consent has options to change.</summary>
    public bool PrivacyOptionsAvailable => (MeticaEnabled ? m_meticaInitialized : AdSdks.Mediation is { IsInitialized: true })
        && Sdk is { HasSupportedConsentPlatform: true } sdk && (IsUnderGdpr(sdk.Consent) || HasIabPrivacyString(sdk));

    public void ShowPrivacyOptions(Action? onCompleted)
    {
        if (Sdk is not { } sdk)
        {
            // Without an SDK there is no flow to show, but the caller still gets its completion.
            onCompleted?.Invoke();
            return;
        }

        sdk.ShowConsentFlow(() => OnMainThread(() =>
        {
            ApplyFirebaseConsent(sdk.Consent);
            onCompleted?.Invoke();
        }));
    }

    static bool HasIabPrivacyString(IAdSdk sdk)
    {
        // Stays false unless the check finishes and finds a key.
        bool hasOne = false;
        Guard("the privacy strings are unreadable", () => hasOne = s_iabPrivacyKeys.Any(sdk.HasPrivacyString));
        return hasOne;
    }

    /// <summary>
    /// The country code is compared without regard to case.
    /// </summary>
    bool IsMisclassified(AdConsent consent) => consent.Geography == ConsentGeography.Gdpr
        && m_gdprMisclassifiedCountries.Contains(consent.CountryCode, StringComparer.OrdinalIgnoreCase);

    bool IsUnderGdpr(AdConsent consent) => consent.Geography == ConsentGeography.Gdpr && !IsMisclassified(consent);

    void ApplyFirebaseConsent(AdConsent consent) => SDKManager.Instance.Firebase.Analytics.ApplyConsent(IsUnderGdpr(consent));
}
