using Engine.Logging;
using Engine.Objects;

namespace Engine.Loop;

/// <summary>Runs frames: every step calls its callbacks in order; one that throws is logged and never stops the rest.</summary>
public static class FrameLoop
{
    static readonly StepCallbacks[] s_steps = CreateSteps();

    /// <summary>Off while nobody will look at the frame; everything but the drawing runs all the same.</summary>
    public static bool IsDrawing { get; set; } = true;

    /// <summary>Among equal orders, what was added first runs first. A callback that is there already stays as it is.</summary>
    public static void Add(FrameStep step, int order, Action callback) => s_steps[(int)step].Add(order, callback);

    public static bool Remove(FrameStep step, Action callback) => s_steps[(int)step].Remove(callback);

    /// <summary>Runs one frame that lasts as long as the given seconds of real time.</summary>
    public static void RunFrame(double seconds)
    {
        Time.BeginFrame(seconds);
        Run(FrameStep.PostedWork);
        Run(FrameStep.Input);
        while (Time.BeginPhysicsStep()) Run(FrameStep.PhysicsStep);
        Time.EndPhysicsSteps();
        for (var step = FrameStep.BeforeUpdate; step <= FrameStep.FrameEnd; step++)
        {
            if (step != FrameStep.Drawing || IsDrawing) Run(step);
        }
    }

    static void Run(FrameStep step) => s_steps[(int)step].Run();

    static StepCallbacks[] CreateSteps()
    {
        var steps = new StepCallbacks[Enum.GetValues<FrameStep>().Length];
        for (int i = 0; i < steps.Length; i++) steps[i] = new StepCallbacks();
        steps[(int)FrameStep.PostedWork].Add(0, MainThread.RunPostedWork);
        steps[(int)FrameStep.PostedWork].Add(0, Scenes.RunNextOperation);
        steps[(int)FrameStep.PhysicsStep].Add(0, ComponentLoops.PhysicsStep);
        steps[(int)FrameStep.PhysicsStep].Add(200, Routines.ResumeAfterPhysics);
        steps[(int)FrameStep.Update].Add(0, ComponentLoops.Update);
        steps[(int)FrameStep.Routines].Add(0, Routines.Resume);
        steps[(int)FrameStep.LateUpdate].Add(0, ComponentLoops.LateUpdate);
        steps[(int)FrameStep.Effects].Add(-100, Graveyard.Empty);
        steps[(int)FrameStep.FrameEnd].Add(0, Routines.ResumeAtFrameEnd);
        steps[(int)FrameStep.FrameEnd].Add(int.MaxValue, Graveyard.Empty);
        return steps;
    }

    /// <summary>The callbacks of one step. Changes made while it runs count from its next run on.</summary>
    sealed class StepCallbacks
    {
        (int Order, Action Callback)[] m_callbacks = [];

        public void Add(int order, Action callback)
        {
            if (Array.Exists(m_callbacks, c => c.Callback == callback)) return;
            int at = m_callbacks.Length;
            while (at > 0 && m_callbacks[at - 1].Order > order) at--;
            m_callbacks = [.. m_callbacks[..at], (order, callback), .. m_callbacks[at..]];
        }

        public bool Remove(Action callback)
        {
            int at = Array.FindIndex(m_callbacks, c => c.Callback == callback);
            if (at < 0) return false;
            m_callbacks = [.. m_callbacks[..at], .. m_callbacks[(at + 1)..]];
            return true;
        }

        public void Run()
        {
            foreach (var (_, callback) in m_callbacks)
            {
                try { callback(); }
                catch (Exception e)
                {
                    var method = callback.Method;
                    EngineLog.Exception(new CallbackException($"Exception in {method.DeclaringType?.Name}.{method.Name}()", e));
                }
            }
        }
    }
}
