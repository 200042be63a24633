namespace Foundation.SignedDistanceFields;

/// <summary>
/// A step on the way from a picture to a field that tells how far each pixel is from the nearest edge. It works out one pixel
/// and touches no other. Pictures are rows of numbers. These are tools for making art, not for running frames.
/// </summary>
public interface IPixelJob
{
    void Execute(int index);
}
