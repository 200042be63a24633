using System.Text.Json.Nodes;

namespace Foundation.Tests;

/// <summary>What the game does on a phone with its plugins.</summary>
public sealed class PhoneTests : AnalyticsTest, IEventUploader, IKeychain
{
    readonly Dictionary<string, string> m_keychain = [];
    int m_uploads;
    int m_keychainStatus;

    [Fact]
    public void Events_are_left_as_batches_of_one_for_the_uploader_which_is_woken_now_and_then()
    {
        NativePlugins.Uploader = this;
        var manager = StartManager("https://collector.example.com/");
        manager.OnLateCreate();
        TalvenAnalytics.SendEvent(new NumberEvent(7));
        string file = Assert.Single(Directory.GetFiles(PathOf("Analytics/DispatchQueueV02"), "test_*.txt"));
        var batch = JsonNode.Parse(File.ReadAllText(file))!;
        Assert.Equal(7, (int)batch["test"]![0]!["parameters"]!["number"]!);

        m_uploads = 0;
        FrameSeconds = 1;
        RunFrames(30 + 180 + 180);
        Assert.Equal(5, m_uploads); // what was asked for at the start, after 15, 25, 205 and 385 seconds
    }

    [Fact]
    public void The_devices_id_outlives_the_install_and_a_keychain_that_fails_is_asked_again()
    {
        NativePlugins.Keychain = this;
        m_keychainStatus = -1;
        Assert.Equal(CommonAnalyticsValues.VendorId, CommonAnalyticsValues.DeviceId);
        Assert.Equal(CommonAnalyticsValues.VendorId, CommonAnalyticsValues.DeviceId);
        Assert.Contains("status -1", Assert.Single(TakeProblems()));

        m_keychainStatus = 0;
        string id = CommonAnalyticsValues.DeviceId;
        Assert.Equal(id, Assert.Single(m_keychain).Value);
        StartAgain();
        NativePlugins.Keychain = this;
        Assert.Equal(id, CommonAnalyticsValues.DeviceId);
    }

    void IEventUploader.ScheduleFromGame() => m_uploads++;

    string? IKeychain.Get(string service, string account, out int status)
    {
        bool isThere = m_keychain.TryGetValue(service + account, out string? value);
        status = m_keychainStatus != 0 || isThere ? m_keychainStatus : TalvenKeychain.ItemNotFound;
        return value;
    }

    int IKeychain.Set(string service, string account, string value, KeychainAccessibility accessibility, bool synchronizable)
    {
        m_keychain[service + account] = value;
        return m_keychainStatus;
    }
}
