namespace Engine.Loop;

/// <summary>
/// A wait that a routine yields. Yielding null waits for the next frame; an <see cref="IOperation"/>, another
/// <see cref="Routine"/> or a nested enumerator waits for its end.
/// </summary>
public abstract class Wait
{
    /// <summary>Resumes after the next physics step.</summary>
    public static readonly Wait ForPhysicsStep = new Moment();

    /// <summary>Resumes when this frame has been drawn.</summary>
    public static readonly Wait ForFrameEnd = new Moment();

    internal abstract bool IsOver { get; }

    /// <summary>Seconds of game time.</summary>
    public static Wait Seconds(float seconds) => new Until(Time.Now + seconds, scaled: true);

    /// <summary>Seconds of real time, also while the game stands still.</summary>
    public static Wait RealSeconds(float seconds) => new Until(Time.UnscaledNow + seconds, scaled: false);

    public static Wait For(Func<bool> condition) => new Condition(condition);

    sealed class Moment : Wait
    {
        internal override bool IsOver => false;
    }

    sealed class Until(double time, bool scaled) : Wait
    {
        internal override bool IsOver => (scaled ? Time.Now : Time.UnscaledNow) >= time;
    }

    sealed class Condition(Func<bool> condition) : Wait
    {
        internal override bool IsOver => condition();
    }
}
