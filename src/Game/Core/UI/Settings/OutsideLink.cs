using Core.Texts;
using Engine.Device;

namespace Core.UI;

/// <summary>
/// Opens a web page or a mail link. If the desktop has no program for it, the player gets the address to paste.
/// </summary>
public static class OutsideLink
{
    const float ExtraReadingSeconds = 2;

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
        if (UIController.Instance != null) UIController.Instance.ShowWarningText(Loc.Get(noticeKey), ExtraReadingSeconds);
    }
}
