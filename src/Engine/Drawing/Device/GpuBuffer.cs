using Silk.NET.OpenGL;

namespace Engine.Drawing;

/// <summary>Memory on the graphics card for vertices, instances or indices. It grows as needed.</summary>
public sealed unsafe class GpuBuffer(GraphicsDevice device, bool changesOften = true) : IDisposable
{
    readonly BufferUsageARB m_usage = changesOften ? BufferUsageARB.StreamDraw : BufferUsageARB.StaticDraw;
    int m_capacity;

    internal uint Handle { get; private set; } = device.Gl.GenBuffer();

    /// <summary>Replaces the whole content, orphaning the old memory so that pending draws aren't waited for.</summary>
    public void Fill<T>(ReadOnlySpan<T> data) where T : unmanaged
    {
        int size = data.Length * sizeof(T);
        Reserve(size);
        if (size == 0) return;
        fixed (T* p = data) device.Gl.BufferSubData(BufferTargetARB.CopyWriteBuffer, 0, (nuint)size, p);
    }

    /// <summary>Writes a part, counted in elements.</summary>
    public void Write<T>(int firstElement, ReadOnlySpan<T> data) where T : unmanaged
    {
        if (data.Length == 0) return;
        if ((firstElement + data.Length) * sizeof(T) > m_capacity)
            throw new ArgumentException("The part reaches beyond the buffer.");
        device.Gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, Handle);
        fixed (T* p = data)
        {
            nuint size = (nuint)(data.Length * sizeof(T));
            device.Gl.BufferSubData(BufferTargetARB.CopyWriteBuffer, firstElement * sizeof(T), size, p);
        }
    }

    public void Dispose()
    {
        device.Gl.DeleteBuffer(Handle);
        Handle = 0;
    }

    /// <summary>Gives the buffer fresh memory of at least a size.</summary>
    void Reserve(int size)
    {
        if (size > m_capacity) m_capacity = Math.Max(size, m_usage == BufferUsageARB.StreamDraw ? m_capacity * 2 : 0);
        device.Gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, Handle);
        device.Gl.BufferData(BufferTargetARB.CopyWriteBuffer, (nuint)m_capacity, null, m_usage);
    }
}
