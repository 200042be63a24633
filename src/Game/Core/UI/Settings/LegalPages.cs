namespace Core.UI;

/// <summary>Where the terms of service and the privacy policy are on the web.</summary>
public sealed class LegalPages : DataAsset
{
    [Authored] string m_termsOfServiceUrl = "";
    [Authored] string m_privacyPolicyUrl = "";

    public void OpenTermsOfService() => OutsideLink.OpenPage(m_termsOfServiceUrl);

    public void OpenPrivacyPolicy() => OutsideLink.OpenPage(m_privacyPolicyUrl);
}
