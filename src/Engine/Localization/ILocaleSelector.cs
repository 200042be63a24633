namespace Engine.Localization;

/// <summary>Has a say in the language at start. The first selector that names one decides.</summary>
public interface ILocaleSelector
{
    Locale? GetStartupLocale(IReadOnlyList<Locale> availableLocales);
}
