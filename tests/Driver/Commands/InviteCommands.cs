using Core.LiveOps.InviteFriends;
using DorvoBrumo.Referrals;
using Engine.Loop;

namespace Driver;

/// <summary>Lets two players take turns on their own devices, with an invitation passed between them.</summary>
static class InviteCommands
{
    const string LinkNote = "invite link", PlayerNote = "invite player";

    [Command("invite keep", "remembers the link in what the game has shared last")]
    static void Keep(Session session) =>
        session.Progress.Notes[LinkNote] = session.Device.Opened.LastOrDefault()?.Split(' ')[^1]
            ?? throw new ScriptException("nothing was shared.");

    [Command("invite follow", "the next start comes through that link", BeforeStart = true)]
    static void Follow(Session session) => session.Options.AddRange(["--link", session.Progress.Notes[LinkNote]]);

    [Command("invite turn NAME", "between two lives: takes that player's device; the one at the start is \"first\"",
        BeforeStart = true)]
    static void Turn(Session session, string name)
    {
        if (session.IsRunning) throw new ScriptException("the program has to be stopped first.");
        Directory.Move(App.DataFolder, FolderOf(session.Progress.Notes.GetValueOrDefault(PlayerNote, "first")));
        Directory.CreateDirectory(FolderOf(name));
        Directory.Move(FolderOf(name), App.DataFolder);
        session.Progress.Notes[PlayerNote] = name;

        static string FolderOf(string player) => $"{App.DataFolder}-{player}";
    }

    [Topic("invites", "total, claimed, pending, inviter", OnRequest = true)]
    static object Invites() => new
    {
        Total = InviteFriendsService.Instance.TotalInvites,
        Claimed = InviteFriendsService.Instance.ClaimedSteps,
        Pending = InviteFriendsService.Instance.PendingStepCount,
        Inviter = ReferralService.Instance.ReferrerProfile?.Username,
    };
}
