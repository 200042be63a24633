using Core.Texts;
using Engine.Languages;

namespace Core.Options;

/// <summary>Tries another language than the player's. One that the game lacks falls back to the player's.</summary>
sealed class LanguageOptions : DebugOptions
{
    /// <summary>In the order of <see cref="TestLanguage"/>.</summary>
    static readonly string[] s_testLanguageCodes =
    [
        "en", "en-US", "en-GB", "tr", "fr", "es", "de", "ru", "zh-Hans", "zh-Hant", "ja", "ko", "ms", "hi", "pt-PT", "pt-BR",
        "it", "id", "ca", "hr", "cs", "da", "nl", "fi", "hu", "nb", "pl", "ro", "sk", "sv", "vi", "el", "is", "et", "lv", "lt",
        "sl", "bg",
    ];

    public enum TestLanguage
    {
        English, EnglishUS, EnglishUK, Turkish, French, Spanish, German, Russian, ChineseSimplified, ChineseTraditional,
        Japanese, Korean, Malay, Hindi, PortuguesePortugal, PortugueseBrazil, Italian, Indonesian, Catalan, Croatian, Czech,
        Danish, Dutch, Finnish, Hungarian, NorwegianBokmal, Polish, Romanian, Slovak, Swedish, Vietnamese, Greek, Icelandic,
        Estonian, Latvian, Lithuanian, Slovenian, Bulgarian,
    }

    [Option("Localization", "Use Test Language")]
    public bool UseTestLanguage
    {
        get => TestLanguageLocaleSelector.Enabled;
        set
        {
            TestLanguageLocaleSelector.Enabled = value;
            if (value && TestLanguageLocaleSelector.Code.Length == 0) TestLanguageLocaleSelector.Code = s_testLanguageCodes[0];
            ApplyLocale();
        }
    }

    [Option("Localization", "Test Language")]
    public TestLanguage Language
    {
        get => (TestLanguage)Math.Max(Array.IndexOf(s_testLanguageCodes, TestLanguageLocaleSelector.Code), 0);
        set
        {
            TestLanguageLocaleSelector.Code = s_testLanguageCodes[(int)value];
            ApplyLocale();
        }
    }

    static void ApplyLocale()
    {
        var locale = TestLanguageLocaleSelector.Enabled ? Localization.FindLocale(TestLanguageLocaleSelector.Code) : null;
        foreach (var selector in Localization.StartupSelectors.Where(static selector => selector is not TestLanguageLocaleSelector))
            locale ??= selector.GetStartupLocale(Localization.Locales);
        Localization.Select(locale ?? Localization.DefaultLocale);
    }
}
