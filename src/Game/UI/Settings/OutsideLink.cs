using System.Net;
using Core.Texts;
using DorvoBrumo.Backend;
using Engine.Device;
using Engine.Loop;

namespace Core.UI;

/// <summary>
/// Opens a web page or a mail link. If the desktop has no program for it, the player gets the address to paste.
/// </summary>
public static class OutsideLink
{
    public static void OpenPage(string url)
    {
        if (!Platform.Browser.Open(url)) Copy(url, "settings.no_browser");
    }

    public static void OpenMail(string address, string subject, string body)
    {
        if (!Platform.Browser.Open(SupportMail.BuildUrl(address, subject, body))) Copy(address, "settings.no_mail_program");
    }

    static void Copy(string address, string noticeKey)
    {
        Clipboard.Current.Text = address;
        if (UIController.Instance != null) UIController.Instance.ShowWarningText(Loc.Get(noticeKey));
    }
}

/// <summary>A mail to support, prefilled with details of the player and the machine.</summary>
public static class SupportMail
{
    const string DefaultSubject = "Dorvo Brumo Support";
    const string Rule = "-------------------------------";

    public static string BuildUrl(string address, string subject, string body)
    {
        string userId = BackendService.StoredPlayerId;
        subject = $"{(subject.Length > 0 ? subject : DefaultSubject)} — {Platform.Facts.SystemName} v{App.Version}";
        if (userId.Length > 0) subject += $" [{userId}]";
        return $"mailto:{address}?subject={Escape(subject)}&body={Escape(body + Diagnostics(userId))}";
    }

    static string Diagnostics(string userId) => string.Join('\n',
        $"\n\n\n\n{Rule}",
        $"User ID: {(userId.Length > 0 ? userId : "-")}",
        $"Device ID: {CommonAnalyticsValues.DeviceId}",
        $"Version: {App.Version} ({CommonAnalyticsValues.BuildNumber})",
        $"Device: {Platform.Facts.Model} / {Platform.Facts.OperatingSystem}",
        $"Level: {PlayerLevel.Value}  Lang: {Platform.Facts.Language}",
        Rule);

    /// <summary>Mail programs don't read a plus as a space.</summary>
    static string Escape(string text) => WebUtility.UrlEncode(text).Replace("+", "%20");
}
