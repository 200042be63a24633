using System.Text.RegularExpressions;
using Core.Texts;
using Engine.Content;
using Engine.Languages;
using Engine.Loop;
using Engine.UI;

namespace Game.Tests.Content;

public sealed partial class StringKeyTests : GameTest
{
    /// <summary>The ending of a number, which only some languages need.</summary>
    const string SuffixName = "{suffix";

    [Fact]
    public void Every_key_that_code_asks_for_has_a_text()
    {
        var families = StringTable.Load("en", "UI").Texts.Keys.Select(FamilyOf).ToHashSet();
        var missing =
            from file in Directory.EnumerateFiles(Path.Combine(App.ContentFolder, "..", "src"), "*.cs", SearchOption.AllDirectories)
            where !file.Contains($"{Path.DirectorySeparatorChar}Engine{Path.DirectorySeparatorChar}")
            from match in Literal().Matches(File.ReadAllText(file))
            let key = match.Groups["key"].Value
            where match.Groups["asked"].Success
                || (key.Contains('.') && families.Contains(FamilyOf(key)) && !FileName().IsMatch(key))
            where !Loc.KeyExists(key)
            select $"{Path.GetFileName(file)}: {key}";
        Assert.True(!missing.Any(), "\n" + string.Join("\n", missing));
    }

    /// <summary>Players would read any other placeholder as it stands, and see boxes instead of letters that the fonts lack.</summary>
    [Fact]
    public void Every_translation_can_be_filled_in_and_drawn()
    {
        var english = StringTable.Load("en", "UI").Texts;
        var styles = ContentFiles.List("text", ".xml").Select(static file => Assets.Load<TextStyle>(file[..^4])).ToList();
        var faults =
            from locale in Localization.Locales
            from text in StringTable.Load(locale.Code, "UI").Texts
            let unknown = NamesIn(text.Value).Except(NamesIn(english[text.Key])).Except([SuffixName])
            where text.Value.Length == 0 || unknown.Any() || !styles.TrueForAll(style => CanDraw(style, text.Value))
            select $"{locale.Code}: {text.Key}: {text.Value}";
        Assert.True(!faults.Any(), "\n" + string.Join("\n", faults));
    }

    static IEnumerable<string> NamesIn(string text) => Placeholder().Matches(text).Select(static match => match.Value);

    static bool CanDraw(TextStyle style, string text)
    {
        var letters = text.EnumerateRunes().Where(static rune => rune.Value > ' ').ToList();
        return letters.TrueForAll(rune => style.Font.Has(rune.Value))
            || (style.Fallback != null && letters.TrueForAll(rune => style.Fallback.Has(rune.Value)));
    }

    static string FamilyOf(string key) => key.Split('.')[0];

    /// <summary>Matches a whole key, not the prefix of one that is built at run time.</summary>
    [GeneratedRegex("""(?:(?<asked>Loc\.Get(?:Required)?\(")|(?<asked>"@)|")(?<key>\w[\w.]*[A-Za-z0-9])"(?! \+)""")]
    private static partial Regex Literal();

    [GeneratedRegex(@"\{\w+")]
    private static partial Regex Placeholder();

    [GeneratedRegex(@"\.(json|txt|xml|db|zip|png|js)$")]
    private static partial Regex FileName();
}
