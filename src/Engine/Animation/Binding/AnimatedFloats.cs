/*
 * Copies the member's value to and from floats byte for byte, so its fields must be floats only: a
 * 12-byte Vector3 gives a Count of 3.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine.Animation;

/// <summary>An animated member made of floats: a number, vector or colour.</summary>
sealed class AnimatedFloats<T>(Func<T> get, Action<T> set) : AnimatedMember where T : unmanaged
{
    public override int Count => Unsafe.SizeOf<T>() / sizeof(float);

    public override bool IsStepped => false;

    public override void Read(Span<float> numbers) => MemoryMarshal.Write(MemoryMarshal.AsBytes(numbers), get());

    public override void Write(ReadOnlySpan<float> numbers) => set(MemoryMarshal.Read<T>(MemoryMarshal.AsBytes(numbers)));
}
