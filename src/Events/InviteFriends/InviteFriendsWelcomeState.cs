namespace Core.LiveOps.InviteFriends;

/// <summary>An invited player is greeted once, on whichever device.</summary>
public static class InviteFriendsWelcomeState
{
    public const string ShownKey = "invite_friends_welcome_shown";

    public static bool HasBeenShown => Config.Get(ShownKey, false);

    public static void MarkShown() => Config.Set(ShownKey, true, ConfigFlags.Synced);
}
