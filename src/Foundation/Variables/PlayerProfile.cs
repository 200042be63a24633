namespace Foundation;

/// <summary>The player's saved name and picture. They travel with the cloud save.</summary>
public static class PlayerProfile
{
    public const string NameKey = "player_name";
    public const string IsNameSetKey = "is_player_name_set";
    public const string IconKey = "player_icon";
    public const string FrameKey = "player_frame";

    /// <summary>Empty until there is one.</summary>
    public static string Name
    {
        get => Config.Get(NameKey, "") ?? "";
        set => Config.Set(NameKey, value, ConfigFlags.Synced);
    }

    /// <summary>The player has chosen a name once, even if the server refused it later.</summary>
    public static bool IsNameSet
    {
        get => Config.Get(IsNameSetKey, false);
        set => Config.Set(IsNameSetKey, value, ConfigFlags.Synced);
    }

    public static int Icon
    {
        get => Config.Get(IconKey, 0);
        set => Config.Set(IconKey, value, ConfigFlags.Synced);
    }

    public static int Frame
    {
        get => Config.Get(FrameKey, 0);
        set => Config.Set(FrameKey, value, ConfigFlags.Synced);
    }

    /// <summary>The listener is called for every change of the avatar or the frame.</summary>
    public static void AddPictureListener(Action<int, int> listener)
    {
        Config.AddListener(IconKey, listener, invokeImmediately: false);
        Config.AddListener(FrameKey, listener, invokeImmediately: false);
    }

    public static void RemovePictureListener(Action<int, int> listener)
    {
        Config.RemoveListener(IconKey, listener);
        Config.RemoveListener(FrameKey, listener);
    }
}
