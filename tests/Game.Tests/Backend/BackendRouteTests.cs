using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Auth;
using static DorvoBrumo.Backend.BackendRoute;

namespace Game.Tests.Backend;

public sealed class BackendRouteTests
{
    /// <summary>
    /// s: the current host stalls, o: the other one stalls, f: it fails, a: it answers, R and M: the server picks the host, F:
    /// forced.
    /// </summary>
    [Theory]
    [InlineData("ss", false, "")]
    [InlineData("ss", true, "relay stall")]
    [InlineData("sas", true, "")]
    [InlineData("oo", true, "")]
    [InlineData("ff", true, "")]
    [InlineData("RR", false, "relay server")]
    [InlineData("Rff", false, "relay server, main stall")]
    [InlineData("RssMR", false, "relay server, main stall")]
    [InlineData("RssFss", false, "relay server, main stall, relay debug")]
    public void The_host_changes_on_the_servers_word_and_after_two_stalls(string steps, bool fallback, string changes)
    {
        var route = new BackendRoute("main", "relay", false, false, fallback, 10);
        var seen = new List<string>();
        var token = route.HostChangedToken;
        route.HostChanged += (_, reason) => seen.Add($"{route.HubUrl} {reason}");
        foreach (char step in steps)
        {
            if (step is 's' or 'o') route.ReportStall(Channel.Hub, route.UsesRelay == (step == 's'));
            else if (step == 'f') route.ReportFailure(Channel.Hub, route.UsesRelay);
            else if (step == 'a') route.ReportAnswered(Channel.Hub, route.UsesRelay);
            else if (step == 'F') route.SetForced(true);
            else route.OnServerAnswer(step == 'R');
        }

        Assert.Equal(changes, string.Join(", ", seen));
        Assert.Equal((seen.Count > 0, false), (token.IsCancellationRequested, route.HostChangedToken.IsCancellationRequested));
    }

    [Fact]
    public void Patience_grows_when_both_hosts_stall()
    {
        var route = new BackendRoute("main", "relay", false, false, true, 3);
        var seconds = new List<double>();
        for (int i = 0; i < 14; i++)
        {
            if (i % 2 == 0) seconds.Add(route.StallTimeout.TotalSeconds);
            route.ReportStall(Channel.Rest, route.UsesRelay);
        }

        Assert.Equal([3, 3, 6, 6, 12, 12, 20], seconds);
    }

    [Theory]
    [InlineData("https://example.com/game/", true, "https://example.com")]
    [InlineData("https://example.com", true, "https://example.com")]
    [InlineData("http://127.0.0.1:5000/game", true, "http://127.0.0.1:5000")]
    [InlineData("http://example.com/game", false, null)]
    [InlineData("http://localhost.example.com/game", false, null)]
    [InlineData("file:///game", false, null)]
    public void Tokens_go_to_encrypted_addresses_or_stay_on_this_machine(string address, bool isSafe, string? restBase)
    {
        Assert.Equal(isSafe, WebAddress.IsSafe(address));
        if (isSafe) Assert.Equal(restBase, BackendAuth.RestBaseFromHubUrl(address));
    }

    [Fact]
    public void Headers_name_what_is_known_and_builds_as_plain_numbers()
    {
        var settings = new HubSettings("", "game", "") { Build = "00123", InstallBuild = "1.2", MmpId = "" };
        Assert.Equal(
            "QEB-Game-Id=game QEB-Player-Id= QEB-Client-Build=00123 QEB-Client-InstallBuild=1.2 QEB-Active-Build=123",
            string.Join(' ', settings.Headers().Select(header => $"{header.Name}={header.Value}")));
    }
}
