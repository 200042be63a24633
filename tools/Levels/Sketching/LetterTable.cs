using Core.Gameplay;
using Desktop.Start;

namespace Levels;

/// <summary>The table of the README that tells which toy each letter is, and how many cells long it gets.</summary>
static class LetterTable
{
    const string Head = "| longest | letters |\n|---|---|\n";

    public static void Write()
    {
        string file = Path.Combine(Job.Root, "tools", "Levels", "README.md"), text = File.ReadAllText(file);
        int start = text.IndexOf(Head, StringComparison.Ordinal) + Head.Length;
        var rows = ToyKind.All.SelectMany(static kind => kind.Letters)
            .GroupBy(static letter => Longest(letter.Value), Describe).OrderBy(static row => row.Key)
            .Select(static row => $"| {row.Key} | {string.Join(", ", row)} |");
        File.WriteAllText(file, text[..start] + string.Join('\n', rows) + text[text.IndexOf("\n\n", start, StringComparison.Ordinal)..]);
    }

    static string Describe(KeyValuePair<string, ToyLetter> letter) => $"`{letter.Key}` {letter.Value.Single ?? letter.Value.Long}";

    static int Longest(ToyLetter toy) => toy.Long == null ? 1 : Directory
        .GetFiles(Path.Combine(Folders.FindContent(), "entities"), toy.Long + "_*.xml")
        .Max(static template => int.Parse(Path.GetFileNameWithoutExtension(template).Split('_')[^1]));
}
