/*
 * Reads typed values out of a dictionary that may itself be null. The TryGet methods go through
 * Find, which checks the key and the stored type, and the GetOr methods wrap them to supply a
 * fallback.
 */
namespace ZarederIdeve.Contracts.Entities.Shop;

/// <summary>Typed reads of a storefront's custom data. Whatever is missing or of another type reads as not there.</summary>
public static class CustomData
{
    extension(IReadOnlyDictionary<string, ShopValue?>? custom)
    {
        // Looks at the key alone, so it is true even where the entry is null or of a type that the
        // typed reads refuse.
        public bool Has(string? key) => key != null && custom != null && custom.ContainsKey(key);

        public bool TryGetInt(string? key, out long value)
        {
            var entry = custom.Find(key, ShopValueTypes.Int);
            value = entry?.I ?? 0;
            return entry != null;
        }

        /// <summary>Takes whole numbers, too.</summary>
        public bool TryGetFloat(string? key, out double value)
        {
            // A float entry wins; otherwise an int entry is widened, so 3 reads as 3.0. The
            // reverse does not hold: TryGetInt refuses a float.
            double? number = custom.Find(key, ShopValueTypes.Float)?.F ?? custom.Find(key, ShopValueTypes.Int)?.I;
            value = number ?? 0;
            return number != null;
        }

        public bool TryGetString(string? key, out string? value)
        {
            var entry = custom.Find(key, ShopValueTypes.String);
            value = entry?.S;
            return entry != null;
        }

        public bool TryGetBool(string? key, out bool value)
        {
            var entry = custom.Find(key, ShopValueTypes.Bool);
            value = entry?.B ?? false;
            return entry != null;
        }

        public long GetIntOr(string? key, long fallback) => custom.TryGetInt(key, out long value) ? value : fallback;

        public double GetFloatOr(string? key, double fallback) => custom.TryGetFloat(key, out double value) ? value : fallback;

        // The fallback covers a missing or mistyped entry, not an empty one: a string entry whose
        // S is null returns null.
        public string? GetStringOr(string? key, string? fallback) => custom.TryGetString(key, out var value) ? value : fallback;

        public bool GetBoolOr(string? key, bool fallback) => custom.TryGetBool(key, out bool value) ? value : fallback;

        // The null check on the key comes first because a dictionary lookup throws on a null key.
        // Types are compared exactly, so "Int" does not match "int".
        ShopValue? Find(string? key, string type) =>
            key != null && custom?.GetValueOrDefault(key) is { } entry && entry.Type == type ? entry : null;
    }
}
