namespace Foundation.PlayerLoopCustomization;

/// <summary>Where in a frame code without a component of its own can run.</summary>
public enum PlayerLoopInjectPoint
{
    BeforeUpdate = 0,
    AfterUpdate = 1,

    /// <summary>After the late updates and the sound.</summary>
    AfterLateUpdate = 2,

    FrameEnd = 3,
}
