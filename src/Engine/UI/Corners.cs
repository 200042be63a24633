using System.Runtime.CompilerServices;

namespace Engine.UI;

/// <summary>A value for each corner of a quad: lower left, upper left, upper right, lower right.</summary>
[InlineArray(4)]
public struct Corners<T>
{
    T m_first;
}
