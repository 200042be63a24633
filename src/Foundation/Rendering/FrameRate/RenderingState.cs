namespace Foundation.Rendering;

/// <param name="FPS">Frames a second.</param>
/// <param name="RenderInterval">Only every so many of them are drawn.</param>
public readonly record struct RenderingState(int FPS, int RenderInterval = 1)
{
    public override string ToString() => $"{{FPS: {FPS}, RenderInterval: {RenderInterval}}}";
}
