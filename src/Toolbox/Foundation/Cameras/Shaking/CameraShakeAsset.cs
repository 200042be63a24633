namespace Foundation.Cameras;

/// <summary>A shake that scenes share.</summary>
public sealed class CameraShakeAsset : DataAsset
{
    [Authored] public CameraShakeArgs Args { get; set; } = new(0.1f, 0.2f);
}
