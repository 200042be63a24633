/*
 * Turns values into the short strings that ad events and traces carry, without depending on the
 * device's language.
 */
using System.Globalization;

namespace DorvoBrumo.Ads;

/// <summary>Formats values for the ad analytics.</summary>
static class AdText
{
    public const string Interstitial = "interstitial";
    public const string Rewarded = "rewarded";

    public static string TypeOf(AdKind kind) => kind == AdKind.Rewarded ? Rewarded : Interstitial;

    /// <summary>
    /// A null text gives a false comparison and comes back as null.
    /// </summary>
    public static string? Cut(string? text, int length) => text?.Length > length ? text[..length] : text;

    public static string? NullIfEmpty(string? text) => string.IsNullOrEmpty(text) ? null : text;

    /// <summary>
    /// 0.1234567 gives 0.123457 and 2 gives 2.
    /// </summary>
    public static string SixDecimals(double value) => value.ToString("0.######", CultureInfo.InvariantCulture);
}
