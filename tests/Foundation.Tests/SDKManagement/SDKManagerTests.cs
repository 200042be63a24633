/*
 * Starts SDKManager with a fake Firebase or none and checks sign-in, analytics events, consent and
 * push messages. Start installs the outside services first, then activates a scene object that
 * holds the service loader and the manager, and runs some frames. From there the tests raise
 * events on the fake and compare the wrappers, Config and the event names gathered in m_events.
 * The consent test alone skips Start and uses the analytics wrapper directly.
 */
using Engine.Device;
using Engine.Objects;
using Foundation.WorkScheduling;

namespace Foundation.Tests;

public sealed class SDKManagerTests : AnalyticsTest
{
    readonly List<string> m_events = [];

    [Fact]
    public void Without_any_service_the_game_starts_and_everybody_gets_an_answer()
    {
        var decisions = new List<bool>();
        SDKManager.PostATT += decisions.Add;
        // One subscriber that throws accounts for the single problem expected below, and must not
        // stop the start.
        SDKManager.PostATT += _ => throw new InvalidOperationException("no");
        Config.Set("firebase_id_token", "of an early version");
        var manager = Start();
        Assert.Single(TakeProblems());
        Assert.False(Config.Exists("firebase_id_token"));
        Assert.Equal([true], decisions);
        Assert.True(SDKManager.AttResolved && manager.Firebase.Auth.AuthStateKnown);
        Assert.Null(manager.Firebase.Auth.CurrentUser);
        manager.Firebase.Messaging.RequestPermission();
        // Neither call has a Firebase behind it; the test passes only if they return without
        // throwing.
        manager.Firebase.Analytics.ApplyConsent(isGdprGeography: true);

        var logins = new List<FacebookLoginResult>();
        manager.Facebook.LoginAsync().ContinueWith(logins.Add);
        // Even a login that cannot work answers a few frames later, not inside the call, and
        // reports a failure with an exception instead of a cancellation.
        Assert.Empty(logins);
        RunFrames(5);
        Assert.Equal((false, false), (Assert.Single(logins).Success, logins[0].Cancelled));
        Assert.NotNull(logins[0].Exception);
    }

    [Fact]
    public void A_new_player_is_signed_in_once_firebase_can_run()
    {
        var firebase = new FakeFirebase { MissingFor = 2 };
        var auth = Start(firebase).Firebase.Auth;
        // After a second only the first check has been made. The twelve seconds that follow leave
        // time for the two repeats that MissingFor = 2 demands.
        RunFrames(60);
        Assert.Equal((1, false), (firebase.DependencyChecks, auth.AuthStateKnown));
        RunFrames(12 * 60);
        Assert.Equal(3, firebase.DependencyChecks);

        // Reports that nobody is signed in, upon which the wrapper signs in anonymously and the
        // fake creates the new account.
        firebase.SignIn(null);
        RunFrames(2);
        Assert.Equal(["first_login", "new_user"], m_events);
        Assert.Equal(("anonymous", "token of anonymous"), (auth.CurrentUser?.UserId, auth.IdToken));
        Assert.Equal("installation", Config.Get<string>("firebase_installation_id"));

        // The server says who the player is, unless it leaves that to Firebase.
        Assert.False(Config.Exists("firebase_user_id"));
        auth.PublishIdentity("player");
        Assert.Equal("player", Config.Get<string>("firebase_user_id"));
        auth.ClaimIdentityForFirebase();
        Assert.Equal("anonymous", Config.Get<string>("firebase_user_id"));
    }

    [Fact]
    public void An_account_that_outlived_the_players_files_is_kept()
    {
        var firebase = new FakeFirebase();
        var auth = Start(firebase).Firebase.Auth;
        // The 0 stands where SignInAnonymously puts the current time, so the account looks far
        // older than the player's empty files. That gives app_reset instead of new_user.
        firebase.SignIn(new FirebaseUser("old", 0));
        RunFrames(2);
        Assert.Equal(["app_reset"], m_events);
        Assert.Equal(("old", true), (auth.RetainedUserId, auth.RetainedUserWithoutLocalData));

        // A token that arrives for one user after another has signed in is discarded.
        firebase.Token = null;
        firebase.SignIn(new FirebaseUser("other", 0));
        // The token of the previous user must be gone at once, even though none has arrived for
        // the new one. It is asked for again within the five seconds below.
        Assert.Null(auth.IdToken);
        RunFrames(2);
        firebase.Token = "late";
        RunFrames(5 * 60);
        Assert.Equal("late of other", auth.IdToken);

        firebase.SignIn(null);
        Assert.Equal((true, null, null), (auth.SignedOut, auth.CurrentUser, auth.IdToken));
    }

