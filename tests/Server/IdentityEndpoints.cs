/*
 * Answers the HTTP requests through which a game obtains or renews its tokens. The generic Map
 * wraps each handler: it runs it under the server's lock, records the call, lets Faults suppress
 * the answer, and adds what the answers have in common. Install, SignIn and Migrate settle on a
 * device and pass it to Open, which starts a session, while Refresh renews an existing one. Both
 * routes end in Describe.
 */
using System.Text.Json;
using DorvoBrumo.Backend;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using ZarederIdeve.Contracts.Auth;

namespace Server;

/// <summary>The four endpoints that issue a session.</summary>
sealed class IdentityEndpoints(TestServer server)
{
    public void Map(IEndpointRouteBuilder routes)
    {
        Map<AuthInstallRequest>(routes, "/auth/install", Install);
        Map<AuthDeviceRequest>(routes, "/auth/device", SignIn);
        Map<AuthMigrateRequest>(routes, "/auth/migrate", Migrate);
        Map<AuthRefreshRequest>(routes, "/auth/refresh", Refresh);
    }

    static (int, object) Refusal(int status, string error) => (status, new AuthErrorResponse { Error = error });

    void Map<T>(IEndpointRouteBuilder routes, string path, Func<ServerState, T, (int Status, object Body)> answer) =>
        routes.MapPost(path, async context =>
        {
            var request = (await context.Request.ReadFromJsonAsync<T>())!;
            // While logins are disabled the handler doesn't run, so no device or session is
            // created.
            var (status, body) = server.Read(state =>
                state.IsLoginDisabled ? Refusal(403, AuthErrorCodes.TalvenAuthDisabled) : answer(state, request));
            server.Calls.Enqueue(path);
            // The state has already changed here. If the answer to a first install is dropped, the
            // device remains, and the retry with the same id gets InstallReplayed instead of
            // Created.
            if (!await server.Faults.BeforeAnswerAsync(path, context.RequestAborted))
            {
                context.Abort();
                return;
            }

            // A missing or unreadable header gives build 0. With a MinBuild of 5, builds 0 to 4
            // must update and 5 need not. Refusals have another type and are skipped.
            int.TryParse(context.Request.Headers[HubSettings.ActiveBuildHeader], out int build);
            (body as AuthSessionResponse)?.UpdateRequired = build < server.Read(state => state.MinBuild);
            // Converted to a node first, so that use_relay can be added to refusals as well as
            // sessions.
            var json = JsonSerializer.SerializeToNode(body)!;
            json["use_relay"] = server.Read(state => state.AsksForRelay);
            context.Response.StatusCode = status;
            await context.Response.WriteAsJsonAsync(json);
        });

    (int, object) Install(ServerState state, AuthInstallRequest request)
    {
        if (request.InstallRequestId is not { Length: > 0 } id) return Refusal(400, AuthErrorCodes.InvalidRequest);
        // Must be read before Register, which adds the id.
        bool isKnown = state.Devices.ContainsKey(id);
        var device = isKnown ? state.Devices[id] : Register(state, id);
        // HasJoined goes first: a device that joined an existing account gets DeviceKey even on
        // its first install.
        return Open(
            state, id, device.HasJoined ? AuthOutcomes.DeviceKey : isKnown ? AuthOutcomes.InstallReplayed : AuthOutcomes.Created);
    }

    (int, object) SignIn(ServerState state, AuthDeviceRequest request)
    {
        if (request.DeviceKey == null) return Refusal(404, AuthErrorCodes.NoAccount);
        // If no key matches, the default pair has a null Key, which leads to the refusal.
        return state.Devices.FirstOrDefault(device => device.Value.Key == request.DeviceKey).Key is { } id
            ? Open(state, id, AuthOutcomes.DeviceKey)
            : Refusal(401, AuthErrorCodes.DeviceKeyInvalid);
    }

    /// <summary>Every token is accepted as valid, and serves as its user's id.</summary>
    (int, object) Migrate(ServerState state, AuthMigrateRequest request)
    {
        if (request.FirebaseIdToken is not { Length: > 0 } token) return Refusal(401, AuthErrorCodes.FirebaseTokenInvalid);
        // The token is the device's id, so migrating twice with it opens the same account.
        if (!state.Devices.ContainsKey(token)) Register(state, token);
        return Open(state, token, AuthOutcomes.Migrated);
    }

    (int, object) Refresh(ServerState state, AuthRefreshRequest request)
    {
        var session = state.Sessions.Find(each => each.RefreshToken == request.RefreshToken);
        if (session == null) return Refusal(401, AuthErrorCodes.RefreshTokenInvalid);
        if (session.IsRevoked) return Refusal(401, AuthErrorCodes.TokenRevoked);
        // Renew keeps the refresh token, and replaces the access token only if it has expired.
        session.Renew(server.Now);
        return Describe(state, session, AuthOutcomes.Refreshed, deviceKey: null);
    }

    /// <summary>
    /// The id must be new, or its device would be overwritten. JoinNextInstallTo is cleared here,
    /// so it applies to one registration, including one by Migrate.
    /// </summary>
    static Device Register(ServerState state, string id)
    {
        string? joined = state.JoinNextInstallTo;
        state.JoinNextInstallTo = null;
        return state.Devices[id] = new Device { PlayerId = joined ?? state.CreateAccount().Player.Id!, HasJoined = joined != null };
    }

    (int, object) Open(ServerState state, string deviceId, string outcome)
    {
        var device = state.Devices[deviceId];
        // The device keeps its key but moves to a fresh account, and Replaced overrides the
        // caller's outcome. This precedes the lines below, which use the new PlayerId.
        if (state.Accounts[device.PlayerId].Player.IsDeleted)
            (device.PlayerId, outcome) = (state.CreateAccount().Player.Id!, AuthOutcomes.Replaced);
        state.Accounts[device.PlayerId].Player.LastLoginAt = server.Now;
        return Describe(state, state.OpenSession(device.PlayerId, deviceId, server.Now), outcome, device.Key);
    }

    static (int, object) Describe(
        ServerState state, Session session, string outcome, string? deviceKey) => (200, new AuthSessionResponse
        {
            PlayerId = session.PlayerId,
            SessionId = session.Id,
            AccessToken = session.AccessToken,
            ExpiresIn = Session.AccessSeconds,
            RefreshToken = session.RefreshToken,
            DeviceKey = deviceKey,
            Kind = state.KindOf(session),
            Outcome = outcome,
            TalvenId = state.Accounts[session.PlayerId].Save?.Data.GetValueOrDefault("talven_id") as string,
        });
}
