using Core.Economy;
using Core.Lives;
using Core.Shop.Data;
using DorvoBrumo.Backend;

namespace Core.Analytics;

/// <summary>Supplies the player's values (level, lives, gold) that the conditions of server offers test.</summary>
public static class MonetizationDeviceValues
{
    public static void Install() => BackendShop.DeviceValueProvider = Get;

    public static int? Get(string item) => item switch
    {
        "CurrentLevel" => PlayerLevel.Value,
        "Lives" => LifeService.Instance.Lives,
        "Gold" => (int)EconomyService.Instance.GetBalance(GameResourceType.Coin),
        _ => null,
    };
}
