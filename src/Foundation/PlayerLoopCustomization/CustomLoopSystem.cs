namespace Foundation.PlayerLoopCustomization;

/// <summary>A callback with its position in the frame, and the type that serves as its key.</summary>
public readonly record struct CustomLoopSystem(
    PlayerLoopInjectPoint InjectPoint, Type LoopType, Action Callback, CustomLoopPriority Priority);
