namespace Foundation.Rendering;

/// <param name="FPS">Frames a second.</param>
/// <param name="RenderInterval">Only every nth frame is drawn.</param>
public readonly record struct RenderingState(int FPS, int RenderInterval = 1)
{
    public override string ToString() => $"{{FPS: {FPS}, RenderInterval: {RenderInterval}}}";
}
