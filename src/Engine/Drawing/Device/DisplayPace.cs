using Engine.Loop;

namespace Engine.Drawing;

/// <summary>
/// The pictures fit the display: every nth refresh shows a new one, so that each is seen equally long and motion is even.
/// </summary>
/// <param name="Refreshes">How many refreshes show the same picture.</param>
readonly record struct DisplayPace(float RefreshRate, int Refreshes)
{
    /// <summary>What a display has that doesn't tell its rate.</summary>
    public const float UsualRate = 60;

    /// <summary>This share of the wanted rate still looks the same, and saves a fast display's card much work.</summary>
    const float Enough = 0.9f;

    public double PictureSeconds => Refreshes / (double)RefreshRate;

    /// <summary>The slowest whole fraction of the display's rate that is still fast enough, and not too fast.</summary>
    public static DisplayPace For(float refreshRate, int wantedRate)
    {
        if (refreshRate <= 0) refreshRate = UsualRate;
        if (wantedRate < 1) wantedRate = (int)UsualRate;

        // A display may be a little faster than the rate that it is sold with.
        int least = (int)MathF.Ceiling(refreshRate / (Time.HighestFrameRate + 1));
        return new DisplayPace(refreshRate, Math.Max((int)(refreshRate / (wantedRate * Enough)), least));
    }
}
