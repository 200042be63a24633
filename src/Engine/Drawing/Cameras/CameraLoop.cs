using Engine.Loop;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>Renders all cameras in order and presents the result in the window.</summary>
static class CameraLoop
{
    static FramePicture s_picture = null!;
    static Glow? s_glow;

    /// <summary>Called while the GPU is busy with the first camera's scene, to prepare what follows.</summary>
    public static Action? WhileDrawing { get; set; }

    /// <summary>Whether a canvas is attached to one of the cameras.</summary>
    public static Func<bool>? DrawsInterface { get; set; }

    /// <summary>Counts drawn frames.</summary>
    public static int Frame { get; private set; }

    public static SceneRenderer Scene { get; private set; } = null!;

    public static void Draw()
    {
        Frame++;
        if (GraphicsDevice.Current is not { } device) return;
        WindowPicture.DrawnIn = Time.Frame;

        // A new sky is being painted while everything else gets ready.
        if (Sky.Current != null) Sky.Current.Painting(device);
        Prepare(device);
        bool drewWindow = false;
        foreach (var camera in Camera.All)
        {
            camera.MeasureVelocity();
            bool isFirst = camera.Target == null && !drewWindow;
            if (isFirst) s_picture.Begin(DrawQuality.Current, keepsSize: DrawsInterface?.Invoke() == true);
            drewWindow |= isFirst;

            var target = camera.Target ?? s_picture.Target;
            Scene.Draw(camera, target);
            if (isFirst)
            {
                device.Flush();
                WhileDrawing?.Invoke();
            }

            AddGlow(device, camera, target);
            camera.Target?.Resolve();
        }

        if (drewWindow)
        {
            s_picture.Show();
            return;
        }

        device.SetTarget(null);
        device.Clear(Color.Black);
    }

    /// <summary>Draws one camera into its own target, between frames or within them.</summary>
    public static void DrawNow(Camera camera)
    {
        if (GraphicsDevice.Current is not { } device || camera.Target is not { } target) return;
        Prepare(device);
        var before = device.Target;
        Scene.Draw(camera, target);
        AddGlow(device, camera, target);
        target.Resolve();
        device.SetTarget(before);
    }

    static void AddGlow(GraphicsDevice device, Camera camera, RenderTarget target)
    {
        if (camera.Glow > 0 && !DrawQuality.Current.IsLean) (s_glow ??= new Glow(device)).Add(target, camera.Glow);
    }

    static void Prepare(GraphicsDevice device)
    {
        if (Scene != null) return;
        s_picture = new FramePicture(device);
        Scene = new SceneRenderer(device);
    }
}
