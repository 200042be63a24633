using Engine.Drawing;

namespace Driver;

/// <summary>Counts the game's OpenGL objects. They aren't garbage-collected, so whatever isn't deleted leaks.</summary>
sealed record GraphicsObjects(int Shaders, int Textures, int Buffers, int Targets)
{
    /// <summary>OpenGL can't enumerate its objects, but it numbers them from 1 and can test whether a number is in use.</summary>
    const int LastNumber = 50_000;

    [Topic("graphics", "how many shaders, textures, buffers and targets OpenGL holds", OnRequest = true)]
    public static GraphicsObjects Count()
    {
        var gl = GraphicsDevice.Current!.Gl;
        return new GraphicsObjects(Used(gl.IsProgram), Used(gl.IsTexture), Used(gl.IsBuffer), Used(gl.IsFramebuffer));

        static int Used(Func<uint, bool> isUsed) => Enumerable.Range(1, LastNumber).Count(number => isUsed((uint)number));
    }
}
