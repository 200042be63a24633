using Engine.Loop;

namespace Foundation.PlayerLoopCustomization;

/// <summary>Runs the framework's parts at fixed points of each frame. One that throws is logged and stops no other.</summary>
public static class PlayerLoopUtility
{
    /// <param name="systemType">What it is found and removed by; the class that declares the callback unless given.</param>
    public static void AddCustomLoopSystem(
        Action update, PlayerLoopInjectPoint point, CustomLoopPriority priority, Type? systemType = null) =>
        FrameLoop.Add(StepOf(point), (int)priority, update, systemType);

    public static void AddCustomLoopSystems(params ReadOnlySpan<CustomLoopSystem> systems)
    {
        foreach (var system in systems) AddCustomLoopSystem(system.Callback, system.InjectPoint, system.Priority, system.LoopType);
    }

    /// <summary>Runs a callback directly before or after another system. Nothing happens if there is none of that name.</summary>
    /// <param name="targetSystemType">As <see cref="FrameLoop.AddNextTo"/> takes it.</param>
    public static void AddCustomLoopSystemRelative(
        string targetSystemType, bool injectBefore, Action callback, Type? customSystemType = null) =>
        FrameLoop.AddNextTo(targetSystemType, injectBefore, callback, customSystemType);

    /// <summary>Removes every system of the type, wherever it runs.</summary>
    public static void RemoveCustomLoopSystem(Type type) => FrameLoop.RemoveSystem(type);

    public static void RemoveCustomLoopSystem(Action update, PlayerLoopInjectPoint point) =>
        FrameLoop.Remove(StepOf(point), update);

    static FrameStep StepOf(PlayerLoopInjectPoint point) => point switch
    {
        PlayerLoopInjectPoint.BeforeUpdate => FrameStep.BeforeUpdate,
        PlayerLoopInjectPoint.AfterUpdate => FrameStep.AfterUpdate,
        PlayerLoopInjectPoint.AfterLateUpdate => FrameStep.AfterLateUpdate,
        PlayerLoopInjectPoint.FrameEnd => FrameStep.FrameEnd,
        _ => throw new ArgumentOutOfRangeException(nameof(point), point, null),
    };
}

/// <summary>A callback with its position in the frame, and the type that serves as its key.</summary>
public readonly record struct CustomLoopSystem(
    PlayerLoopInjectPoint InjectPoint, Type LoopType, Action Callback, CustomLoopPriority Priority);
