using Engine.Device;

namespace Engine.Localization;

/// <summary>The language of the player's system, if the game speaks it.</summary>
public sealed class SystemLocaleSelector : ILocaleSelector
{
    public Locale? GetStartupLocale(IReadOnlyList<Locale> availableLocales)
    {
        foreach (var locale in availableLocales)
        {
            if (locale.Code == Platform.Facts.Language) return locale;
        }

        return null;
    }
}
