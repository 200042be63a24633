/*
 * Identifies a user by provider and uid together.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Players.Auth;

/// <summary>A user of a sign-in provider.</summary>
[MessagePackObject]
public sealed class SocialUser
{
    public SocialUser() { }

    /// <summary>
    /// Both are strings matched by position, so the order must stay that of the keys.
    /// </summary>
    [SerializationConstructor]
    public SocialUser(string? provider, string? uid) => (Provider, Uid) = (provider, uid);

    [Key(0)] public string? Provider { get; set; }

    [Key(1)] public string? Uid { get; set; }
}
