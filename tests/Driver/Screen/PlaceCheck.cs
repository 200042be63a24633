using System.Globalization;
using System.Numerics;

namespace Driver;

/// <summary>
/// Compares where the resting graphics of a picture stand with the same script's run in a window that was left alone. So it finds
/// whatever remembers a place during a motion.
/// </summary>
static class PlaceCheck
{
    /// <summary>In pixels.</summary>
    const float Slack = 2;

    const int MostReports = 5;

    public static void Compare(Session session, string picture)
    {
        if (session.Progress.Look is not (Look.Measured or Look.Resized)) return;
        string file = Path.Combine(session.Output, $"{picture}.places");
        var places = FindResting(session);
        if (session.Progress.Look == Look.Measured)
        {
            File.WriteAllLines(file, places.Select(static place => FormattableString.Invariant(
                $"{place.Path}\t{place.Center.X}\t{place.Center.Y}")));
            return;
        }

        var expected = File.ReadLines(file).Select(static line => line.Split('\t'))
            .ToDictionary(static parts => parts[0], static parts => new Vector2(Read(parts[1]), Read(parts[2])));
        var moved = places.Where(place => expected.TryGetValue(place.Path, out var center) && !IsNear(center, place.Center));
        foreach (var (path, center) in moved.Take(MostReports))
            session.Problems.Add($"{path} stands at {center:0} after the window was resized, and at {expected[path]:0} otherwise");
    }

    static List<(string Path, Vector2 Center)> FindResting(Session session)
    {
        var before = FindAll().ToDictionary();
        session.RunFrame();
        return [.. FindAll().Where(place => before.TryGetValue(place.Path, out var center) && center == place.Center)];
    }

    /// <summary>Graphics of the same path are numbered.</summary>
    static IEnumerable<(string Path, Vector2 Center)> FindAll() => OnScreen.Graphics()
        .GroupBy(static graphic => ObjectFinder.PathOf(graphic.Owner))
        .SelectMany(static group => group.Select((graphic, i) =>
            ($"{group.Key} {i}", graphic.Rect.ToScreen(graphic.Rect.Area.Center))));

    static bool IsNear(Vector2 a, Vector2 b) => Vector2.Distance(a, b) <= Slack;

    static float Read(string number) => float.Parse(number, CultureInfo.InvariantCulture);
}