    /// <summary>
    /// In the last two cases only the vendor's interest differs: with 1 the user data is allowed,
    /// with 0 it is not, while the other two answers stay the same.
    /// </summary>
    [Theory]
    [InlineData(null, "", "", null, true, null, null)] // nobody knows anything yet
    [InlineData(null, "", "", true, false, false, false)] // must be asked, and wasn't
    [InlineData(null, "", "", false, true, true, true)]
    [InlineData("1111111", "1", "", true, true, true, true)]
    [InlineData("1111111", "0", "1", false, false, false, false)] // the vendor isn't allowed
    [InlineData("1011", "1", "1", null, true, true, true)] // a legitimate interest in measuring is enough
    [InlineData("1011", "1", "0", null, true, false, true)]
    public void The_consent_dialog_decides(
        string? purposes, string vendor, string vendorInterest, bool? isGdpr,
        bool adStorage, bool? adUserData, bool? adPersonalization)
    {
        var firebase = new FakeFirebase();
        OutsideServices.Firebase = firebase;
        if (purposes != null)
        {
            Preferences.SetInt("IABTCF_gdprApplies", 1);
            Preferences.SetText("IABTCF_PurposeConsents", purposes);
            Preferences.SetText("IABTCF_PurposeLegitimateInterests", "0000001");
            // Each digit stands for one vendor by its position. Padding puts the given digit at
            // place 755 behind 754 zeros, and an empty string gives zeros only.
            Preferences.SetText("IABTCF_VendorConsents", vendor.PadLeft(755, '0'));
            Preferences.SetText("IABTCF_VendorLegitimateInterests", vendorInterest.PadLeft(755, '0'));
        }

        new FirebaseAnalyticsWrapper().ApplyConsent(isGdpr);
        // Cleared before the assertion, so that a failing case leaves no consent behind for the
        // next.
        Preferences.DeleteAll();
        Assert.Equal(new FirebaseConsent(adStorage, adUserData, adPersonalization), firebase.Consent);
    }

    [Fact]
    public void Push_messages_arrive_once_however_often_the_permission_is_asked_for_and_stay_out_of_the_log()
    {
        var messaging = Start(new FakeFirebase()).Firebase.Messaging;
        int messages = 0;
        messaging.MessageReceived += _ => messages++;
        messaging.RequestPermission();
        messaging.RequestPermission();
        RunFrames(2);
        // The fake sends one message per request, so two are right; a handler attached anew by
        // each request would give more.
        Assert.Equal((2, "push-secret"), (messages, messaging.FCMToken));
        Assert.DoesNotContain(LogMessages, line => line.Contains("secret"));
    }

    SDKManager Start(FakeFirebase? firebase = null)
    {
        OutsideServices.Firebase = firebase;
        Engine.Loop.MainThread.Claim();
        // Session events are left out because their number depends on how long a test runs. The
        // listener is added before the services start, so the first events are caught too.
        TalvenAnalytics.AddOnBeforeSendEventListener("test", evt =>
        {
            if (evt is not (SessionStartAnalyticsEvent or SessionPingAnalyticsEvent)) m_events.Add(evt.event_name);
        });
        var services = new SceneObject("services");
        // The object stays inactive until the managers are listed and SDKManager is added, so that
        // activation finds the complete set.
        services.SetActive(false);
        Service[] managers = [new WorkManager(), new AnalyticsManager(), new MainThreadHelperService()];
        services.Add<ServiceLoader>().Managers.AddRange(managers);
        var manager = services.Add<SDKManager>();
        services.SetActive(true);
        RunFrames(12);
        return manager;
    }
}
