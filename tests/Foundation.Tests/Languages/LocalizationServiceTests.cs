using Engine.Device;
using Engine.Languages;
using Engine.Loop;

namespace Foundation.Tests.Languages;

public sealed class LocalizationServiceTests : StorageTest
{
    readonly LocalizationService m_service = new();

    public LocalizationServiceTests()
    {
        App.ContentFolder = Folder;
        Write("languages.json", """{ "languages": { "en": "English", "tr": "Türkçe" }, "tables": ["First", "Second"] }""");
        Write("en/First.json", """{ "a": "first" }""");
        Write("en/Second.json", """{ "a": "second", "coins": "{n} coins" }""");
        Write("tr/Second.json", """{ "coins": "{n} altın" }""");
    }

    [Fact]
    public void A_chosen_language_is_kept_for_the_next_start()
    {
        Assert.Equal("", m_service.GetString("coins"));
        Assert.True(Localization.Initialize());
        Assert.Equal("first", m_service.GetString("a"));
        Assert.Equal("3 coins", m_service.GetString("coins", ("n", new TextVariable<int>(3))));

        m_service.SetLanguage("tr");
        Assert.Equal("3 altın", m_service.GetString("coins", ("n", new TextVariable<int>(3))));
        Assert.Equal("tr", new PreferredLocaleSelector().GetStartupLocale(Localization.Locales)?.Code);

        m_service.SetLanguage("xx");
        Assert.Equal("en", Preferences.GetText("preferred_locale"));
    }

    void Write(string file, string text)
    {
        string path = PathOf(Path.Combine("strings", file));
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }
}
