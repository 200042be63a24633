using Core.Texts;
using DorvoBrumo.Backend;

namespace Core.LiveOps.BrumoLeague;

/// <summary>
/// Weeks begin and results are shown only while the server is reachable. A game without a server counts as online.
/// </summary>
public static class BrumoLeagueOnlineGate
{
    public static bool IsOnline => !BackendService.Instance.IsConfigured || BackendService.Instance.IsConnected;

    public static bool CheckOrWarn()
    {
        if (IsOnline) return true;
        ShowWarning();
        return false;
    }

    public static void ShowWarning()
    {
        if (UIController.Instance != null) UIController.Instance.ShowWarningText(Loc.Get("_noInternetInfo"));
    }
}
