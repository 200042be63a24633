using Core.Texts;
using Engine.Maths;

namespace Core.Notifications;

/// <summary>What a notification says. A text that could not be made is missing, and the notification is then dropped.</summary>
/// <param name="Family">Texts that are alike; a kind avoids repeating them within a day.</param>
public readonly record struct NotificationCopy(string? Title, string? Body, string Family, string Variant)
{
    public static string? GameTitle => Loc.GetRequired("notif.game_title");

    /// <summary>The texts notif.STEM.VARIANT_title and notif.STEM.VARIANT_body.</summary>
    public static NotificationCopy Of(
        string stem, string family, string variant, params ReadOnlySpan<(string Name, object? Value)> variables) =>
        new(Text(stem, variant + "_title", variables), Text(stem, variant + "_body", variables), family, variant);

    public static string? Text(string stem, string name, params ReadOnlySpan<(string Name, object? Value)> variables) =>
        Loc.GetRequired($"notif.{stem}.{name}", variables);

    /// <summary>A random one of the first <paramref name="count"/> letters.</summary>
    public static string AnyVariant(int count) => ((char)('a' + Rng.Shared.Range(0, count))).ToString();
}
