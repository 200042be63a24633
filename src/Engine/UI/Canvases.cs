using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Content;
using Engine.Drawing;
using Engine.Input;
using Engine.Languages;
using Engine.Loop;
using Engine.Objects;
using Engine.UI.Fonts;
using Engine.UI.Layout;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>Registry of the running canvases, and their update just before drawing.</summary>
public static class Canvases
{
    /// <summary>The order of overlays within the drawing step: after the cameras.</summary>
    public const int DrawingOrder = 100;

    static readonly List<Canvas> s_canvases = [];
    static bool s_isUpdating;

    /// <summary>Called once a frame before canvases are drawn, also in unseen frames: the last chance to lay out.</summary>
    public static event Action? WillDraw;

    /// <summary>In creation order.</summary>
    public static ReadOnlySpan<Canvas> All => CollectionsMarshal.AsSpan(s_canvases);

    /// <summary>
    /// Adds to a list all graphics that would catch a touch at a place of the window, those in front first. Groups that
    /// let touches through are taken into account.
    /// </summary>
    public static void FindTouched(Vector2 screenPoint, List<Graphic> into)
    {
        var sheets = Sheets.All;
        for (int i = sheets.Length - 1; i >= 0; i--)
        {
            var entries = sheets[i].Entries;
            var ray = sheets[i].Canvas.RayAt(screenPoint);
            for (int k = entries.Count - 1; k >= 0; k--)
            {
                var graphic = entries[k].Graphic;
                if (graphic.CatchesTouches && graphic.IsActiveAndEnabled
                    && graphic.IsHit(ray) && CanvasGroup.TakesTouches(graphic.Owner))
                {
                    into.Add(graphic);
                }
            }
        }
    }

    /// <summary>Does at once what is otherwise done before drawing.</summary>
    public static void UpdateNow()
    {
        if (s_isUpdating) return;
        s_isUpdating = true;
        try
        {
            FitAll();
            Layouts.Update();
            Listeners.Notify(WillDraw);
            Layouts.Update();
            Text.UpdatePending();
        }
        finally { s_isUpdating = false; }
    }

    /// <summary>
    /// Prepares what a screen draws with before it is switched on, so that its first frame needn't wait: pictures are decoded in the
    /// background, shaders are compiled at once.
    /// </summary>
    /// <returns>Whether all pictures are there.</returns>
    public static bool Prepare(SceneObject screen)
    {
        if (GraphicsDevice.Current is not { } device) return true;
        bool isReady = true;
        foreach (var component in screen.Components)
        {
            if (component is IPictured { Picture: var picture } && picture != null)
            {
                picture.ReadAhead();
                isReady &= picture.IsReady;
            }

            if (component is Graphic { Material: var material } && material != null) CanvasPainter.Of(device).Prepare(material);
            if (component is ITemplateUser { Template: var template } && template != null) isReady &= Prepare(template);
        }

        foreach (var child in screen.Children) isReady &= Prepare(child);
        return isReady;
    }

    /// <summary>
    /// To be called when a screen is switched on: it is drawn as soon as its pictures are read, and no frame waits for them.
    /// </summary>
    public static void DrawWhenRead(SceneObject screen)
    {
        if (Texture.ReadsAhead && GraphicsDevice.Current != null) UnreadScreens.Add(screen);
    }

    /// <summary>Registered by the program's start.</summary>
    public static void Connect()
    {
        Assets.AddLoader(Font.Load);
        FrameLoop.Add(FrameStep.Effects, 1000, UpdateNow);
        FrameLoop.Add(FrameStep.Effects, 1001, UnreadScreens.Update);
        FrameLoop.Add(FrameStep.Drawing, DrawingModule.CameraOrder - 1, Sheets.Update);
        FrameLoop.Add(FrameStep.Drawing, DrawingOrder, DrawOverlays);
        CameraLoop.WhileDrawing = Sheets.LoadTextures;
        CameraLoop.DrawsInterface = Sheets.HasOneBeforeCamera;
        Screen.Resized += FitAll;
        Localization.SelectedLocaleChanged += Text.ChangeLanguage;
    }

    internal static void Add(Canvas canvas) => s_canvases.Add(canvas);

    internal static void Remove(Canvas canvas) => s_canvases.Remove(canvas);

    /// <summary>Something joined or left the canvases, or is sorted differently.</summary>
    internal static void Reorder() => Sheets.Forget();

    internal static void DrawOverlays()
    {
        if (GraphicsDevice.Current is not { } device) return;
        device.SetTarget(null);

        // One world unit is a pixel. Depth is flattened, so that nothing that turns is cut off at the screen's plane.
        var projection = Matrix4x4.CreateScale(2f / Screen.Width, 2f / Screen.Height, 0) * Matrix4x4.CreateTranslation(-1, -1, 0);
        foreach (var sheet in Sheets.All)
        {
            if (sheet.Camera == null) sheet.Draw(device, projection);
        }
    }

    static void FitAll()
    {
        for (int i = 0; i < s_canvases.Count; i++) s_canvases[i].Fit();
    }

    internal static void Reset()
    {
        WillDraw = null;
        UnreadScreens.Clear();
        Screen.BottomStrip = 0;
        Text.Reset();
        BakedGlyphs.Forget();
    }
}

/// <summary>A component that puts copies of a template on its screen while that is shown.</summary>
public interface ITemplateUser
{
    SceneObject? Template { get; }
}
