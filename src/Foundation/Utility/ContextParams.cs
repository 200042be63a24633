using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Foundation;

/// <summary>
/// Carries what a callback needs, so that the callback can be a static function and cost no allocation. Besides objects and
/// two numbers it holds one plain value of up to 128 bytes for the caller, and one of up to 64 for the framework itself.
/// </summary>
public struct ContextParams(object? context1, object? context2 = null, object? context3 = null, object? context4 = null)
{
    public object? Context1 = context1;
    public object? Context2 = context2;
    public object? Context3 = context3;
    public object? Context4 = context4;
    public long IntValue;
    public float FloatValue;

    RawData m_rawData;
    InternalRawData m_internalRawData;

    public bool HasRawData { get; private set; }

    public bool HasInternalRawData { get; private set; }

    public void SetRawData<T>(in T value) where T : unmanaged
    {
        MemoryMarshal.Write(m_rawData, in value);
        HasRawData = true;
    }

    /// <summary>The bytes as that type, whichever type was stored; zero if nothing was.</summary>
    public readonly T GetRawData<T>() where T : unmanaged => MemoryMarshal.Read<T>(m_rawData);

    public void SetInternalRawData<T>(in T value) where T : unmanaged
    {
        MemoryMarshal.Write(m_internalRawData, in value);
        HasInternalRawData = true;
    }

    public readonly T GetInternalRawData<T>() where T : unmanaged => MemoryMarshal.Read<T>(m_internalRawData);

    /// <summary>Objects and raw data of this one win where both have them; the numbers are always the other's.</summary>
    public readonly ContextParams Join(in ContextParams other)
    {
        var joined = other;
        joined.Context1 = Context1 ?? other.Context1;
        joined.Context2 = Context2 ?? other.Context2;
        joined.Context3 = Context3 ?? other.Context3;
        joined.Context4 = Context4 ?? other.Context4;
        if (HasRawData) (joined.m_rawData, joined.HasRawData) = (m_rawData, true);
        if (HasInternalRawData) (joined.m_internalRawData, joined.HasInternalRawData) = (m_internalRawData, true);
        return joined;
    }

    [InlineArray(128)]
    struct RawData
    {
        byte m_first;
    }

    [InlineArray(64)]
    struct InternalRawData
    {
        byte m_first;
    }
}
