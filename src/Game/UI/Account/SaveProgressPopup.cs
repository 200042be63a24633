using DorvoBrumo.Social;

namespace Core.UI;

/// <summary>The list of providers, each with a button that signs in or out.</summary>
public sealed class SaveProgressPopup : Popup
{
    [Authored] List<LoginButton> m_providers = [];

    /// <summary>The server has switched signing in on, and this machine can do it with at least one provider.</summary>
    public static bool IsOffered => SaveProgressFeature.Enabled && OfferedProviders.Any();

    static IEnumerable<SocialCredentialType> OfferedProviders =>
        SocialLoginService.Instance.AvailableProviders.Where(IsRemotelyEnabled);

    protected override void OnOpen()
    {
        var offered = OfferedProviders.ToList();
        foreach (var button in m_providers) button.Owner.SetActive(offered.Contains(button.Type));
        SocialLoginAnalytics.OnSaveProgressShown(
            m_providers.Select(button => button.Type).Where(offered.Contains).Select(SocialLoginService.ProviderKey));
    }

    protected override void OnClosed() => SocialLoginAnalytics.OnSaveProgressHidden();

    static bool IsRemotelyEnabled(SocialCredentialType type) => type switch
    {
        SocialCredentialType.Facebook => SaveProgressFeature.FacebookEnabled,
        SocialCredentialType.Google => SaveProgressFeature.GoogleEnabled,
        SocialCredentialType.Apple => SaveProgressFeature.AppleEnabled,
        _ => true,
    };

    [Callable]
    void Dismiss()
    {
        SocialLoginAnalytics.CloseView("x");
        Close();
    }
}
