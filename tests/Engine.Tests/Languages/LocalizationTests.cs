using Engine.Languages;
using Engine.Loop;

namespace Engine.Tests.Languages;

public sealed class LocalizationTests : EngineTest
{
    readonly string m_folder = Directory.CreateTempSubdirectory().FullName;

    public LocalizationTests()
    {
        App.ContentFolder = m_folder;
        Write("languages.json", """{ "languages": { "en": "English", "tr": "Türkçe" }, "tables": ["UI", "More"] }""");
        Write("en/UI.json", """{ "coins": "{n:N0} {n:plural:coin|coins}", "only": "English only", "brace": "{{x}} {y}" }""");
        Write("en/More.json", """{ "more": "More" }""");
        Write("tr/UI.json", """{ "coins": "{n} altın" }""");
        Assert.True(Localization.Initialize());
    }

    public override void Dispose()
    {
        Directory.Delete(m_folder, recursive: true);
        base.Dispose();
    }

    [Fact]
    public void Texts_follow_language_and_variables()
    {
        var text = new LocalizedString("UI", "coins");
        text.SetVariable("n", 1);
        Assert.Equal("1 coin", text.Text);
        text.SetVariable("n", 1500);
        Assert.Equal("1,500 coins", text.Text);
        Localization.Select(Localization.FindLocale("tr")!);
        Assert.Equal("1500 altın", text.Text);
        Assert.Equal("English only", Localization.Get("UI", "only"));
    }

    [Fact]
    public void Missing_texts_and_names_can_be_seen()
    {
        string? missing = null;
        Localization.TranslationNotFound += (table, key) => missing = $"{table}/{key}";
        Assert.Equal("no.such", Localization.Get("UI", "no.such"));
        Assert.Equal("UI/no.such", missing);
        Assert.Equal("{x} {y}", new LocalizedString("UI", "brace").Text);
        Assert.True(Localization.TryGet("more", out var entry) && entry.Table == "More");
    }

    void Write(string file, string text)
    {
        string path = Path.Combine(m_folder, "strings", file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }
}
