using System.Text.RegularExpressions;
using Core.Texts;
using Engine.Languages;
using Engine.Loop;

namespace Game.Tests.Content;

public sealed partial class StringKeyTests : GameTest
{
    [Fact]
    public void Every_key_that_code_asks_for_has_a_text()
    {
        var families = StringTable.Load("en", "UI").Texts.Keys.Select(FamilyOf).ToHashSet();
        var missing =
            from file in Directory.EnumerateFiles(Path.Combine(App.ContentFolder, "..", "src"), "*.cs", SearchOption.AllDirectories)
            where file.Contains($"{Path.DirectorySeparatorChar}Game{Path.DirectorySeparatorChar}")
                || file.Contains($"{Path.DirectorySeparatorChar}Desktop{Path.DirectorySeparatorChar}")
            from match in Literal().Matches(File.ReadAllText(file))
            let key = match.Groups["key"].Value
            where match.Groups["asked"].Success
                || (key.Contains('.') && families.Contains(FamilyOf(key)) && !FileName().IsMatch(key))
            where !Loc.KeyExists(key)
            select $"{Path.GetFileName(file)}: {key}";
        Assert.True(!missing.Any(), "\n" + string.Join("\n", missing));
    }

    static string FamilyOf(string key) => key.Split('.')[0];

    /// <summary>Matches a whole key, not the prefix of one that is built at run time.</summary>
    [GeneratedRegex("""(?:(?<asked>Loc\.Get(?:Required)?\(")|(?<asked>"@)|")(?<key>\w[\w.]*[A-Za-z0-9])"(?! \+)""")]
    private static partial Regex Literal();

    [GeneratedRegex(@"\.(json|txt|xml|db|zip|png|js)$")]
    private static partial Regex FileName();
}
