using System.Text.Json;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.Social;
using Foundation.Promises.Extensions;

namespace Driver;

/// <summary>Accounts and support on the test server.</summary>
static class AccountCommands
{
    [Command("server leave after CALL", "the next such call is answered; from then on nobody can connect")]
    static void LeaveAfter(Session session, string call) => ScriptServer.Running.Faults.LeaveAfter(call);

    [Command("server delete", "the account that is played, and its connections break")]
    static void Delete(Session session)
    {
        ScriptServer.Running.Change(state =>
        {
            state.Accounts[BackendService.Instance.PlayerId].Player.IsDeleted = true;
            state.Sessions.Clear();
        });
        ScriptServer.Cut(session);
    }

    [Command("sign TYPE", "in with that account, or out if it is signed in")]
    static void Sign(Session session, SocialCredentialType type)
    {
        var social = SocialLoginService.Instance;
        if (!social.IsBusy) (social.IsSignedInWith(type) ? social.LogoutAsync(type) : social.LoginAsync(type)).Forget();
    }

    [Topic("account", "providers (signed in with), kind, busy, held (a gate of the switch)", OnRequest = true)]
    static object Account() => new
    {
        Providers = BackendService.Instance.Session.SignedInProviders,
        Kind = BackendService.Instance.Session.AuthSessionKind,
        Busy = SocialLoginService.Instance.IsBusy,
        Held = BackendService.Instance.SwitchInProgress || !PlayerSaveService.Instance.CanReset,
    };

    [Topic("ticket", "of the latest bug report: count, topic, logs, hasInfo, secrets (credentials in it)", OnRequest = true)]
    static object Ticket() => ScriptServer.Running.Read(state =>
    {
        var ticket = state.Tickets.LastOrDefault();
        var request = JsonElement.Parse(ticket?.Request ?? """{"topic":""}""");
        var files = ticket?.ReadFiles() ?? [];
        var secrets = state.Sessions.SelectMany(session => new[] { session.AccessToken, session.RefreshToken })
            .Concat(state.Devices.Values.Select(device => device.Key))
            .Concat(state.Tickets.Select(each => each.UploadKey));
        return new
        {
            state.Tickets.Count,
            Topic = request.GetProperty("topic").GetString(),
            Logs = files.Count(file => file.Key.EndsWith(".log", StringComparison.Ordinal) && file.Value.Length > 0),
            HasInfo = files.ContainsKey("final_info.json"),
            Secrets = secrets.Count(secret => files.Values.Any(text => text.Contains(secret))),
        };
    });
}
