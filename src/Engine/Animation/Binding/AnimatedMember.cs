using Engine.Objects;

namespace Engine.Animation;

/// <summary>A field or property of one object that clips animate, accessed as up to four numbers.</summary>
abstract class AnimatedMember
{
    public const int MostNumbers = 4;

    /// <summary>The object or component that owns the member.</summary>
    public EngineObject Target { get; private set; } = null!;

    public string Name { get; private set; } = "";

    public abstract int Count { get; }

    /// <summary>Values can't be interpolated, so a blend switches them halfway.</summary>
    public virtual bool IsStepped => true;

    /// <summary>The index of its first component in the arrays of its <see cref="Pose"/>.</summary>
    public int First { get; set; }

    public bool IsGone => Target.IsDestroyed;

    public AnimatedMember Of(EngineObject target, string name)
    {
        (Target, Name) = (target, name);
        return this;
    }

    public abstract void Read(Span<float> numbers);

    public abstract void Write(ReadOnlySpan<float> numbers);
}
