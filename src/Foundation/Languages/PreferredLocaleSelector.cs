using Engine.Device;
using Engine.Languages;

namespace Foundation;

/// <summary>Starts the game in the language that the player chose last.</summary>
public sealed class PreferredLocaleSelector : ILocaleSelector
{
    public Locale? GetStartupLocale(IReadOnlyList<Locale> availableLocales)
    {
        string code = Preferences.GetText(LocalizationService.SelectedLocaleKey);
        return availableLocales.FirstOrDefault(locale => locale.Code == code);
    }
}
