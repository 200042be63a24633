using System.Numerics;
using System.Text;
using Engine.Content;
using Silk.NET.OpenGL;

namespace Engine.Drawing;

/// <summary>
/// A vertex and a fragment shader from one file NAME.glsl, under content/shaders or embedded in the program. The stages begin at
/// the lines "#pragma vertex" and "#pragma fragment"; the code above them is shared, and "#include" inserts other files.
/// </summary>
public sealed unsafe class ShaderProgram
{
    /// <summary>Where shaders find the block of scene.glsl.</summary>
    internal const uint SceneBinding = 0;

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
        Release(gl, program, vertex);
        Release(gl, program, fragment);

        var result = new ShaderProgram(device, program);
        result.SetBlock("Scene", SceneBinding);
        return result;
    }

    internal int AttributeCount => m_device.Gl.GetProgram(Handle, ProgramPropertyARB.ActiveAttributes);

    internal int UniformCount => m_device.Gl.GetProgram(Handle, ProgramPropertyARB.ActiveUniforms);

    /// <summary>A uniform's location; -1 if the shaders don't use it, and setting that does nothing.</summary>
    public int Find(string uniform) => m_device.Gl.GetUniformLocation(Handle, uniform);

    /// <summary>Binds a sampler uniform to a texture unit permanently.</summary>
    public void SetSampler(string uniform, int unit) => Set(Find(uniform), unit);

    /// <summary>Lets a uniform block, if there is one, read from this binding of the device.</summary>
    public void SetBlock(string name, uint binding)
    {
        uint block = m_device.Gl.GetUniformBlockIndex(Handle, name);
        if (block != uint.MaxValue) m_device.Gl.UniformBlockBinding(Handle, block, binding);
    }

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

    internal (string Name, int Location) Attribute(int index)
    {
        string name = m_device.Gl.GetActiveAttrib(Handle, (uint)index, out _, out _);
        return (name, m_device.Gl.GetAttribLocation(Handle, name));
    }

    internal (string Name, UniformKind Kind) Uniform(int index)
    {
        string name = m_device.Gl.GetActiveUniform(Handle, (uint)index, out _, out var type);
        return (name, type switch
        {
            UniformType.Float => UniformKind.Float,
            UniformType.FloatVec2 => UniformKind.Vector2,
            UniformType.FloatVec3 => UniformKind.Vector3,
            UniformType.FloatVec4 => UniformKind.Vector4,
            UniformType.Sampler2D => UniformKind.Texture,
            _ => UniformKind.Integer,
        });
    }

    /// <summary>A uniform's initializer in the shader, as in <c>uniform float speed = 1;</c></summary>
    internal Vector4 InitialValue(string uniform, UniformKind kind)
    {
        var value = Vector4.Zero;
        if (kind is UniformKind.Float or UniformKind.Vector2 or UniformKind.Vector3 or UniformKind.Vector4)
            m_device.Gl.GetUniform(Handle, Find(uniform), (float*)&value);
        return value;
    }

    static uint Compile(GL gl, ShaderType type, string name, string source)
    {
        uint shader = gl.CreateShader(type);
        gl.ShaderSource(shader, source);
        gl.CompileShader(shader);
        if (gl.GetShader(shader, ShaderParameterName.CompileStatus) != 0) return shader;
        throw new InvalidOperationException($"{name}.glsl can't be compiled: {gl.GetShaderInfoLog(shader)}");
    }

    /// <summary>The linked program needs it no more, but an attached shader would stay in memory.</summary>
    static void Release(GL gl, uint program, uint shader)
    {
        gl.DetachShader(program, shader);
        gl.DeleteShader(shader);
    }

    static string ReadSource(string name)
    {
        const string Include = "#include ";
        string file = $"shaders/{name}.glsl";
        using var stream = ContentFiles.Exists(file)
            ? ContentFiles.Open(file)
            : typeof(ShaderProgram).Assembly.GetManifestResourceStream(name + ".glsl")
                ?? throw new FileNotFoundException($"There is no shader file {name}.glsl.");
        using var reader = new StreamReader(stream);
        var source = new StringBuilder();
        while (reader.ReadLine() is { } line)
        {
            if (line.StartsWith(Include, StringComparison.Ordinal)) source.Append(ReadSource(line[Include.Length..].Trim('"')));
            else source.Append(line).Append('\n');
        }

        return source.ToString();
    }
}
