namespace ZarederIdeve.Contracts.Enums;

/// <summary>Who is ranked on a board, and from where.</summary>
public enum LeaderboardType
{
    None = 0,
    GlobalPlayer = 1,
    CountryPlayer = 2,
    GlobalTeam = 3,
    CountryTeam = 4,
}
