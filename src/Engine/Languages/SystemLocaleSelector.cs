using Engine.Device;

namespace Engine.Languages;

/// <summary>Selects the system's language, if the game supports it.</summary>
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
