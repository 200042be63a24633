using System.Globalization;
using DorvoBrumo.IAP;

namespace Core.Shop;

/// <summary>Prices as players read them.</summary>
public static class PriceText
{
    public static string Dollars(decimal amount) => "$" + amount.ToString("0.00", CultureInfo.InvariantCulture);

    /// <summary>The store's price, or the one in dollars while the store has none; empty without either.</summary>
    /// <param name="fallbackUsd">The catalogue's price if none is given.</param>
    public static (string Text, decimal Amount) Of(string? productId, float? fallbackUsd = null)
    {
        if (IAPService.Instance.GetPriceString(productId) is { Length: > 0 } text)
            return (text, IAPService.Instance.GetPrice(productId));
        decimal dollars = (decimal)(fallbackUsd ?? ShopProductRegistrar.FindRow(productId)?.PriceUSD ?? 0);
        return dollars > 0 ? (Dollars(dollars), dollars) : ("", 0);
    }

    /// <summary>
    /// Formats another amount like a store's price, for a price that is struck through. The currency and the decimal separator
    /// stay, separators of thousands go; a price without cents gives a whole number.
    /// </summary>
    /// <returns>Null for a text without digits, or a negative amount.</returns>
    public static string? ReplaceAmount(string? price, decimal amount, MidpointRounding rounding = MidpointRounding.AwayFromZero)
    {
        int first = price.AsSpan().IndexOfAnyInRange('0', '9'), last = price.AsSpan().LastIndexOfAnyInRange('0', '9');
        if (first < 0 || amount < 0) return null;
        bool hasCents = last - 2 > first && price![last - 2] is '.' or ',';
        string number =
            Math.Round(amount, hasCents ? 2 : 0, rounding).ToString(hasCents ? "0.00" : "0", CultureInfo.InvariantCulture);
        return price![..first] + (hasCents ? number.Replace('.', price[last - 2]) : number) + price[(last + 1)..];
    }
}
