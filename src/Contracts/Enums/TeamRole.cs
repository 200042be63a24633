namespace ZarederIdeve.Contracts.Enums;

/// <summary>What a member may do in a team.</summary>
public enum TeamRole
{
    None = 0,
    Member = 1,
    Administrator = 2,
    Moderator = 3,
}
