namespace Foundation.PlayerLoopCustomization;

/// <summary>A callback with its place in the frame, and the type that it is found and removed by.</summary>
public readonly record struct CustomLoopSystem(
    PlayerLoopInjectPoint InjectPoint, Type LoopType, Action Callback, CustomLoopPriority Priority);
