namespace Core.LiveOps.PushTheTempo;

/// <summary>Plans the path of the running light.</summary>
public static class PushTheTempoChase
{
    /// <summary>
    /// The tiles that light up one after the other, ending on the target. The path starts behind the last landing,
    /// and takes about as many steps however few tiles are left.
    /// </summary>
    /// <param name="ring">The places on the board that are still to be won, ascending; the target is one of them.</param>
    /// <param name="wantedSteps">Is rounded to whole laps.</param>
    public static int[] Plan(List<int> ring, int target, int lastLanded, int wantedSteps)
    {
        int count = ring.Count;
        if (count < 2) return [target];
        int start = Math.Max(0, ring.FindIndex(index => index > lastLanded));
        int distance = (ring.IndexOf(target) - start + count) % count;
        int steps = distance + count * Math.Max(0, (int)MathF.Round((wantedSteps - distance) / (float)count));
        return [.. Enumerable.Range(start, (steps > 0 ? steps : count) + 1).Select(position => ring[position % count])];
    }
}
