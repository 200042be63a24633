using System.Numerics;
using Engine.Loop;
using Engine.Objects;
using Engine.UI;

namespace Bench;

/// <summary>
/// The logic of a frame in which little happens: 1,000 objects of which a tenth move, and 300 interface elements.
/// </summary>
static class FrameBench
{
    const int Frames = 2000;

    public static void Run()
    {
        MainThread.Claim();
        FrameLoop.IsDrawing = false;
        Canvases.Connect();
        for (int i = 0; i < 1000; i++)
        {
            var o = new SceneObject("object");
            if (i % 10 == 0) o.Add<Mover>();
        }

        var canvas = new SceneObject("canvas").Add<Canvas>();
        for (int i = 0; i < 300; i++) new SceneObject("element", canvas.Owner).Add<Image>();
        for (int i = 0; i < 200; i++) FrameLoop.RunFrame(1 / 60.0);

        Samples.Take(Frames, static () => FrameLoop.RunFrame(1 / 60.0)).Print("quiet frame");
    }

    sealed class Mover : Component
    {
        public override void OnUpdate() => Owner.LocalPosition += new Vector3(0.01f, 0, 0);
    }
}
