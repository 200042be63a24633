using Core.Economy;
using Core.Shop.Data;

namespace Game.Tests.Backend;

/// <summary>Numbered gifts, each recorded in the save together with its coins, so that any copy of a save can be verified.</summary>
static class GrantLedger
{
    /// <summary>The key has one of the synced prefixes, so it is part of the cloud save.</summary>
    public const string Key = "shop_purchased_ledger";

    const int StartCoins = 1000;
    const int Gift = 10;

    public static string Text => Config.Get(Key, "");

    public static bool IsBalanced => Balances(Text, EconomyService.Instance.GetBalance(GameResourceType.Coin));

    public static int[] Numbers(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];

    public static bool Balances(string text, long coins) =>
        Numbers(text) is var numbers && numbers.Distinct().Count() == numbers.Length && coins == StartCoins + Gift * numbers.Length;

    /// <summary>Pays nothing for a number that is already in the save.</summary>
    public static void Grant(int number)
    {
        var economy = EconomyService.Instance;
        long before = economy.GetBalance(GameResourceType.Coin);
        economy.Grant([new(GameResourceType.Coin, Gift)],
            EconomyTransaction.For("test", PaymentMethod.Free).WithGrant($"gift{number}"));
        if (economy.GetBalance(GameResourceType.Coin) != before) Config.Set(Key, $"{Text} {number}", ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
    }
}
