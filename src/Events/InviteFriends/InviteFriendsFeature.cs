/// <summary>Rewards for invited friends.</summary>
public static class InviteFriendsFeature
{
    public static bool Enabled => Config.Get("invite_friends_enabled", false);
}
