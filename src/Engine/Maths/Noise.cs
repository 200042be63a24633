namespace Engine.Maths;

/// <summary>Smooth noise over a plane: near points have near values, and the same point always has the same one.</summary>
public static class Noise
{
    static readonly byte[] s_shuffle = CreateShuffle();

    /// <summary>From 0 to 1, and 0.5 at whole coordinates.</summary>
    public static float Perlin(float x, float y)
    {
        float floorX = MathF.Floor(x), floorY = MathF.Floor(y);
        int cellX = (int)floorX & 255, cellY = (int)floorY & 255;
        float dx = x - floorX, dy = y - floorY;

        int left = s_shuffle[cellX] + cellY, right = s_shuffle[(cellX + 1) & 255] + cellY;
        float near = float.Lerp(Slope(left, dx, dy), Slope(right, dx - 1, dy), Fade(dx));
        float far = float.Lerp(Slope(left + 1, dx, dy - 1), Slope(right + 1, dx - 1, dy - 1), Fade(dx));
        return Math.Clamp(0.5f + 0.5f * float.Lerp(near, far, Fade(dy)), 0, 1);
    }

    static float Fade(float t) => t * t * t * (t * (t * 6 - 15) + 10);

    /// <summary>The share of one corner of a cell: the offset from it along one of eight directions.</summary>
    static float Slope(int corner, float dx, float dy)
    {
        int direction = s_shuffle[corner & 255] & 7;
        float first = direction < 4 ? dx : dy, second = direction < 4 ? dy : dx;
        return ((direction & 1) == 0 ? first : -first) + ((direction & 2) == 0 ? second : -second) * 0.5f;
    }

    static byte[] CreateShuffle()
    {
        byte[] shuffle = new byte[256];
        for (int i = 0; i < 256; i++) shuffle[i] = (byte)i;
        new Random(1).Shuffle(shuffle);
        return shuffle;
    }
}
