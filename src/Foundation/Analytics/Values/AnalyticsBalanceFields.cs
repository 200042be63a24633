using System.Text.Json;

namespace Foundation;

/// <summary>The player's balances in analytics events.</summary>
public static class AnalyticsBalanceFields
{
    const int StartBoosters = 3;

    /// <summary>Set by the economy when it starts.</summary>
    public static Func<BalanceSnapshot>? Provider { get; set; }

    public static BalanceSnapshot Read()
    {
        try { return Provider?.Invoke() ?? Default(); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return Default();
        }
    }

    /// <summary>What the saved settings say, until the economy answers.</summary>
    public static BalanceSnapshot Default() => new(
        UserLevel: PlayerLevel.Value,
        UserGold: Config.Get("Int_Coin", 1000),
        UserLives: Config.Get("Int_LivesCount", 5),
        UserBigBall: Config.Get("Int_Booster_BigCannon", StartBoosters),
        UserBarrage: Config.Get("Int_Booster_Barrage", StartBoosters),
        UserInfiniteMoves: Config.Get("Int_Booster_InfiniteMoves", StartBoosters),
        UserFairyDust: Config.Get("Int_Booster_FairyDust", StartBoosters),
        UserPiercing: Config.Get("Int_Booster_Piercing", StartBoosters));

    public static void WriteTo(Utf8JsonWriter writer, BalanceSnapshot balances)
    {
        writer.WriteKeyValue("user_level", balances.UserLevel);
        writer.WriteKeyValue("user_gold", balances.UserGold);
        writer.WriteKeyValue("user_lives", balances.UserLives);
        writer.WriteKeyValue("user_big_ball", balances.UserBigBall);
        writer.WriteKeyValue("user_barrage", balances.UserBarrage);
        writer.WriteKeyValue("user_infinite_moves", balances.UserInfiniteMoves);
        writer.WriteKeyValue("user_fairy_dust", balances.UserFairyDust);
        writer.WriteKeyValue("user_piercing", balances.UserPiercing);
        writer.WriteKeyValue("user_lives_unlimited_left", balances.UserLivesUnlimitedLeft);
        writer.WriteKeyValue("user_no_ads", balances.UserNoAds);
        writer.WriteKeyValue("user_dart_token", balances.UserDartToken);
        writer.WriteKeyValue("user_lightning", balances.UserLightning);
    }
}
