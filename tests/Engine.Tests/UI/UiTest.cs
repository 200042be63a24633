using System.Numerics;
using Engine.Input;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Events;

namespace Engine.Tests.UI;

/// <summary>A canvas on which one unit is one pixel, an event system, and simulated touches.</summary>
public abstract class UiTest : EngineTest
{
    static UiTest()
    {
        PlayerInput.Connect();
        Canvases.Connect();
    }

    protected UiTest()
    {
        Screen.Resize(1080, 1920);
        Root = new SceneObject("canvas").Add<Canvas>().Owner;
        System = new SceneObject("events").Add<EventSystem>();
    }

    protected SceneObject Root { get; }

    protected EventSystem System { get; }

    /// <summary>An object whose lower left corner lies at a place of its parent.</summary>
    protected SceneObject Box(string name, float x, float y, float width, float height, SceneObject? parent = null)
    {
        var o = new SceneObject(name, parent != null ? parent : Root);
        var rect = o.Add<Rect>();
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (Vector2.Zero, Vector2.Zero, new Vector2(0.5f));
        (rect.Size, rect.AnchoredPosition) = (new Vector2(width, height), new Vector2(x + width / 2, y + height / 2));
        return o;
    }

    /// <summary>A <see cref="Box"/> that catches touches.</summary>
    protected SceneObject Patch(string name, float x, float y, float width, float height, SceneObject? parent = null)
    {
        var o = Box(name, x, y, width, height, parent);
        o.Add<Surface>();
        return o;
    }

    protected static void Press(float x, float y, int id = Touch.MouseId) => Play(InputKind.TouchBegan, x, y, id);

    protected static void MoveTo(float x, float y, int id = Touch.MouseId) => Play(InputKind.TouchMoved, x, y, id);

    protected static void Release(float x, float y, int id = Touch.MouseId) => Play(InputKind.TouchEnded, x, y, id);

    protected static void Tap(float x, float y)
    {
        Press(x, y);
        Release(x, y);
    }

    protected static void Hit(Key key)
    {
        PlayerInput.Report(new InputEvent(InputKind.KeyDown, Key: key));
        PlayerInput.Report(new InputEvent(InputKind.KeyUp, Key: key));
        RunFrames(1);
    }

    protected static void Play(InputKind kind, float x, float y, int id = Touch.MouseId)
    {
        PlayerInput.Report(new InputEvent(kind, id, new Vector2(x, y)));
        RunFrames(1);
    }

    protected sealed class Surface : Graphic;
}
