/*
 * Forwards its two callable handlers to the shared LegalPages asset, which holds the addresses.
 */
namespace Core.UI;

/// <summary>Leads to the two legal pages.</summary>
public sealed class TermsPrivacyPopup : Popup
{
    [Authored] LegalPages m_legalPages = null!;

    [Callable]
    void OpenTermsOfService() => m_legalPages.OpenTermsOfService();

    [Callable]
    void OpenPrivacyPolicy() => m_legalPages.OpenPrivacyPolicy();
}
