using System.Runtime.InteropServices;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>
/// The members that a set of clips animates on one object, resolved once. Each frame their values are blended here and then
/// written, without lookups or allocations.
/// </summary>
sealed class Pose
{
    readonly List<AnimatedMember> m_members = [];
    readonly List<BoundClip> m_clips = [];

    // One entry for each number of each member.
    readonly float[] m_rest;
    readonly float[] m_values;
    readonly float[] m_sums;
    readonly float[] m_weights;
    readonly bool[] m_isStepped;
    readonly bool[] m_isUsed;
    readonly bool[] m_isMoved;
    bool m_isComplete = true;

    /// <param name="report">Called for each track that can't be bound. Content files have already been checked for this.</param>
    public Pose(IEnumerable<AnimationClip> clips, SceneObject root, Action<string>? report = null)
    {
        int count = 0;
        foreach (var clip in clips)
        {
            if (Find(clip) == null) m_clips.Add(Bind(clip, root, ref count, report));
        }

        (m_rest, m_values, m_sums, m_weights) = (new float[count], new float[count], new float[count], new float[count]);
        (m_isStepped, m_isUsed, m_isMoved) = (new bool[count], new bool[count], new bool[count]);
        foreach (var member in m_members) m_isStepped.AsSpan(member.First, member.Count).Fill(member.IsStepped);
        foreach (var clip in m_clips)
        {
            foreach (var track in clip.Tracks) m_isUsed.AsSpan(track.First, track.Count).Fill(true);
        }

        CaptureRestPose();
    }

    /// <summary>Every track is bound, and all targets still exist.</summary>
    public bool IsComplete => m_isComplete && !m_members.Exists(static m => m.IsGone);

    public BoundClip? Find(AnimationClip? clip)
    {
        foreach (var bound in m_clips)
        {
            if (ReferenceEquals(bound.Clip, clip)) return bound;
        }

        return null;
    }

    /// <summary>Records the members' current values as the rest pose.</summary>
    public void CaptureRestPose()
    {
        foreach (var member in m_members)
        {
            if (!member.IsGone) member.Read(m_rest.AsSpan(member.First, member.Count));
        }
    }

    /// <summary>Begins a frame, either with all members at rest or with none of them touched.</summary>
    public void Begin(bool atRest)
    {
        m_rest.CopyTo(m_values, 0);
        if (atRest) m_isUsed.CopyTo(m_isMoved, 0);
        else Array.Clear(m_isMoved);
    }

    public void Mix(BoundClip bound, float time, float weight)
    {
        Span<float> numbers = stackalloc float[AnimatedMember.MostNumbers];
        foreach (ref readonly var track in bound.Tracks.AsSpan())
        {
            track.Track.Sample(time, bound.Clip.Length, numbers[..track.Count]);
            for (int i = 0; i < track.Count; i++) Mix(track.First + i, numbers[i] + track.Offset, weight);
        }
    }

    /// <summary>Writes the numbers that were mixed; the others of the same member stay as they are.</summary>
    public void Write()
    {
        Blend();
        Span<float> buffer = stackalloc float[AnimatedMember.MostNumbers];
        foreach (var member in CollectionsMarshal.AsSpan(m_members))
        {
            var moved = m_isMoved.AsSpan(member.First, member.Count);
            if (!moved.Contains(true) || member.IsGone) continue;
            var numbers = buffer[..member.Count];
            if (moved.Contains(false)) member.Read(numbers);
            for (int i = 0; i < numbers.Length; i++)
            {
                if (moved[i]) numbers[i] = m_values[member.First + i];
            }

            member.Write(numbers);
        }
    }

    /// <summary>Blends what was mixed; the rest pose shows through where weights don't sum to 1.</summary>
    void Blend()
    {
        for (int i = 0; i < m_weights.Length; i++)
        {
            float weight = m_weights[i];
            if (weight <= 0) continue;
            float share = m_isStepped[i] ? (weight >= 0.5f ? 1 : 0) : weight;
            float value = m_sums[i] / weight;
            m_values[i] = share >= 1 ? value : m_values[i] + (value - m_values[i]) * share;
            m_isMoved[i] = true;
            m_sums[i] = m_weights[i] = 0;
        }
    }

    void Mix(int i, float value, float weight)
    {
        if (!m_isStepped[i])
        {
            m_sums[i] += value * weight;
            m_weights[i] += weight;
        }
        else if (weight >= m_weights[i]) (m_sums[i], m_weights[i]) = (value * weight, weight);
    }

    /// <summary>Finds what the clip's tracks move, and reports what is missing.</summary>
    BoundClip Bind(AnimationClip clip, SceneObject root, ref int count, Action<string>? report)
    {
        var tracks = new List<BoundTrack>(clip.Tracks.Count);
        foreach (var track in clip.Tracks)
        {
            // What is wrong with the track itself was reported when its file was read.
            if (!track.IsUsable) continue;
            if (Bind(track, root, ref count, out string mistake) is { } bound) tracks.Add(bound);
            else report?.Invoke($"The clip {clip.Name} can't move \"{track}\": {mistake}");
        }

        m_isComplete &= tracks.Count == clip.Tracks.Count;
        return new BoundClip(clip, [.. tracks]);
    }

    BoundTrack? Bind(Track track, SceneObject root, ref int count, out string mistake)
    {
        var (_, name, number) = track.Path;
        var target = track.FindTarget(root, out mistake);
        if (target == null) return null;
        var member = FindMember(target, name);
        if (member == null)
        {
            member = MemberAccess.Find(target, name);
            if (member == null)
            {
                mistake = $"{target.GetType().Name} has no \"{name}\" that clips could change.";
                return null;
            }

            member.First = count;
            count += member.Count;
            m_members.Add(member);
        }

        mistake = track.DescribeMismatch(member);
        if (mistake.Length > 0) return null;
        int offset = member is AnimatedSprite sprite ? sprite.Add(track.Sprites) : 0;
        return number < 0
            ? new BoundTrack(track, member.First, member.Count, offset)
            : new BoundTrack(track, member.First + number, 1, offset);
    }

    AnimatedMember? FindMember(EngineObject target, string name)
    {
        foreach (var member in m_members)
        {
            if (ReferenceEquals(member.Target, target)
                && member.Name.Equals(name, StringComparison.OrdinalIgnoreCase))
            {
                return member;
            }
        }

        return null;
    }
}
