using Engine.Content;

namespace Engine.Animation;

/// <summary>An instance of a <see cref="Skeleton"/> with its current pose.</summary>
sealed class PosedSkeleton : IAnimationTargets
{
    readonly Skeleton m_skeleton;
    readonly PosedBone[] m_bones;
    readonly PosedSlot[] m_slots;
    readonly PosedSlot[] m_drawn;

    public PosedSkeleton(Skeleton skeleton)
    {
        m_skeleton = skeleton;
        m_bones = new PosedBone[skeleton.Bones.Count];
        for (int i = 0; i < m_bones.Length; i++)
        {
            int parent = skeleton.FindBone(skeleton.Bones[i].Parent);
            m_bones[i] = new PosedBone(skeleton.Bones[i], parent >= 0 && parent < i ? m_bones[parent] : null);
        }

        var stray = new PosedBone(new Bone(), null);
        m_slots = [.. skeleton.Slots.Select((slot, i) =>
            new PosedSlot(slot, skeleton.FindBone(slot.BoneName) is >= 0 and var bone ? m_bones[bone] : stray, i))];
        m_drawn = [.. m_slots];
    }

    /// <summary>From back to front.</summary>
    public ReadOnlySpan<PosedSlot> Slots => m_drawn;

    public void Update()
    {
        foreach (var bone in m_bones) bone.Update();

        // Nearly always in order already.
        for (int i = 1; i < m_drawn.Length; i++)
        {
            var slot = m_drawn[i];
            int at = i;
            for (; at > 0 && m_drawn[at - 1].Depth > slot.Depth; at--) m_drawn[at] = m_drawn[at - 1];
            m_drawn[at] = slot;
        }
    }

    object? IAnimationTargets.Find(Track track, out string mistake)
    {
        mistake = "";
        bool isBone = track.Path.Member is "position" or "rotation" or "scale";
        int index = isBone ? m_skeleton.FindBone(track.Target) : m_skeleton.Slots.FindIndex(s => s.Name == track.Target);
        if (index >= 0) return isBone ? m_bones[index] : m_slots[index];
        var known = isBone ? m_skeleton.Bones.Select(static b => b.Name) : m_skeleton.Slots.Select(static s => s.Name);
        mistake = $"there is no {(isBone ? "bone" : "slot")} \"{track.Target}\"{Suggestion.For(track.Target, known)}";
        return null;
    }
}
