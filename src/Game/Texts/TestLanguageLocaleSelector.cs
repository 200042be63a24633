using Engine.Device;
using Engine.Languages;

namespace Core.Texts;

/// <summary>Starts the game in a language that the debug panel has chosen.</summary>
public sealed class TestLanguageLocaleSelector : ILocaleSelector
{
    const string EnabledKey = "vq.testlang.enabled";
    const string CodeKey = "vq.testlang.code";

    public static bool Enabled
    {
        get => Preferences.GetInt(EnabledKey) != 0;
        set
        {
            Preferences.SetInt(EnabledKey, value ? 1 : 0);
            Preferences.Save();
        }
    }

    public static string Code
    {
        get => Preferences.GetText(CodeKey);
        set
        {
            Preferences.SetText(CodeKey, value);
            Preferences.Save();
        }
    }

    public Locale? GetStartupLocale(IReadOnlyList<Locale> availableLocales) =>
        Enabled ? availableLocales.FirstOrDefault(static locale => locale.Code == Code) : null;
}
