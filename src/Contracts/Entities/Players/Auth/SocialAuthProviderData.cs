/*
 * Holds a provider's user id for an account with details of the link, as a value in
 * PlayerSocialAuth.Providers.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Players.Auth;

/// <summary>The link of an account to one sign-in provider.</summary>
[MessagePackObject]
public sealed class SocialAuthProviderData
{
    public SocialAuthProviderData() { }

    /// <summary>
    /// Takes only key 0; the other fields are set through their setters and otherwise stay null or
    /// false.
    /// </summary>
    [SerializationConstructor]
    public SocialAuthProviderData(string? uid) => Uid = uid;

    [Key(0), JsonPropertyName("uid")] public string? Uid { get; set; }

    [Key(1), JsonPropertyName("link_date")] public DateTime? LinkDate { get; set; }

    [Key(2), JsonPropertyName("prev_uid")] public string? PrevUid { get; set; }

    [Key(3), JsonPropertyName("joined_notification_consumed")] public bool JoinedNotificationConsumed { get; set; }
}
