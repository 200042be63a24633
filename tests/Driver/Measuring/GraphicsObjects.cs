using Engine.Drawing;

namespace Driver;

/// <summary>What OpenGL holds for the game. No collector frees any of it, so whatever isn't deleted piles up.</summary>
sealed record GraphicsObjects(int Shaders, int Textures, int Buffers, int Targets)
{
    /// <summary>OpenGL lists nothing, but it numbers its objects from 1 on and knows which numbers are in use.</summary>
    const int LastNumber = 50_000;

    [Topic("graphics", "how many shaders, textures, buffers and targets OpenGL holds", OnRequest = true)]
    public static GraphicsObjects Count()
    {
        var gl = GraphicsDevice.Current!.Gl;
        return new GraphicsObjects(Used(gl.IsProgram), Used(gl.IsTexture), Used(gl.IsBuffer), Used(gl.IsFramebuffer));

        static int Used(Func<uint, bool> isUsed) => Enumerable.Range(1, LastNumber).Count(number => isUsed((uint)number));
    }
}
