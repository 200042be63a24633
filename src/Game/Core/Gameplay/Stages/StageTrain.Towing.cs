using System.Numerics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Computes each stage's travel while one tows the others: a chain's slack is taken up before it pulls.</summary>
public sealed partial class StageTrain
{
    /// <summary>How gently a chain takes up its load: from this share of its slack before it's tight to as much after.</summary>
    const float TowTakeUpBlend = 0.3f;

    /// <summary>
    /// How far a towed stage has come: it waits until the chain is tight, follows, and closes up between the release and the
    /// end.
    /// </summary>
    /// <param name="lead">How far the stage has come that pulls it.</param>
    public static float TowedDistance(float t, float lead, float slack, float releaseStart, float end)
    {
        if (slack <= 0.0001f) return lead;
        float tight = lead / slack;
        if (tight >= 1 + TowTakeUpBlend) tight = 1;
        else if (tight > 1 - TowTakeUpBlend)
        {
            float beyond = tight - (1 - TowTakeUpBlend);
            tight -= beyond * beyond / (4 * TowTakeUpBlend);
        }

        float closed = releaseStart < end ? Mathx.SmoothStep((t - releaseStart) / (end - releaseStart)) : 1;
        return lead - tight * slack * (1 - closed);
    }

    /// <summary>The last stage pulls the others to the left, past the camera.</summary>
    /// <param name="from">The stage that stood in play at first.</param>
    /// <param name="driverTravel">How far the last stage has come since; to the left it is positive.</param>
    public void PlacePulled(int from, float driverTravel, float t, float duration, float[] travel)
    {
        travel[Last] = driverTravel;
        for (int i = Last - 1; i >= 0; i--) travel[i] = TowedDistance(t, travel[i + 1], SlackAfter(i), 0.5f * duration, duration);
        float inPlay = StripX(from);
        for (int i = 0; i <= Last; i++) Put(i, Origin + (m_x[i] - inPlay - travel[i]) * Right);
    }

    /// <summary>
    /// The front of the chained stages pulls with the exit's ease, and the others follow. A stage that isn't chained to the
    /// one that leaves drives in by itself; what is behind it goes with it.
    /// </summary>
    /// <param name="from">The stage that leaves.</param>
    public void Travel(int from, float t, float total, float exitDistance, float enterDistance, float[] travel)
    {
        int front = from;
        while (ChainAfter(front - 1) != null && m_level.StageRoot(front - 1) != null) front--;
        float peak = OvershootPeakTime(m_settings.ExitEase);
        if (peak < 1) total = peak * m_settings.ExitDuration;
        float releaseStart = MathF.Min(0.5f * m_settings.ExitDuration, 0.75f * total);
        float lead = Eased(m_settings.ExitEase, t, m_settings.ExitDuration) * exitDistance;
        for (int i = 0; i <= front; i++) travel[i] = lead;
        for (int i = front + 1; i <= Last; i++)
        {
            if (ChainAfter(i - 1) != null) travel[i] = TowedDistance(t, travel[i - 1], SlackAfter(i - 1), releaseStart, total);
            else if (i == from + 1)
                travel[i] = Eased(m_settings.EnterEase, t - m_settings.EnterDelay, m_settings.EnterDuration) * enterDistance;
            else travel[i] = travel[i - 1];
        }
    }

    public Vector3[] RememberPlaces()
    {
        var places = new Vector3[Last + 1];
        for (int i = 0; i <= Last; i++) places[i] = m_level.StageRoot(i) != null ? m_level.StageRoot(i).Position : default;
        return places;
    }

    public void PlaceMoved(Vector3[] places, float[] travel)
    {
        for (int i = 0; i <= Last; i++) Put(i, places[i] + travel[i] * Right);
    }

    /// <summary>Puts a stage somewhere, and keeps those behind it as far behind as they were.</summary>
    public void MoveFrom(int stage, Vector3 position)
    {
        var way = position - m_level.StageRoot(stage).Position;
        for (int i = stage; i <= Last; i++) Put(i, m_level.StageRoot(i).Position + way);
    }

    /// <summary>When a curve is furthest beyond its end; 1 if it never is.</summary>
    static float OvershootPeakTime(Curve curve)
    {
        const int samples = 64;
        float end = curve.Evaluate(1), most = end, peak = 1;
        for (int i = 0; i < samples; i++)
        {
            float value = curve.Evaluate((float)i / samples);
            if (value > most) (most, peak) = (value, (float)i / samples);
        }

        return most > end + 0.0001f ? peak : 1;
    }

    static float Eased(Curve ease, float t, float duration) => ease.Evaluate(duration > 0 ? Math.Clamp(t / duration, 0, 1) : 1);

    float SlackAfter(int stage)
    {
        var chain = ChainAfter(stage);
        return chain != null ? chain.Geometry.Slack : 0;
    }
}
