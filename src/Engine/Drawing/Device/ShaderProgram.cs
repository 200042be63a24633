using System.Numerics;
using System.Text;
using Engine.Maths;
using Silk.NET.OpenGL;

namespace Engine.Drawing;

/// <summary>
/// A pair of shaders from one file NAME.glsl beside our code, which is built into the program. Its parts begin with the lines
/// "#pragma vertex" and "#pragma fragment"; what stands above them belongs to both, and "#include" draws in other files.
/// </summary>
public sealed unsafe class ShaderProgram
{
    readonly GraphicsDevice m_device;

    ShaderProgram(GraphicsDevice device, uint handle)
    {
        m_device = device;
        Handle = handle;
    }

    internal uint Handle { get; }

    /// <summary>Compiles the file with the given names defined. Costs milliseconds, so keep the program.</summary>
    public static ShaderProgram Load(GraphicsDevice device, string name, params ReadOnlySpan<string> defines)
    {
        var gl = device.Gl;
        string[] parts = ReadSource(name).Split("#pragma vertex");
        string[] stages = parts[1].Split("#pragma fragment");
        var head = new StringBuilder("#version 330 core\n");
        foreach (string define in defines) head.Append("#define ").Append(define).Append('\n');
        head.Append(parts[0]);

        uint vertex = Compile(gl, ShaderType.VertexShader, name, $"{head}{stages[0]}");
        uint fragment = Compile(gl, ShaderType.FragmentShader, name, $"{head}{stages[1]}");
        uint program = gl.CreateProgram();
        gl.AttachShader(program, vertex);
        gl.AttachShader(program, fragment);
        gl.LinkProgram(program);
        if (gl.GetProgram(program, ProgramPropertyARB.LinkStatus) == 0)
            throw new InvalidOperationException($"{name}.glsl can't be linked: {gl.GetProgramInfoLog(program)}");
        gl.DeleteShader(vertex);
        gl.DeleteShader(fragment);
        return new ShaderProgram(device, program);
    }

    /// <summary>The number of a uniform, to be kept for setting it; -1, which may be set in vain, if the shaders don't use it.</summary>
    public int Find(string uniform) => m_device.Gl.GetUniformLocation(Handle, uniform);

    /// <summary>Reads a sampler from a texture unit for good.</summary>
    public void SetSampler(string uniform, int unit) => Set(Find(uniform), unit);

    public void Set(int uniform, int value)
    {
        m_device.Use(this);
        m_device.Gl.Uniform1(uniform, value);
    }

    public void Set(int uniform, float value)
    {
        m_device.Use(this);
        m_device.Gl.Uniform1(uniform, value);
    }

    public void Set(int uniform, Vector2 value)
    {
        m_device.Use(this);
        m_device.Gl.Uniform2(uniform, value.X, value.Y);
    }

    public void Set(int uniform, Vector3 value)
    {
        m_device.Use(this);
        m_device.Gl.Uniform3(uniform, value.X, value.Y, value.Z);
    }

    public void Set(int uniform, Vector4 value)
    {
        m_device.Use(this);
        m_device.Gl.Uniform4(uniform, value.X, value.Y, value.Z, value.W);
    }

    public void Set(int uniform, ReadOnlySpan<Vector4> values)
    {
        m_device.Use(this);
        fixed (Vector4* p = values) m_device.Gl.Uniform4(uniform, (uint)values.Length, (float*)p);
    }

    /// <summary>Shaders write <c>matrix * vector</c> for what is <c>vector * matrix</c> here.</summary>
    public void Set(int uniform, in Matrix4x4 value)
    {
        m_device.Use(this);
        fixed (Matrix4x4* p = &value) m_device.Gl.UniformMatrix4(uniform, 1, false, (float*)p);
    }

    static uint Compile(GL gl, ShaderType type, string name, string source)
    {
        uint shader = gl.CreateShader(type);
        gl.ShaderSource(shader, source);
        gl.CompileShader(shader);
        if (gl.GetShader(shader, ShaderParameterName.CompileStatus) != 0) return shader;
        throw new InvalidOperationException($"{name}.glsl can't be compiled: {gl.GetShaderInfoLog(shader)}");
    }

    static string ReadSource(string name)
    {
        const string Include = "#include ";
        using var stream = typeof(ShaderProgram).Assembly.GetManifestResourceStream(name + ".glsl")
            ?? throw new FileNotFoundException($"There is no shader file {name}.glsl.");
        using var reader = new StreamReader(stream);
        var source = new StringBuilder();
        while (reader.ReadLine() is { } line)
        {
            if (line.StartsWith(Include, StringComparison.Ordinal)) source.Append(ReadSource(line[Include.Length..].Trim(' ', '"')));
            else source.Append(line).Append('\n');
        }

        return source.ToString();
    }
}
