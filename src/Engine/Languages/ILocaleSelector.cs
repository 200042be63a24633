namespace Engine.Languages;

/// <summary>Chooses the language at start. The first selector that names one decides.</summary>
public interface ILocaleSelector
{
    Locale? GetStartupLocale(IReadOnlyList<Locale> availableLocales);
}
