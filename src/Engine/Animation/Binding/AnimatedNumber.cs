using System.Numerics;

namespace Engine.Animation;

/// <summary>An animated integer or double member.</summary>
sealed class AnimatedNumber<T>(Func<T> get, Action<T> set) : AnimatedMember where T : struct, INumber<T>
{
    static readonly bool s_isWhole = T.IsInteger(T.One / (T.One + T.One));

    public override int Count => 1;

    public override void Read(Span<float> numbers) => numbers[0] = float.CreateSaturating(get());

    public override void Write(ReadOnlySpan<float> numbers) =>
        set(T.CreateSaturating(s_isWhole ? MathF.Round(numbers[0]) : numbers[0]));
}
