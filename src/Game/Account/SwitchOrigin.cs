using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;

namespace DorvoBrumo.Social;

/// <summary>The account that a switch leaves, as it was just before.</summary>
/// <param name="TalvenId">Its user id in analytics, if it had one yet.</param>
public sealed record SwitchOrigin(string PlayerId, string? TalvenId, int Level)
{
    /// <summary>It can't be signed in to, so only this device leads back to it.</summary>
    public bool IsGuest { get; private init; }

    public static SwitchOrigin Now() => new(
        BackendService.StoredPlayerId, SocialLoginAnalytics.CurrentTalvenId(), Config.Get(PlayerSaveEngine.CurrentLevelKey, 1))
    {
        IsGuest = BackendService.Instance.IsPlayerReady
            && !Enum.GetValues<SocialCredentialType>().Any(SocialLoginService.Instance.IsLinkedTo),
    };
}
