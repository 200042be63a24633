/*
 * Opens either legal page through OutsideLink, which copies the address to the clipboard if no
 * browser opens.
 */
using DorvoBrumo.Support;

namespace Core.UI;

/// <summary>Leads to the two legal pages.</summary>
public sealed class TermsPrivacyPopup : Popup
{
    [Authored] PublicAddresses m_addresses = null!;

    [Callable]
    void OpenTermsOfService() => OutsideLink.OpenPage(m_addresses.TermsOfService);

    [Callable]
    void OpenPrivacyPolicy() => OutsideLink.OpenPage(m_addresses.PrivacyPolicy);
}
