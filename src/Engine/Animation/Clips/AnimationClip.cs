using Engine.Content;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>A keyframe animation of the members of an object and its descendants. Authored as a file under content/.</summary>
public sealed class AnimationClip : DataAsset, ISelfCheck
{
    /// <summary>In seconds. Unless written, the clip ends with the last key or event; one of length 0 is a single pose.</summary>
    [Authored] public float Length { get; private set; }

    /// <summary>Starts over at its end instead of holding its last pose.</summary>
    [Authored] public bool Loops { get; private set; }

    [Authored] internal List<Track> Tracks { get; private set; } = [];

    [Authored] internal List<ClipEvent> Events { get; private set; } = [];

    public override void OnLoaded()
    {
        Events = [.. Events.OrderBy(static e => e.Time)];
        if (Length > 0) return;
        foreach (var track in Tracks) Length = MathF.Max(Length, track.Curve?.EndTime ?? 0);
        if (Events.Count > 0) Length = MathF.Max(Length, Events[^1].Time);
    }

    void ISelfCheck.FindMistakes(Action<string> report)
    {
        foreach (var clipEvent in Events)
        {
            if (clipEvent.Time < 0 || clipEvent.Time > Length)
                report($"The event {clipEvent.Method} at {clipEvent.Time} lies outside of the clip, which lasts {Length}.");
        }
    }

    /// <summary>Maps a time into the clip: wrapped if it loops, clamped otherwise.</summary>
    internal float Wrap(double time, bool loops)
    {
        if (Length <= 0) return 0;
        if (!loops) return (float)Math.Clamp(time, 0, Length);
        double within = time % Length;
        return (float)(within < 0 ? within + Length : within);
    }

    /// <summary>Adds the events after one time, up to and including another. Playing backwards raises none.</summary>
    internal void AddEvents(double from, double to, bool loops, List<ClipEvent> passed)
    {
        if (Events.Count == 0 || to <= from) return;
        if (!loops || Length <= 0)
        {
            AddEventsWithin(from, to, passed);
            return;
        }

        // A frame longer than the clip meets each event once.
        from = Math.Max(from, to - Length);
        double lap = Math.Floor(to / Length) * Length;
        if (from < lap) AddEventsWithin(from - lap + Length, Length, passed);
        AddEventsWithin(from < lap ? -1 : from - lap, to - lap, passed);
    }

    void AddEventsWithin(double from, double to, List<ClipEvent> passed)
    {
        foreach (var clipEvent in Events)
        {
            if (clipEvent.Time > from && clipEvent.Time <= to) passed.Add(clipEvent);
        }
    }
}
