namespace DorvoBrumo.Social;

/// <summary>Whom a player can sign in with.</summary>
public enum SocialCredentialType
{
    Facebook = 5,
    Google = 10,
    Apple = 15,
}
