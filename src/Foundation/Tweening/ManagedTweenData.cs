using System.Globalization;
using Engine.Objects;

namespace Foundation.Tweening;

/// <summary>
/// A tween's setter and callbacks. Each slot of the manager has one of these, which is reused by all the tweens that
/// occupy the slot.
/// </summary>
sealed class ManagedTweenData
{
    /// <summary>
    /// Its version is incremented when the slot is taken and when it is freed, so it is odd while there is a tween.
    /// </summary>
    public TweenHandle Handle;

    /// <summary>The tween's index in the table of running ones.</summary>
    public int Position;

    public bool IsKilled;
    public TweenSetter Setter = null!;
    public ContextParams SetterContext;
    public TweenCompletedDelegate? OnCompleted;
    public ContextParams CompletedContext;
    public TweenCompletedDelegate? OnKilled;
    public ContextParams KilledContext;
    public TweenLoopType LoopType;

    /// <summary>Repetitions after the present play; below 0 for ever.</summary>
    public int LoopCount;

    public float Duration;
    public float Delay;
    public EngineObject? BoundObject;
    public JTEase Ease;
    public string CallerFilePath = "";
    public int CallerLineNumber;

    /// <summary>Log a line when the tween ends.</summary>
    public bool Log;

    /// <summary>Clears all references that the tween held.</summary>
    public void Clear()
    {
        (Setter, SetterContext, BoundObject, Log) = (null!, default, null, false);
        // Most tweens have no callbacks, and the contexts are large.
        if (OnCompleted != null) (OnCompleted, CompletedContext) = (null, default);
        if (OnKilled != null) (OnKilled, KilledContext) = (null, default);
    }

    public string GetDebugInfo() => string.Create(CultureInfo.InvariantCulture,
        $"{Path.GetFileName(CallerFilePath)}:{CallerLineNumber} - {Ease} - {Duration}s - "
        + $"loop={LoopType}({LoopCount}) - d={Delay}s");
}
