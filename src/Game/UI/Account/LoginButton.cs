using Core.Texts;
using DorvoBrumo.Social;
using Engine.Device;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>Signs in with one provider, or out of it after a question.</summary>
public sealed class LoginButton : Component, ILoginCallbackHandler
{
    [Authored] SocialCredentialType m_type;
    [Authored] Button m_button = null!;
    [Authored] SceneObject m_loginRoot = null!;
    [Authored] Text m_loginLabel = null!;
    [Authored] SceneObject m_linkedRoot = null!;
    [Authored] Text m_linkedLabel = null!;

    public SocialCredentialType Type => m_type;

    static SocialLoginService Login => SocialLoginService.Instance;

    public override void OnCreate() => m_button.Clicked.Add(OnClick);

    public override void OnEnable()
    {
        Login.LinkedStatusChanged += OnLinkedStatusChanged;
        string provider = SocialLoginService.ProviderDisplayName(m_type);
        m_loginLabel.Value = Loc.Get("account.sign_in_with", ("provider", provider));
        m_linkedLabel.Value = Loc.Get("account.connected_to", ("provider", provider));
        Refresh();
    }

    public override void OnDisable() => Login.LinkedStatusChanged -= OnLinkedStatusChanged;

    public void Refresh()
    {
        if (this == null) return;
        bool isSignedIn = Login.IsSignedInWith(m_type);
        m_loginRoot.SetActive(!isSignedIn);
        m_linkedRoot.SetActive(isSignedIn);
    }

    public void OnLoginSuccess(SocialCredentialType type) => Refresh();

    public void OnLoginFailed(SocialCredentialType type, Exception exception) => Refresh();

    public void OnLogoutSuccess(SocialCredentialType type) => Refresh();

    public void OnLogoutFailed(SocialCredentialType type, Exception exception) => Refresh();

    void OnLinkedStatusChanged(SocialCredentialType type, bool isLinked)
    {
        if (type == m_type) Refresh();
    }

    void OnClick()
    {
        bool isSignedIn = Login.IsSignedInWith(m_type);
        bool isOffline = Platform.Network.Reachability == Reachability.None;
        var attempt = SocialLoginAnalytics.BeginTap(
            m_type, isSignedIn ? SocialLoginAttempt.SignOut : SocialLoginAttempt.SignIn,
            isOffline ? SocialLoginAttempt.Offline : Login.IsBusy ? SocialLoginAttempt.Busy : SocialLoginAttempt.Requested);
        if (isOffline) UIController.Instance!.ShowWarningText(Loc.Get("_noInternetInfo"));
        else if (attempt.IsRequested) RunAsync(attempt, isSignedIn).Forget();
        else Refresh();
    }

    async Promise RunAsync(SocialLoginAttempt attempt, bool isSignedIn)
    {
        m_button.Interactable = false;
        try
        {
            await (isSignedIn ? ConfirmAndSignOutAsync(attempt) : Login.LoginAsync(m_type, this, attempt));
        }
        finally
        {
            SocialLoginAnalytics.EndTap(attempt);
            if (m_button != null) m_button.Interactable = true;
            Refresh();
        }
    }

    async Promise ConfirmAndSignOutAsync(SocialLoginAttempt attempt)
    {
        bool endsSession = Login.SignOutEndsSession(m_type);
        var watch = FlowWatch.Start();
        bool isConfirmed = SignOutPopup.Instance != null && await SignOutPopup.Instance.ConfirmAsync();
        SocialLoginAnalytics.SendConfirm(attempt, "sign_out", isConfirmed, watch.ElapsedMs, offerId: null, endsSession);
        if (isConfirmed) await Login.LogoutAsync(m_type, this, attempt);
        else attempt.Cancel("sign_out_confirm");
        Login.ReopenSaveProgress();
    }
}
