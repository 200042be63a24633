using System.Globalization;
using DorvoBrumo.Backend.Save;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.Players;
using ZarederIdeve.Contracts.Errors;

namespace DorvoBrumo.Backend;

/// <summary>
/// The name and picture that other players see. The device's values win, unless they belong to another account.
/// </summary>
public sealed class ProfileSync(BackendService backend)
{
    const string ProfileOwnerKey = "profile_owner_player_id";

    bool m_isSyncing;

    internal async Task SyncAsync()
    {
        if (backend.Player is not { } player || backend.IsAccountChanging || m_isSyncing) return;
        m_isSyncing = true;
        try { await SyncOnceAsync(player); }
        finally { m_isSyncing = false; }
    }

    /// <param name="username">Null leaves the name as it is.</param>
    public async Task<ProfilePushResult> PushProfileAsync(string? username, int iconIndex, int frameIndex)
    {
        if (backend.IsAccountChanging) return ProfilePushResult.Offline;
        var picture = new ProfilePictureInfo(iconIndex.ToString(CultureInfo.InvariantCulture), frameIndex);
        var result = await backend.SendAsync(
            "UpdatePlayerProfile", hub => hub.UpdatePlayerProfile(new UpdatePlayerProfileDto(username, picture)));
        if (result == null) return ProfilePushResult.Offline;
        if (!result.Success)
        {
            bool isName = result.ErrorCode == GameExceptions.InvalidPlayerUsernameLength;
            return isName ? ProfilePushResult.InvalidUsername : ProfilePushResult.Rejected;
        }

        backend.TakePlayer(result.Value1?.Player ?? backend.Player);
        return ProfilePushResult.Ok;
    }

    async Task SyncOnceAsync(Player player)
    {
        string owner = Config.Get(ProfileOwnerKey, "", ConfigFlags.Default);
        if (owner.Length > 0 && owner != player.Id) AdoptServerProfile(player);
        Config.Set(ProfileOwnerKey, player.Id ?? "");

        string name = PlayerProfile.Name.Trim();
        int icon = PlayerProfile.Icon, frame = PlayerProfile.Frame;
        bool nameMatches = name.Length == 0 || name == player.Username;
        bool pictureMatches = player.ProfilePicture is { } picture
            && picture.Value == icon.ToString(CultureInfo.InvariantCulture) && (picture.FrameId ?? 0) == frame;
        if (!nameMatches || !pictureMatches) await PushProfileAsync(nameMatches ? null : name, icon, frame);
    }

    void AdoptServerProfile(Player player)
    {
        if (!string.IsNullOrEmpty(player.Username)) SetUnlessSaved(PlayerProfile.NameKey, player.Username);
        if (player.ProfilePicture is { } picture)
        {
            if (int.TryParse(picture.Value, CultureInfo.InvariantCulture, out int icon)) SetUnlessSaved(PlayerProfile.IconKey, icon);
            SetUnlessSaved(PlayerProfile.FrameKey, picture.FrameId ?? 0);
        }

        backend.LogInfo(
            "Profile: this phone plays another account now; took its name/avatar from the server where its save had none.");

        static void SetUnlessSaved<T>(string key, T value)
        {
            if (!PlayerSaveService.Instance.BagHas(key)) Config.Set(key, value, ConfigFlags.Synced);
        }
    }
}
