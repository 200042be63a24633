/*
 * Names the strings that CustomData compares with ShopValue.Type; IsKnown is case-sensitive and
 * false for null, and a new type must be added to All as well.
 */
namespace ZarederIdeve.Contracts.Entities.Shop;

/// <summary>The types of a <see cref="ShopValue"/>.</summary>
public static class ShopValueTypes
{
    public const string Int = "int";
    public const string Float = "float";
    public const string String = "string";
    public const string Bool = "bool";

    public static IReadOnlyList<string> All { get; } = [Int, Float, String, Bool];

    public static bool IsKnown(string? type) => All.Contains(type);
}
