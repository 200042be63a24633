using Core;
using Core.LiveOps;
using Core.UI;

namespace Driver;

/// <summary>Writes a list of the screens in each of a script's screenshots, so that screens without any can be found.</summary>
static class ScreenCensus
{
    /// <summary>A line for each screen on each picture: the template, a tab, the picture's name.</summary>
    const string ListName = "screens.tsv";

    static IEnumerable<ScreenSlot> Slots => UIController.Instance == null ? [] : HubSlots.Of(UIController.Instance);

    public static void Forget(string output) => File.Delete(Path.Combine(output, ListName));

    public static void Note(Session session, string picture) => File.AppendAllLines(
        Path.Combine(session.Output, ListName), Slots.Where(slot => slot.IsShown).Select(slot => $"{slot.Template}\t{picture}"));

    [Command("build screens", "builds every screen of the hub without showing it, which is what a visit leaves in memory")]
    static void BuildAll(Session session)
    {
        // An offer that is off has no skin, and so no screen.
        var slots = Slots.Where(static slot => slot is not FeatureScreen { Skin: { } skin } || skin() != null).ToList();
        int before = slots.Count(slot => slot.Existing != null);
        var missing = slots.Where(slot => slot.Ensure() == null).Select(slot => slot.Template).ToList();
        if (missing.Count > 0) throw new ScriptException($"these can't be built: {string.Join(", ", missing)}.");
        Console.WriteLine($"{slots.Count} screens, of which {before} were built already");
    }

    [Command("census", "fails for each screen of the hub that no script in the folders beside OUTPUT has a picture of")]
    static void Take(Session session)
    {
        var lists = Directory.GetFiles(Path.Combine(session.Output, ".."), ListName, SearchOption.AllDirectories);
        var pictured = lists.SelectMany(File.ReadLines).Select(line => line.Split('\t')[0]);
        foreach (string template in Slots.Select(slot => slot.Template).Except(pictured).Order())
            session.Problems.Add($"No script takes a picture of {template}.");
    }
}
