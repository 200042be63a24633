using Engine.Device;

namespace Core.UI;

/// <summary>Where the terms of service and the privacy policy are on the web.</summary>
public sealed class LegalPages : DataAsset
{
    [Authored] string m_termsOfServiceUrl = "";
    [Authored] string m_privacyPolicyUrl = "";

    public void OpenTermsOfService() => Platform.Browser.Open(m_termsOfServiceUrl);

    public void OpenPrivacyPolicy() => Platform.Browser.Open(m_privacyPolicyUrl);
}
