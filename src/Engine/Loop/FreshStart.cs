using Engine.Content;
using Engine.Input;
using Engine.Objects;

namespace Engine.Loop;

/// <summary>Resets the engine's static state to that of a new process, which isolates tests from each other.</summary>
public static class FreshStart
{
    static readonly Lock s_lock = new();
    static Action[] s_resets = [];

    /// <summary>For modules with static state of their own, on any thread. Adding the same again changes nothing.</summary>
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
        // A reset may be the first to use another module, which then joins the list.
        for (int i = 0; i < s_resets.Length; i++) s_resets[i]();
    }
}
