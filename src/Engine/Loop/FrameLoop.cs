using Engine.Objects;

namespace Engine.Loop;

/// <summary>Runs frames: every step calls its callbacks in order; one that throws is logged and never stops the rest.</summary>
public static class FrameLoop
{
    /// <summary>Names the components' late updates for <see cref="AddNextTo"/>.</summary>
    public const string LateUpdates = $"{nameof(FrameStep.LateUpdate)}+{nameof(ComponentLoops)}";

    static readonly StepCallbacks[] s_steps = CreateSteps();

    /// <summary>Off while nobody will look at the frame; everything but the drawing runs all the same.</summary>
    public static bool IsDrawing { get; set; } = true;

    /// <summary>Drawing has fallen behind: a further frame follows this one before anything is drawn.</summary>
    public static bool IsCatchingUp { get; internal set; }

    /// <summary>Among equal orders, what was added first runs first. A callback that is there already stays as it is.</summary>
    /// <param name="system">What the callback is known as; the class that declares it unless given.</param>
    public static void Add(FrameStep step, int order, Action callback, Type? system = null) =>
        s_steps[(int)step].Add(order, callback, system);

    /// <summary>Adds a callback directly before or after the first system of a name; false if there is none.</summary>
    /// <param name="target">A system's full type name, "Step+Class" for the one in that step, or a step for its very edge.</param>
    public static bool AddNextTo(string target, bool before, Action callback, Type? system = null) =>
        Array.Exists(s_steps, step => step.AddNextTo(target, before, callback, system));

    /// <summary>Removes all callbacks of a system from all steps.</summary>
    public static void RemoveSystem(Type system)
    {
        foreach (var step in s_steps) step.RemoveSystem(system);
    }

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

    internal static void Run(FrameStep step) => s_steps[(int)step].Run();

    static StepCallbacks[] CreateSteps()
    {
        var steps = new StepCallbacks[Enum.GetValues<FrameStep>().Length];
        for (int i = 0; i < steps.Length; i++) steps[i] = new StepCallbacks((FrameStep)i);
        steps[(int)FrameStep.PostedWork].Add(0, MainThread.RunPostedWork);
        steps[(int)FrameStep.PostedWork].Add(0, Scenes.RunNextOperation);
        steps[(int)FrameStep.PhysicsStep].Add(0, ComponentLoops.PhysicsStep);
        steps[(int)FrameStep.PhysicsStep].Add(200, Routines.ResumeAfterPhysics);
        steps[(int)FrameStep.Update].Add(0, ComponentLoops.Update);
        steps[(int)FrameStep.Routines].Add(0, Routines.Resume);
        steps[(int)FrameStep.LateUpdate].Add(0, ComponentLoops.LateUpdate);
        steps[(int)FrameStep.Effects].Add(-100, DestroyQueue.Flush);
        steps[(int)FrameStep.FrameEnd].Add(0, Routines.ResumeAtFrameEnd);
        steps[(int)FrameStep.FrameEnd].Add(int.MaxValue, DestroyQueue.Flush);
        return steps;
    }
}
