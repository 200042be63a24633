using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine.Animation;

/// <summary>A number, vector or colour: anything that is made of floats.</summary>
sealed class AnimatedFloats<T>(Func<T> get, Action<T> set) : AnimatedMember where T : unmanaged
{
    public override int Count => Unsafe.SizeOf<T>() / sizeof(float);

    public override bool IsStepped => false;

    public override void Read(Span<float> numbers) => MemoryMarshal.Write(MemoryMarshal.AsBytes(numbers), get());

    public override void Write(ReadOnlySpan<float> numbers) => set(MemoryMarshal.Read<T>(MemoryMarshal.AsBytes(numbers)));
}
