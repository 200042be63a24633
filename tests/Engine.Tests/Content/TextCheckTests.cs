using Engine.Content;
using Engine.Languages;

namespace Engine.Tests.Content;

public sealed class TextCheckTests : ContentTest
{
    [Theory]
    [InlineData("features/b/strings/en.json", """{ "b.title": "B" }""", "\"b.title\" is missing in the language \"tr\"")]
    [InlineData("features/b/strings/tr.json", """{ "a.title": "B" }""", "is in content/features/a/strings/tr.json already")]
    [InlineData("features/b/Sign.xml", """<Object><Rect/><Text text="@b.title"/></Object>""", "no file of strings has that key")]
    [InlineData("features/b/Sign.xml", """<Object><Rect/><Text text="Play"/></Object>""", "is written as a key")]
    public void A_text_that_some_players_could_not_read_is_a_mistake(string file, string text, string mistake)
    {
        Write("strings/languages.json", """{ "languages": { "en": "English", "tr": "Türkçe" }, "tables": ["UI"] }""");
        Write("features/a/strings/en.json", """{ "a.title": "A" }""");
        Write("features/a/strings/tr.json", """{ "a.title": "A" }""");
        Write("features/a/Sign.xml", """<Object><Rect/><Text text="x2 &lt;size=50%&gt;0"/></Object>""");
        Write(file, text);
        ContentModule.Connect();
        Localization.Initialize();
        ContentCheck.ReadEverything();
        Assert.Contains(mistake, Assert.Single(TakeProblems()));
    }
}
