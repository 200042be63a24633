using Engine.Drawing;

namespace Foundation.Rendering;

/// <summary>Sets a camera's clear flags at its start and again shortly after, to override other start-up code.</summary>
public sealed class CameraSettings : Component
{
    /// <summary>By then all other code has finished setting up the camera.</summary>
    const float SettleSeconds = 0.25f;

    [Authored] public Camera Camera { get; set; } = null!;

    [Authored] public ClearFlags ClearFlags { get; set; } = ClearFlags.Nothing;

    public override void OnStart()
    {
        Apply();
        DelayedUpdate().Forget();
    }

    async Promise DelayedUpdate()
    {
        await Promise.Wait(SettleSeconds);
        await Promise.Yield();
        await Promise.Yield();
        Apply();
    }

    void Apply()
    {
        if (Camera != null) Camera.ClearFlags = ClearFlags;
    }
}
