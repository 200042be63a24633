/*
 * Passes an int through the float arrays, rounding on the way back.
 */
namespace Engine.Animation;

/// <summary>An animated integer member.</summary>
sealed class AnimatedNumber(Func<int> get, Action<int> set) : AnimatedMember
{
    public override int Count => 1;

    public override void Read(Span<float> numbers) => numbers[0] = get();

    /// <summary>
    /// Halves go to the even neighbour: 2.5 gives 2, 3.5 gives 4.
    /// </summary>
    public override void Write(ReadOnlySpan<float> numbers) => set((int)MathF.Round(numbers[0]));
}
