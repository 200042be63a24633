using System.Globalization;
using System.Numerics;
using Engine.UI;

namespace Driver;

/// <summary>
/// Compares where the graphics of a picture stand with the run before it, in which the window kept its size. What remembers a place
/// during a motion is found so.
/// </summary>
static class PlaceCheck
{
    /// <summary>In pixels.</summary>
    const float Slack = 2;

    const int MostReports = 5;

    public static void Look(Session session, string picture)
    {
        string file = Path.Combine(session.Output, $"{picture}.places");
        if (session.Progress.Look == Driver.Look.Measured)
            File.WriteAllLines(file, Places().Select(static place => FormattableString.Invariant($"{place.Key}\t{place.Value.X}\t{place.Value.Y}")));
        if (session.Progress.Look != Driver.Look.Resized) return;
        var before = File.ReadLines(file).Select(static line => line.Split('\t')).ToDictionary(static parts => parts[0], static parts =>
            new Vector2(float.Parse(parts[1], CultureInfo.InvariantCulture), float.Parse(parts[2], CultureInfo.InvariantCulture)));
        var moved = Places().Where(place => before.TryGetValue(place.Key, out var old) && Vector2.Distance(old, place.Value) > Slack);
        foreach (var (path, place) in moved.Take(MostReports))
            session.Problems.Add($"{path} stands at {place:0} instead of {before[path]:0} after the window was resized");
    }

    static Dictionary<string, Vector2> Places() => OnScreen.Graphics().GroupBy(static graphic => ObjectFinder.PathOf(graphic.Owner))
        .SelectMany(static group => group.Select((graphic, i) => ($"{group.Key} {i}", graphic.Rect.ToScreen(graphic.Rect.Area.Center))))
        .ToDictionary();
}
