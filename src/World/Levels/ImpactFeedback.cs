using System.Numerics;

namespace Core.Gameplay;

/// <summary>How strong sound and vibration of an impact are.</summary>
static class ImpactFeedback
{
    /// <summary>How much of an impact's strength is lost at <see cref="LevelInPlay.FeedbackMaxDist"/>.</summary>
    const float FarLoss = 0.8f;

    const float StrengthExponent = 0.75f;

    /// <summary>The feedback strength of an impact, from 0 to 1, by its speed and its distance from the camera.</summary>
    public static float StrengthOf(LevelInPlay level, float speed, Vector3 source)
    {
        if (!(speed >= level.FeedbackMinSpeed)) return 0;
        float weakest = level.FeedbackMinStrength;
        float strength = weakest + (1 - weakest) * Share(speed, level.FeedbackMinSpeed, level.FeedbackMaxSpeed);
        var camera = level.GameplayCamera;
        if (camera != null)
        {
            float distance = Vector3.Distance(camera.Owner.Position, source);
            strength *= 1 - FarLoss * Share(distance, level.FeedbackMinDist, level.FeedbackMaxDist);
        }

        return MathF.Pow(strength, StrengthExponent);
    }

    static float Share(float value, float from, float to) => from == to ? 0 : Math.Clamp((value - from) / (to - from), 0, 1);
}
