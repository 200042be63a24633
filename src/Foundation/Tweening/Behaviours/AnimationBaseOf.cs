using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.Objects;

namespace Foundation.Tweening;

/// <inheritdoc cref="AnimationBase"/>
/// <typeparam name="TValue">Up to four floats and nothing else.</typeparam>
public abstract class AnimationBase<TTarget, TValue> : AnimationBase where TTarget : EngineObject where TValue : unmanaged
{
    [Authored] public TTarget? Target { get; set; }

    [Authored] public TValue InValue { get; set; }

    [Authored] public TValue OutValue { get; set; }

    /// <summary>Lets the in animation begin elsewhere. It counts with <see cref="AnimationBase.StartFromFixedState"/>.</summary>
    [Authored] public TValue? StartValue { get; set; }

    /// <summary>The property; called only while there is a target.</summary>
    protected abstract TValue Value { get; set; }

    protected sealed override EngineObject? AnimatedObject => Target;

    protected sealed override Vector4 InState => Pack(InValue);

    protected sealed override Vector4 OutState => Pack(OutValue);

    protected sealed override Vector4 StartState => Pack(StartValue ?? OutValue);

    protected sealed override Vector4 CurrentState
    {
        get => Pack(Value);
        set => Value = Unsafe.As<Vector4, TValue>(ref value);
    }

    static Vector4 Pack(TValue value)
    {
        Vector4 packed = default;
        Unsafe.As<Vector4, TValue>(ref packed) = value;
        return packed;
    }
}
