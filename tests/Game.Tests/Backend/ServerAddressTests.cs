/*
 * Holds the client to the server address it was given: neither settings nor a server's answers may
 * lead it elsewhere, and another server gets no stored login. Two loopback listeners help: one
 * gives each request the reply set in m_answer and records its body in m_requests, the other
 * stands for the forbidden address. A test sets m_answer before it connects, then looks at
 * m_requests or at whether m_visit has completed.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Text;
using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Auth;

namespace Game.Tests.Backend;

/// <summary>Whoever names the server's address gets the player's login.</summary>
public sealed class ServerAddressTests : OnlineTest
{
    readonly HttpListener m_server, m_elsewhere = Loopback.Listen();
    /// <summary>
    /// Waits from the constructor on, so a request to the forbidden address completes it, whenever
    /// in the test it comes.
    /// </summary>
    readonly Task<HttpListenerContext> m_visit;
    readonly ConcurrentQueue<string> m_requests = [];
    (int Status, string Text) m_answer;

    public ServerAddressTests() => (m_server, m_visit) = (Loopback.Serve(Answer), m_elsewhere.GetContextAsync());

    string Elsewhere => m_elsewhere.Prefixes.First() + "game";

    public override void Dispose()
    {
        base.Dispose();
        m_server.Close();
        m_elsewhere.Close();
    }

    [Fact]
    public void No_save_setting_or_server_names_it()
    {
        string[] keys = ["backend_url", "backend_url_dev", "backend_relay_url", "backend_relay_url_dev"];
        foreach (string key in keys) Server.SetRemote(key, Elsewhere);
        StartInSync();
        Until(() => Backend.RemoteConfig.HasFetched);
        foreach (string key in keys) Config.Set(key, Elsewhere, ConfigFlags.Default);
        Server.Change(static state => state.AsksForRelay = true);
        // The second start runs with all three in place: the remote values, the values in the
        // save, and a server that asks for a relay.
        StartInSync();
        Assert.Equal((Server.HubUrl, "", false), (Backend.ResolvedHubUrl, BackendConfig.GetRelayUrl(), m_visit.IsCompleted));

        // The four keys still hold the forbidden address here, yet the shipped one must come back
        // unchanged.
        Kill();
        Assert.Equal("https://shipped.example/game", BackendConfig.GetUrl("https://shipped.example/game"));
    }

    /// <summary>
    /// The first two cases redirect by status 307, with and without the restriction to web sockets;
    /// the third succeeds with 200 and names the other address in its JSON.
    /// </summary>
    [Theory]
    [InlineData(true, 307, "")]
    [InlineData(false, 307, "")]
    [InlineData(false, 200, """{"url": "ELSEWHERE"}""")]
    public async Task The_hub_leads_nobody_elsewhere(bool webSocketsOnly, int status, string answer)
    {
        m_answer = (status, answer.Replace("ELSEWHERE", Elsewhere));
        await using var hub = new GameHubConnection(new HubSettings(m_server.Prefixes.First() + "game", "game", "player")
        {
            AccessTokenProvider = static () => Task.FromResult<string?>("secret"),
            WebSocketsOnly = webSocketsOnly,
        });
        var connect = hub.ConnectAsync(CancellationToken.None);
        // WhenAny returns whichever task ends first, so a visit to the forbidden address fails
        // here, and the test can't hang on a connection that was led away.
        Assert.Same(connect, await Task.WhenAny(connect, m_visit));
        await Assert.ThrowsAnyAsync<Exception>(() => connect);
    }

    [Fact]
    public void The_sign_in_follows_no_redirection()
    {
        m_answer = (307, "");
        HubUrl = m_server.Prefixes.First() + "game";
        Start();
        // A second request shows that the client went on after a redirection; a visit ends the
        // wait early and fails the assertion below.
        Until(() => m_requests.Count > 1 || m_visit.IsCompleted);
        Assert.False(m_visit.IsCompleted);
    }

    [Fact]
    public void A_visit_to_another_server_takes_no_login_along_and_costs_none()
    {
        string home = HubUrl = Server.HubUrl.Replace("127.0.0.1", "localhost");
        StartInSync();
        string player = Backend.PlayerId;
        var secrets = Server.Read(static state => state.Sessions.Select(static session => session.RefreshToken)
            .Concat(state.Devices.Select(static device => device.Value.Key)).ToList());
        // The visited server calls the refresh token invalid. That verdict must not cost the login
        // kept for the home server, which the Refreshed outcome at the end proves.
        m_answer = (401, $$"""{"error": "{{AuthErrorCodes.RefreshTokenInvalid}}"}""");
        HubUrl = m_server.Prefixes.First() + "game";
        Start();
        Until(() => m_requests.Count > 3);
        Assert.DoesNotContain(m_requests, request => secrets.Exists(request.Contains));

        HubUrl = home;
        StartInSync();
        Assert.Equal((player, AuthOutcomes.Refreshed), (Backend.PlayerId, Backend.Auth!.StartupOutcome));
    }

    void Answer(HttpListenerContext context)
    {
        using var request = new StreamReader(context.Request.InputStream);
        // Queued before the reply goes out, so a test that waits for a count may see it before the
        // client has its answer.
        m_requests.Enqueue(request.ReadToEnd());
        if (m_answer.Status == 307) context.Response.RedirectLocation = Elsewhere;
        context.Response.StatusCode = m_answer.Status;
        context.Response.Close(Encoding.UTF8.GetBytes(m_answer.Text), willBlock: true);
    }
}
