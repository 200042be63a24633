namespace Core.LiveOps.BrumoLeague;

/// <summary>The server's answer with the tier in which a player begins.</summary>
public sealed class BrumoLeagueSeedDto
{
    public int League { get; set; }
}
