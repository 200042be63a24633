namespace Engine.Drawing;

/// <summary>What a shader's uniform holds.</summary>
enum UniformKind
{
    Float,
    Vector2,
    Vector3,
    Vector4,
    Integer,
    Texture,
}
