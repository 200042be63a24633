using System.Numerics;
using Engine.Content;
using Engine.Drawing;
using Engine.Maths;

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

/// <summary>A slot's current sprite and transform.</summary>
sealed class PosedSlot(Slot slot, PosedBone bone, int index)
{
    readonly Matrix3x2 m_place = Skeleton.Place(slot.Position, slot.Rotation, slot.Scale);

    public Sprite? Sprite { get; set; } = slot.Sprite;

    public Color Color { get; set; } = slot.Color;

    /// <summary>How many places further to the front than at rest.</summary>
    public int Order { get; set; }

    public int Depth => index + Order;

    public bool IsVisible => Sprite != null && Color.A > 0;

    /// <summary>The sprite's corners in the figure, in design pixels: lower left, upper left, upper right, lower right.</summary>
    public void GetCorners(Span<Vector2> corners)
    {
        var place = m_place * bone.Place;
        var (min, max) = (-Sprite!.Pivot * Sprite.DesignSize, (Vector2.One - Sprite.Pivot) * Sprite.DesignSize);
        corners[0] = Vector2.Transform(min, place);
        corners[1] = Vector2.Transform(new Vector2(min.X, max.Y), place);
        corners[2] = Vector2.Transform(max, place);
        corners[3] = Vector2.Transform(new Vector2(max.X, min.Y), place);
    }
}
