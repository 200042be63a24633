using Engine.Audio;
using Engine.Content;
using Engine.Device;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Input;
using Engine.Languages;
using Engine.Objects;
using Engine.UI;

namespace Engine.Loop;

/// <summary>Resets the engine's static state to that of a new process, which isolates tests from each other.</summary>
public static class FreshStart
{
    static readonly Lock s_lock = new();
    static Action[] s_resets = [];

    /// <summary>Those of classes above the engine.</summary>
    public static IReadOnlyList<Action> Resets => s_resets;

    /// <summary>
    /// For classes above the engine that have something to close or to stop, on any thread. Adding the same again changes nothing.
    /// </summary>
    public static void Add(Action reset)
    {
        lock (s_lock)
        {
            if (!s_resets.Contains(reset)) s_resets = [.. s_resets, reset];
        }
    }

    public static void Run()
    {
        MainThread.Reset();
        Scenes.Clear();
        Routines.Clear();
        PlayerInput.Reset();
        Screen.Reset();
        Time.Reset();
        App.Reset();
        Assets.Clear();
        Preferences.Reset();
        Catalogue.Reset();
        Localization.Reset();
        PhysicsWorld.Reset();
        AudioMixer.Reset();
        DrawQuality.Current = DrawQuality.Full;
        ShaderValues.Global.Clear();
        SpriteAtlas.Reset();
        Canvases.Reset();
        // A reset may be the first to use another module, which then joins the list.
        for (int i = 0; i < s_resets.Length; i++) s_resets[i]();
    }
}
