/*
 * Generates a fixed list of leaderboard entries once, combining random picks from the arrays with
 * scores computed from each rival's place.
 */
using ZarederIdeve.Contracts.Entities.Leaderboards;
using ZarederIdeve.Contracts.Entities.Players;

namespace Server;

/// <summary>Made-up players from many countries, who fill the leaderboards. They are the same in every run.</summary>
static class Rivals
{
    static readonly string[] s_countries = ["TR", "US", "DE", "BR", "JP", "FR", "GB", "ES"];
    static readonly string[] s_teams = ["", "", "", "Sand Kings", "Tin Can Alley", "High Tide", "Çılgın Toplar"];
    static readonly string[] s_moods =
        ["Sunny", "Salty", "Captain", "Lucky", "Wobbly", "Turbo", "Sleepy", "Mighty", "Şen", "Little"];
    static readonly string[] s_names =
        ["Crab", "Otter", "Mia", "Pelican", "Deniz", "Coco", "Yuki", "Gökçe", "Noah", "Starfish", "Léa"];

    /// <summary>
    /// Static initializers run in textual order, so this must stay below the arrays that Make
    /// reads.
    /// </summary>
    public static IReadOnlyList<(string Country, LeaderboardEntryPlayer Entry)> All { get; } = Make(1200);

    /// <summary>
    /// Integer division makes scores fall, with ties, from 1 + 1000 + 12 = 1013 at place 0 to 1 + 7
    /// + 0 = 8 at place 1199. Progression1 is 4 up to place 59 and 0 from 240.
    /// </summary>
    static (string, LeaderboardEntryPlayer)[] Make(int count)
    {
        // Each draw advances this one generator, so adding or reordering draws changes the rivals
        // after it.
        var random = new Random(1);
        return [.. Enumerable.Range(0, count).Select(place => (Pick(s_countries), new LeaderboardEntryPlayer
        {
            PlayerId = $"rival-{place}",
            Name = Pick(s_moods) + Pick(s_names) + (random.Next(3) == 0 ? random.Next(100) : null),
            TeamName = Pick(s_teams),
            ProfilePicture = new ProfilePictureInfo($"{random.Next(8)}", random.Next(4)),
            Score = 1 + 9000 / (place + 9) + (count - place) / 100,
            Progression1 = Math.Max(0, 4 - place / 60),
        }))];

        string Pick(string[] from) => from[random.Next(from.Length)];
    }
}
