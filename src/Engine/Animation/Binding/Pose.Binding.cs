/*
 * Turns each clip's tracks into index ranges in the pose's number arrays. For each track, the
 * target is looked up first, then its member is reused or created, and last the track is checked
 * against the member. The running count is shared by all clips, so it ends as the length that the
 * arrays need.
 */
using Engine.Content;

namespace Engine.Animation;

/// <summary>Binding: resolves the tracks' targets and reports the missing ones.</summary>
sealed partial class Pose
{
    bool m_isComplete = true;

    BoundClip Bind(AnimationClip clip, IAnimationTargets targets, ref int count, Action<string>? report)
    {
        var tracks = new List<BoundTrack>(clip.Tracks.Count);
        foreach (var track in clip.Tracks)
        {
            // What is wrong with the track itself was reported when its file was read.
            if (!track.IsUsable) continue;
            if (Bind(track, targets, ref count, out string mistake) is { } bound) tracks.Add(bound);
            else report?.Invoke($"The clip {clip.Name} can't move \"{track}\": {mistake}");
        }

        // Unusable tracks were skipped but still count here, so a single one leaves the pose
        // incomplete, whatever later clips do.
        m_isComplete &= tracks.Count == clip.Tracks.Count;
        return new BoundClip(clip, [.. tracks]);
    }

    BoundTrack? Bind(Track track, IAnimationTargets targets, ref int count, out string mistake)
    {
        var (_, name, number) = track.Path;
        if (targets.Find(track, out mistake) is not { } target) return null;
        var member = FindMember(target, name);
        if (member == null)
        {
            member = MemberAccess.Find(target, name);
            if (member == null)
            {
                mistake = $"{target.GetType().Name} has no \"{name}\" that clips could change.";
                return null;
            }

            // Members lie end to end: after a Vector3 at 0, the count is 3 and the next member
            // starts there.
            member.First = count;
            count += member.Count;
            m_members.Add(member);
            if (target is IAnimated listener && !m_listeners.Contains(listener)) m_listeners.Add(listener);
        }

        mistake = track.DescribeMismatch(member);
        if (mistake.Length > 0) return null;
        // Sprite lists are appended to the member's own, where index 0 is taken: a first list of
        // three gets offset 1, the next one 4.
        int offset = member is AnimatedSprite sprite ? sprite.Add(track.Sprites) : 0;
        return number < 0
            ? new BoundTrack(track, member.First, member.Count, offset)
            : new BoundTrack(track, member.First + number, 1, offset);
    }

    AnimatedMember? FindMember(object target, string name)
    {
        foreach (var member in m_members)
        {
            if (ReferenceEquals(member.Target, target)
                && AuthoredMember.WithoutPrefix(member.Name)
                    .Equals(AuthoredMember.WithoutPrefix(name), StringComparison.OrdinalIgnoreCase))
            {
                return member;
            }
        }

        return null;
    }
}
