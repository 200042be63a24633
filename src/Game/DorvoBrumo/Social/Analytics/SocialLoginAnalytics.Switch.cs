using DorvoBrumo.Backend.Save;
using Engine.Device;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Social;

/// <summary>Reports a switch of accounts; one that only the next launch can finish is reported by that launch.</summary>
public static partial class SocialLoginAnalytics
{
    /// <summary>Holds "switch|reason|from player|to player|from level|to level|from analytics id".</summary>
    const string PendingSwitchKey = "social_login_pending_account_switch";

    /// <summary>Null while analytics has none yet.</summary>
    public static string? CurrentTalvenId() => CommonAnalyticsValues.HasTalvenId ? CommonAnalyticsValues.TalvenId : null;

    public static void SendAccountSwitch(SocialLoginAttempt? attempt, AccountSwitchDto to, SwitchOrigin from) =>
        TalvenAnalytics.SendEvent(
            new AccountSwitchAnalyticsEvent(
                attempt, to.SwitchId, to.Reason, from, to.PlayerId, CurrentTalvenId(), to.Target?.Level));

    public static void StorePendingAccountSwitch(AccountSwitchDto to, SwitchOrigin from)
    {
        Preferences.SetText(
            PendingSwitchKey,
            $"{to.SwitchId}|{to.Reason}|{from.PlayerId}|{to.PlayerId}|{from.Level}|{to.Target?.Level}|{from.TalvenId}");
        Preferences.Save();
    }

    public static void TrySendPendingAccountSwitch()
    {
        string record = Preferences.GetText(PendingSwitchKey);
        if (record.Length == 0 || PlayerSaveService.Instance.IsSwitchResetPending) return;
        Preferences.Delete(PendingSwitchKey);
        Preferences.Save();
        if (record.Split('|') is not [var id, var reason, var fromPlayer, var toPlayer, var fromLevel, var toLevel, .. var rest])
            return;
        string playing = Backend.PlayerId;
        if (toPlayer != playing)
        {
            Log.Message($"[SocialLogin] Dropping the owed account_switch {id}: this phone plays {playing}, not {toPlayer}.");
            return;
        }

        var from = new SwitchOrigin(fromPlayer, rest is [{ Length: > 0 } talvenId, ..] ? talvenId : null, Number(fromLevel) ?? 0);
        TalvenAnalytics.SendEvent(
            new AccountSwitchAnalyticsEvent(null, id, reason, from, toPlayer, CurrentTalvenId(), Number(toLevel)));
        Log.Message($"[SocialLogin] Sent the account_switch {id} owed from the switch finished on this launch.");

        static int? Number(string text) => int.TryParse(text, out int number) ? number : null;
    }
}
