using DorvoBrumo.Ads;
using DorvoBrumo.Backend;
using Foundation.Tests;
using Foundation.WorkScheduling;

namespace Game.Tests.Backend;

public sealed class PlayerRecordTests : OnlineTest
{
    static readonly (string, string) s_offline = ("backend_enabled", "0");

    [Fact]
    public void A_name_chosen_offline_reaches_the_server_and_a_refused_one_changes_nothing()
    {
        Start(null, s_offline);
        Assert.Equal(ProfilePushResult.Offline, Await(Backend.Profile.PushProfileAsync("Mira", 0, 0)));
        Config.Set(PlayerProfile.NameKey, "Mira", ConfigFlags.Synced);
        GlobalSave.SaveToDisk();

        StartInSync();
        Until(() => Account.Player.Username == "Mira");
        Assert.Equal(ProfilePushResult.InvalidUsername, Await(Backend.Profile.PushProfileAsync(new string('a', 200), 0, 0)));
        Assert.Equal("Mira", Account.Player.Username);
        Assert.Equal(ProfilePushResult.Ok, Await(Backend.Profile.PushProfileAsync("Deniz", 2, 1)));
        Assert.Equal(
            ("Deniz", "Deniz", "2"), (Account.Player.Username, Backend.Player!.Username, Account.Player.ProfilePicture!.Value));
    }

    [Fact]
    public void An_account_of_the_old_sign_in_is_taken_over_once_with_its_progress()
    {
        Start(null, s_offline);
        Level.Value = 31;
        Config.Set("firebase_user_id", "old");
        GlobalSave.SaveToDisk();

        Kill();
        var oldSignIn = new FakeFirebase();
        OutsideServices.Firebase = oldSignIn;
        Start();
        Until(() =>
        {
            oldSignIn.SignIn(new FirebaseUser("old", 0));
            return SDKManager.Instance.Firebase.Auth.AuthStateKnown;
        });
        Sync();
        string id = Backend.PlayerId;
        Assert.Equal(("migrated", 31), (Backend.Auth!.StartupOutcome, Account.SavedNumber("level")));

        StartInSync();
        Assert.Equal(("refreshed", id, 31), (Backend.Auth!.StartupOutcome, Backend.PlayerId, Level.Value));
    }

    [Theory]
    [InlineData(12.5)]
    [InlineData(0)]
    public void The_worth_of_an_ad_seen_offline_is_reported_once_whether_the_server_takes_it_or_not(double ecpm)
    {
        Start(null, s_offline);
        PersistentJobService.Instance.AddJob(new ReportAdEcpmJob { Ecpm = ecpm }, ReportAdEcpmJob.Key);
        GlobalSave.SaveToDisk();

        StartInSync();
        Until(() => CallsOf("ReportAdEcpm") == 1);
        Linger();
        StartInSync();
        Linger();
        Assert.Equal(1, CallsOf("ReportAdEcpm"));

        void Linger()
        {
            var end = Clock.GetUtcNow().AddSeconds(20);
            Until(() => Clock.GetUtcNow() >= end);
        }
    }
}
