/*
 * Passes a bool through the float arrays as 1 or 0; IsStepped keeps its inherited true.
 */
namespace Engine.Animation;

/// <summary>A bool member: true from 0.5 up.</summary>
sealed class AnimatedSwitch(Func<bool> get, Action<bool> set) : AnimatedMember
{
    public override int Count => 1;

    public override void Read(Span<float> numbers) => numbers[0] = get() ? 1 : 0;

    public override void Write(ReadOnlySpan<float> numbers) => set(numbers[0] >= 0.5f);
}
