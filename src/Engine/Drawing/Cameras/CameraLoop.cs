using System.Numerics;

namespace Engine.Drawing;

/// <summary>Draws what all cameras see, one after the other.</summary>
static class CameraLoop
{
    public static void Draw()
    {
        if (GraphicsDevice.Current is not { } device) return;
        device.SetTarget(null);
        device.Clear(Maths.Color.Black);
        foreach (var camera in Camera.All) Draw(device, camera);
        device.SetTarget(null);
    }

    static void Draw(GraphicsDevice device, Camera camera)
    {
        device.SetTarget(camera.Target);
        var area = camera.PixelRect;
        device.SetViewport((int)area.X, (int)area.Y, (int)area.Width, (int)area.Height);
        var view = camera.View;
        SortedDrawables.Draw(new DrawContext(device, camera, view, view * camera.Projection, area.Size));
    }
}
