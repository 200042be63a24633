/*
 * Builds a mailto link whose subject and body already carry the user, version and device details.
 * BuildUrl completes the subject, appends the Diagnostics block to the player's text and escapes
 * both.
 */
using System.Net;
using Engine.Device;
using Engine.Loop;

namespace Core.UI;

/// <summary>A mail to support, prefilled with details of the player and the machine.</summary>
public static class SupportMail
{
    const string DefaultSubject = "Dorvo Brumo Support";
    const string Rule = "-------------------------------";

    public static string BuildUrl(string address, string subject, string body)
    {
        string userId = Config.Get("firebase_user_id", "") ?? "";
        // An empty subject falls back to the default one, and the system and version follow in
        // either case.
        subject = $"{(subject.Length > 0 ? subject : DefaultSubject)} — {Platform.Facts.SystemName} v{App.Version}";
        if (userId.Length > 0) subject += $" [{userId}]";
        // UrlEncode writes a typed plus as %2B, so the pluses that Escape replaces can only be
        // spaces.
        return $"mailto:{address}?subject={Escape(subject)}&body={Escape(body + Diagnostics(userId))}";
    }

    static string Diagnostics(string userId) => string.Join('\n',
        $"\n\n\n\n{Rule}",
        $"User ID: {(userId.Length > 0 ? userId : "-")}",
        $"Device ID: {CommonAnalyticsValues.DeviceId}",
        $"Version: {App.Version} ({CommonAnalyticsValues.BuildNumber})",
        $"Device: {Platform.Facts.Model} / {Platform.Facts.OperatingSystem}",
        $"Level: {Variable.GetValue<int>("Int_CurrentLevel")}  Lang: {Platform.Facts.Language}",
        Rule);

    /// <summary>Mail programs don't read a plus as a space.</summary>
    static string Escape(string text) => WebUtility.UrlEncode(text).Replace("+", "%20");
}
