using System.Text.Json;
using DorvoBrumo.Support;
using Engine.Loop;
using Foundation.Promises;
using Game.Tests.Backend;
using Server;

namespace Game.Tests.Accounts;

public sealed class SupportTests : OnlineTest
{
    readonly FakeKit m_kit = new();

    SupportTicket Ticket => Server.Read(state => state.Tickets.Single());

    [Fact]
    public void A_report_arrives_with_its_logs_and_the_save_without_its_tokens()
    {
        StartWithLog();
        Config.Set("fcm_token", "secret");
        Config.Set("my_token_count", "3");
        Config.Set("note", $"in {App.DataFolder}, for anna@example.com");
        var first = BugReportUtility.SendAsync("topic", "Top düştü <3", commandId: "c1");
        Assert.False(Wait(BugReportUtility.SendAsync("topic", "too soon")));
        Assert.True(Wait(first));

        var files = Ticket.ReadFiles();
        var save = JsonElement.Parse(files["final_info.json"]).GetProperty("DiskSave");
        Assert.Equal("a line in <data>/saves\n", files["run.log"]);
        Assert.Equal("in <data>, for <mail>", save.GetProperty("note").GetString());
        Assert.Equal("<redacted>", save.GetProperty("fcm_token").GetString());
        Assert.Equal("3", save.GetProperty("my_token_count").GetString());
        Assert.Matches("""^\{"topic":"topic","message":"Top düştü <3",.*"commandId":"c1","deviceId":".+"}$""", Ticket.Request);
        Assert.Empty(Directory.GetFiles(App.DataFolder, "*.zip", SearchOption.AllDirectories));
    }

    [Theory]
    [InlineData("", "missing upload target: uploadUrl")]
    [InlineData("http://logs.invalid/up", "upload address is refused")]
    public void Logs_go_only_to_a_safe_address(string address, string warning)
    {
        StartWithLog();
        Server.Change(state => state.LogsUrl = address);

        Assert.False(Wait(BugReportUtility.SendAsync("topic", "text")));
        Assert.True(Logged(warning));
        Assert.False(Logged(Ticket.UploadKey) || BugReportUtility.IsSending);
    }

    [Theory]
    [InlineData(-3, "faqs")]
    [InlineData("many", "faqs")]
    [InlineData("2", "conversation")]
    public void Support_opens_with_the_ticket_and_shows_an_unread_answer_first(object unread, string screen)
    {
        var service = InstallKit();
        m_kit.Listener!.HandleHelpshiftEvent("receivedUnreadMessageCount", new Dictionary<string, object?> { ["count"] = unread });

        Assert.Equal(HelpshiftContactResult.Opened, Wait(service.ContactSupportAsync()));
        Assert.StartsWith($$"""{{screen}} {"cifs":{"support_ticket_id":{"type":"singleline","value":"{{Ticket.Id}}""", m_kit.Shown);
        Assert.Equal((Backend.PlayerId, "/api/support/helpshift/tickets"), (service.LoggedInUserId, Ticket.Path));
    }

    [Fact]
    public void A_slow_report_is_called_off_and_opens_nothing()
    {
        var service = InstallKit();
        Server.Faults.Delay = TimeSpan.FromMinutes(1);
        var contact = service.ContactSupportAsync();
        Assert.Equal(HelpshiftContactResult.Busy, Wait(service.ContactSupportAsync()));

        Assert.Equal(HelpshiftContactResult.BackendTimeout, Wait(contact, tick: 0.1));
        Until(() => !BugReportUtility.IsSending);
        Assert.Null(m_kit.Shown);
    }

    void StartWithLog()
    {
        StartInSync();
        string logs = Directory.CreateDirectory(Path.Combine(App.DataFolder, "Logs")).FullName;
        File.WriteAllText(Path.Combine(logs, "run.log"), $"a line in {App.DataFolder}/saves");
    }

    HelpshiftService InstallKit()
    {
        StartWithLog();
        HelpshiftService.Sdk = m_kit;
        var service = new HelpshiftService { DomainName = "help", AndroidPlatformId = "game" };
        service.OnCreate();
        return service;
    }

    /// <param name="tick">Without it, no time passes while the report is in flight.</param>
    T Wait<T>(Promise<T> promise, double tick = 0)
    {
        var task = Run();
        while (!task.IsCompleted) Step(tick);
        return Await(task);

        async Task<T> Run() => await promise;
    }

    sealed class FakeKit : IHelpshift
    {
        public IHelpshiftEventsListener? Listener { get; private set; }

        public string? Shown { get; private set; }

        public string Version => "1";

        public void Install(string platformId, string domainName, IReadOnlyDictionary<string, object> config) { }

        public void SetEventsListener(IHelpshiftEventsListener listener) => Listener = listener;

        public bool Login(IReadOnlyDictionary<string, string> user) => true;

        public void RequestUnreadMessageCount(bool fetchFromServer) { }

        public void ShowConversation(IReadOnlyDictionary<string, object>? config) =>
            Shown = "conversation " + JsonSerializer.Serialize(config);

        public void ShowFAQs(IReadOnlyDictionary<string, object>? config) => Shown = "faqs " + JsonSerializer.Serialize(config);

        public void RegisterPushToken(string token) { }
    }
}
