/*
 * Wires the menu's settings buttons once in OnCreate and decides at each opening which of the
 * optional ones are visible. A tap on support goes to ContactSupport, which checks the network and
 * then picks Helpshift, the ticket form or a mail. The Helpshift path is awaited, under a flag and
 * a full-screen progress display that last until the attempt ends.
 */
using Core.Texts;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using DorvoBrumo.Support;
using Engine.Device;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>The menu's settings: the switches, and links to support, the legal pages and the account.</summary>
public sealed class SettingsPopup : Popup
{
    [Authored] Button m_supportButton = null!;
    [Authored] Button m_termsOfServiceButton = null!;
    [Authored] Button m_restorePurchasesButton = null!;
    [Authored] Button? m_privacyOptionsButton;
    [Authored] Button? m_saveProgressButton;
    [Authored] PublicAddresses m_addresses = null!;

    /// <summary>Of the mail to support, like the next one.</summary>
    [Authored] string m_subject = "";
    [Authored] string m_body = "";

    bool m_contactingHelpshift;

    static UIController Hub => UIController.Instance!;

    static bool HasServer => BackendService.Instance.IsConfigured;

    public override void OnCreate()
    {
        m_supportButton.Clicked.Add(ContactSupport);
        m_termsOfServiceButton.Clicked.Add(ShowTerms);
        m_restorePurchasesButton.Clicked.Add(static () => IAPService.Instance.RestorePurchases(null));
        m_restorePurchasesButton.Owner.SetActive(false);
        if (m_privacyOptionsButton != null)
            m_privacyOptionsButton.Clicked.Add(static () => AppLovinMaxService.Instance.ShowPrivacyOptions(null));
        if (m_saveProgressButton != null) m_saveProgressButton.Clicked.Add(static () => Hub.ShowSaveProgressUI(true));
    }

    protected override void OnOpen()
    {
        bool hasPrivacyOptions = AppLovinMaxService.Instance.PrivacyOptionsAvailable;
        if (m_privacyOptionsButton != null) m_privacyOptionsButton.Owner.SetActive(hasPrivacyOptions);
        if (m_saveProgressButton != null) m_saveProgressButton.Owner.SetActive(SaveProgressPopup.IsOffered);
    }

    protected override void OnClosed()
    {
        // The terms popup is opened from here, so it closes along with this one. Hub would be null
        // if the controller is already gone, hence the check.
        if (UIController.Instance != null) Hub.TermsPrivacyUI.Close();
    }

    void ShowTerms()
    {
        // When Show returns false, the terms open as a web page instead.
        if (!Hub.TermsPrivacyUI.Show()) OutsideLink.OpenPage(m_addresses.TermsOfService);
    }

    /// <summary>Uses the best available channel: a conversation, a ticket or a mail.</summary>
    void ContactSupport()
    {
        // The order matters: being offline rules out all channels, even the mail, and the mail is
        // left for when neither Helpshift nor a configured server exists.
        if (Platform.Network.Reachability == Reachability.None) WarnOffline();
        else if (HelpshiftService.HasInstance && HelpshiftService.Instance.IsInstalled) ContactHelpshiftAsync().Forget();
        else if (HasServer) Hub.SupportTicketUI.Show();
        else OutsideLink.OpenMail(m_addresses.SupportMail, m_subject, m_body);
    }

    async Promise ContactHelpshiftAsync()
    {
        // The flag is set before the first await, so a second call during the attempt returns here
        // and leaves the progress display alone.
        if (m_contactingHelpshift) return;
        (m_contactingHelpshift, m_supportButton.Interactable) = (true, false);
        Hub.FullScreenProgress.Show();
        try
        {
            // Every result but Opened gives the same offline notice as an exception.
            if (await HelpshiftService.Instance.ContactSupportAsync() != HelpshiftContactResult.Opened) WarnOffline();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
            WarnOffline();
        }
        finally
        {
            Hub.FullScreenProgress.Close();
            (m_contactingHelpshift, m_supportButton.Interactable) = (false, true);
        }
    }

    static void WarnOffline() => Hub.ShowWarningText(Loc.Get("_noInternetInfo"));
}
