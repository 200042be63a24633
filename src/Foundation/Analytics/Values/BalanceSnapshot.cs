namespace Foundation;

/// <summary>What the player owns at one moment, as every event reports it.</summary>
public readonly record struct BalanceSnapshot(
    long UserLevel,
    long UserGold,
    long UserLives,
    long UserBigBall,
    long UserBarrage,
    long UserInfiniteMoves,
    long UserFairyDust,
    long UserPiercing,
    long UserLivesUnlimitedLeft = 0,
    long UserNoAds = 0,
    long UserDartToken = 0,
    long UserLightning = 0);
