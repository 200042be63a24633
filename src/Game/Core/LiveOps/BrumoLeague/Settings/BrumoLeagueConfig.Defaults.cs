using Core.Shop.Data;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The defaults for what neither the server nor the tuning asset sets.</summary>
public static partial class BrumoLeagueConfig
{
    static readonly LeagueSettings[] s_defaultLeagues =
    [
        new(30, 10, 8, [0, 1, 2, 3]),
        new(30, 10, 8, [1, 2, 3, 4]),
        new(30, 8, 8, [2, 3, 4, 5]),
        new(25, 8, 8, [3, 4, 5, 6]),
        new(25, 6, 8, [4, 5, 6, 7]),
        new(20, 5, 8, [5, 6, 7, 8]),
        new(20, 4, 8, [6, 7, 8, 9]),
        new(15, 3, 6, [7, 8, 9, 10, 11]),
    ];

    /// <summary>By tier and rank.</summary>
    static readonly int[][] s_defaultCoins =
    [
        [300, 200, 150, 100, 100, 75, 75, 50, 50, 50],
        [500, 350, 250, 175, 175, 125, 125, 90, 90, 90],
        [800, 550, 400, 275, 275, 200, 200, 140, 140, 140],
        [1200, 850, 600, 425, 425, 300, 300, 210, 210, 210],
        [1800, 1250, 900, 625, 625, 450, 450, 320, 320, 320],
        [2600, 1800, 1300, 900, 900, 650, 650, 460, 460, 460],
        [3800, 2600, 1900, 1300, 1300, 950, 950, 670, 670, 670],
        [5500, 3800, 2700, 1900, 1900, 1400, 1400, 1000, 1000, 1000],
    ];

    /// <summary>From the weakest to the strongest.</summary>
    static readonly BotConfig[] s_defaultBots =
    [
        new([0, 1, 2], [.45f, .35f, .20f], 600, 240),
        new([0, 1, 2], [.35f, .40f, .25f], 540, 180),
        new([0, 1, 2, 3], [.30f, .35f, .25f, .10f], 480, 120),
        new([0, 1, 2, 3], [.25f, .30f, .30f, .15f], 420, 90),
        new([0, 1, 2, 3, 4], [.20f, .28f, .30f, .15f, .07f], 380, 60),
        new([0, 1, 2, 3, 4], [.18f, .25f, .30f, .19f, .08f], 340, 45),
        new([0, 1, 2, 3, 4, 6], [.15f, .22f, .28f, .20f, .10f, .05f], 300, 30),
        new([0, 1, 2, 3, 4, 6], [.12f, .20f, .28f, .22f, .12f, .06f], 270, 20),
        new([0, 1, 2, 3, 4, 6], [.10f, .18f, .27f, .24f, .14f, .07f], 240, 15),
        new([0, 2, 3, 4, 6, 8], [.10f, .20f, .26f, .24f, .14f, .06f], 220, 10),
        new([0, 2, 3, 4, 6, 8], [.08f, .18f, .26f, .26f, .15f, .07f], 200, 5),
        new([0, 2, 4, 6, 8, 10], [.08f, .17f, .25f, .26f, .16f, .08f], 180, 0),
    ];

    static readonly string[] s_defaultBotNames =
    [
        "BrumoKing", "BallBlitz", "TableTitan", "CannonCat", "RicochetRay", "PinFall", "BrickBuster", "SandyShot", "TumbleTom",
        "CoralQueen", "PierPirate", "JarJuggler", "WobbleWiz", "SaltySam", "TinCanTina", "DuneDash", "GullGunner", "ShellShock",
        "KelpKid", "CrateCrush", "SunnySofia", "ToppleTess", "MarinaMia", "BuoyBen", "LuckyLeyla", "SplashOtto", "CrabbyCarl",
        "DriftDeniz", "PebblePia", "WaveWendy", "BoomBruno", "StackAttack", "FlipFlopFin", "CocoNina", "AnchorAli", "TideTurner",
        "PlankPaula", "BreezyBo", "HarborHugo", "OllieOyster", "LobLola", "KnockNoah", "SurfSelin", "DominoDan", "PearlDiver",
        "MangoMax", "ClatterCleo", "JollyJetty", "ReefRosa", "BankShot", "IcePopIvy", "SkipperKai", "TeeterTed", "StarfishSue",
        "BucketBea",
    ];

    public static LeagueSettings GetDefaultLeague(BrumoLeagueTier tier) => s_defaultLeagues[(int)BrumoLeagueTiers.Clamp((int)tier)];

    static ShopReward[][] DefaultRankRewards(BrumoLeagueTier tier) =>
        [.. s_defaultCoins[(int)BrumoLeagueTiers.Clamp((int)tier)].Select(static coins => new[] { Coin(coins) })];
}
