using Silk.NET.OpenGL;

namespace Engine.Drawing;

/// <summary>A vertex array object: maps a shader's inputs to one or more buffers.</summary>
public sealed unsafe class VertexArray(GraphicsDevice device) : IDisposable
{
    internal uint Handle { get; private set; } = device.Gl.GenVertexArray();

    /// <summary>The indices have 16 bits, and otherwise 32.</summary>
    internal bool HasShortIndices { get; set; }

    /// <summary>Reads attributes from a buffer of elements of the given size, one for each vertex or for each instance.</summary>
    public void Attach(GpuBuffer buffer, int elementSize, bool perInstance, params ReadOnlySpan<VertexAttribute> attributes)
    {
        var gl = device.Gl;
        device.Bind(this);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer.Handle);
        foreach (var a in attributes)
        {
            uint location = (uint)a.Location;
            gl.EnableVertexAttribArray(location);
            gl.VertexAttribPointer(location, a.Components, TypeOf(a.Type), a.Normalized, (uint)elementSize, (void*)a.Offset);
            gl.VertexAttribDivisor(location, perInstance ? 1u : 0);
        }
    }

    public void AttachIndices(GpuBuffer buffer)
    {
        device.Bind(this);
        device.Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, buffer.Handle);
    }

    public void Dispose()
    {
        device.ForgetVertexArray(Handle);
        device.Gl.DeleteVertexArray(Handle);
        Handle = 0;
    }

    static VertexAttribPointerType TypeOf(VertexNumber number) => number switch
    {
        VertexNumber.HalfFloat => VertexAttribPointerType.HalfFloat,
        VertexNumber.Byte => VertexAttribPointerType.UnsignedByte,
        _ => VertexAttribPointerType.Float,
    };
}

/// <summary>How the numbers of a <see cref="VertexAttribute"/> are stored.</summary>
public enum VertexNumber
{
    Float,

    /// <summary>A float of 16 bits.</summary>
    HalfFloat,

    Byte,
}
