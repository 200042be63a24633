namespace Core.Shop.Data;

/// <summary>All that a player can own, win or pay with. The numbers are stored and must stay.</summary>
public enum GameResourceType
{
    Coin = 0,
    DartToken = 1,
    BigBall = 2,
    InfiniteMoves = 3,

    /// <summary>Minutes in which no life is lost.</summary>
    InfiniteLives = 4,

    /// <summary>Points of the daily tasks.</summary>
    Lightning = 5,

    /// <summary>No ads for good.</summary>
    NoAds = 6,
    Barrage = 7,

    /// <summary>Minutes without ads.</summary>
    TimedNoAds = 8,
    Piercing = 9,
    FairyDust = 10,
    Life = 11,

    /// <summary>Extra moves in the running level.</summary>
    Moves = 12,
    Plb02 = 13,

    /// <summary>Minutes in which every level may start with a barrage.</summary>
    BarrageUnlimited = 14,
}
