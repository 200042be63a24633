using Engine.Loop;

namespace Foundation.PlayerLoopCustomization;

/// <summary>Runs the framework's parts at fixed points of each frame. One that throws is logged and stops no other.</summary>
public static class PlayerLoopUtility
{
    public static void AddCustomLoopSystem(Action update, PlayerLoopInjectPoint point, CustomLoopPriority priority) =>
        FrameLoop.Add(StepOf(point), (int)priority, update);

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
