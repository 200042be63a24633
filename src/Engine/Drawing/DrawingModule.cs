using Engine.Content;
using Engine.Input;
using Engine.Loop;

namespace Engine.Drawing;

/// <summary>Registers rendering with the frame loop, and its asset loaders with the assets.</summary>
public static class DrawingModule
{
    /// <summary>All cameras. Interface overlays draw at order 100, over the finished picture.</summary>
    public const int CameraOrder = 0;

    /// <summary>Called by the program's start, with or without a window. Calling it again changes nothing.</summary>
    public static void Connect()
    {
        Assets.AddLoader(Texture.Load);
        Assets.AddLoader(SpriteAtlas.Load);
        Assets.AddLoader(SpriteAtlas.LoadSprite);
        Assets.AddLoader(MeshModel.LoadMesh);
        FrameLoop.Add(FrameStep.Effects, 0, ParticleLoop.Update);
        FrameLoop.Add(FrameStep.Drawing, CameraOrder, CameraLoop.Draw);
        FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder + 1, TextureBudget.EndFrame);
        Screen.Resized -= TextureBudget.FitToWindow;
        Screen.Resized += TextureBudget.FitToWindow;
    }
}
