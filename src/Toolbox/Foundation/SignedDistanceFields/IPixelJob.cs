namespace Foundation.SignedDistanceFields;

/// <summary>
/// One pass of computing a signed distance field from an image. Each call writes a single pixel. Images are flat, row-major
/// arrays. These are tools for making art, not for running frames.
/// </summary>
public interface IPixelJob
{
    void Execute(int index);
}
