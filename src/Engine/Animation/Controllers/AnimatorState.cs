using Engine.Content;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>A state of an <see cref="AnimatorController"/>: the clip that plays in it. Without one, everything is at rest.</summary>
[ContentName("State")]
public sealed class AnimatorState
{
    int m_hash;

    [Authored] public string Name { get; private set; } = "";

    [Authored] public AnimationClip? Clip { get; private set; }

    /// <summary>A negative speed plays the clip from its end to its start.</summary>
    [Authored] public float Speed { get; private set; } = 1;

    /// <summary>As the clip says, unless written.</summary>
    [Authored] bool? m_loops;

    [Authored] internal List<StateBehaviour> Behaviours { get; private set; } = [];

    public bool Loops => m_loops ?? (Clip != null && Clip.Loops);

    /// <summary>In seconds, at normal speed. A state without a clip counts its time in seconds.</summary>
    public float Length => Clip != null && Clip.Length > 0 ? Clip.Length : 1;

    /// <summary>See <see cref="Animator.HashOf"/>.</summary>
    public int Hash => m_hash != 0 ? m_hash : m_hash = Animator.HashOf(Name);

    /// <summary>The ways out, in the order in which they are tried.</summary>
    internal Transition[] Transitions { get; set; } = [];
}
