using System.Numerics;
using Engine.Loop;
using Engine.Maths;

namespace Core.UI;

/// <summary>Lets the letters of a word jump one after the other, and sets them on an arc.</summary>
public sealed class LogoCharAnimation : Component
{
    const float SmallestScale = 0.001f;

    readonly List<Vector3> m_restPositions = [];

    /// <summary>In reading order.</summary>
    [Authored] public List<SceneObject> Chars { get; set; } = [];

    [Authored] public float PerCharDuration { get; set; } = 0.3f;

    [Authored] public float CharInterval { get; set; } = 0.03f;

    /// <summary>Scales the vertical position curves to units.</summary>
    [Authored] public float PositionYScale { get; set; } = 0.02f;

    /// <summary>This curve and the next two are sampled by a letter's own animation time, from 0 to 1.</summary>
    [Authored]
    public Curve ScaleCurve { get; set; } = new(
        new CurveKey(0.0010025f, 0.99182f, 3.09056f), new CurveKey(0.41521f, 1.70017f, 0.06264f),
        new CurveKey(0.5391f, 1.59214f, -1.69139f), new CurveKey(0.7353f, 0.91774f, -1.03287f), new CurveKey(1, 1, -0.018524f));

    [Authored]
    public Curve PositionYCurve { get; set; } = new(
        new CurveKey(0, 0), new CurveKey(0.43515f, 0.96215f), new CurveKey(0.82443f, -0.058301f, -3.51306f), new CurveKey(1, 0));

    [Authored]
    public Curve RotationCurve { get; set; } = new(
        new CurveKey(0, 0, -57.46432f), new CurveKey(0.16417f, -6.55745f), new CurveKey(0.55384f, 9.75519f, 0.64878f),
        new CurveKey(0.89873f, -0.6142f, -31.63899f), new CurveKey(1.0028f, 0));

    /// <summary>This curve and the next two are sampled by a letter's position in the word, from 0 to 1.</summary>
    [Authored] public Curve ScaleOverText { get; set; } = new(new CurveKey(0, 1), new CurveKey(0.5f, 1.00241f), new CurveKey(1, 1));

    [Authored]
    public Curve PositionYOverText { get; set; } = new(
        new CurveKey(0.00099945f, 1.28955f, 89.12088f), new CurveKey(0.50015f, 22.05668f, -0.074129f),
        new CurveKey(0.99982f, -4.98636f, -88.46823f));

    [Authored]
    public Curve RotationOverText { get; set; } = new(
        new CurveKey(0.0044594f, 6, -13.33455f), new CurveKey(0.45444f, -0.00033569f, -14.62427f),
        new CurveKey(0.89429f, -7, -10.66644f));

    [Authored] public bool UsesUnscaledTime { get; set; }

    double Now => UsesUnscaledTime ? Time.UnscaledNow : Time.Now;

    public override void OnCreate()
    {
        m_restPositions.AddRange(Chars.Select(static letter => letter != null ? letter.LocalPosition : Vector3.Zero));
        Pose(0);
    }

    public override void OnEnable() => PlayAsync().Forget();

    public async Promise PlayAsync()
    {
        double start = Now;
        float duration = CharInterval * (Chars.Count - 1) + PerCharDuration;
        while (this != null && Now - start < duration)
        {
            Pose((float)(Now - start));
            await Promise.Yield();
        }

        for (int i = 0; i < Chars.Count; i++) ApplyChar(i, 1);
    }

    public void ApplyChar(int index, float time)
    {
        var letter = Chars[index];
        if (letter == null) return;
        float place = Chars.Count > 1 ? index / (Chars.Count - 1f) : 0;
        float scale = MathF.Max(ScaleCurve.Evaluate(time), SmallestScale) * MathF.Max(ScaleOverText.Evaluate(place), SmallestScale);
        float lift = (PositionYCurve.Evaluate(time) + PositionYOverText.Evaluate(place)) * PositionYScale;
        letter.LocalScale = new Vector3(scale);
        letter.LocalPosition = m_restPositions[index] + Vector3.UnitY * lift;
        letter.LocalEulerAngles = Vector3.UnitZ * (RotationCurve.Evaluate(time) + RotationOverText.Evaluate(place));
    }

    void Pose(float elapsed)
    {
        for (int i = 0; i < Chars.Count; i++) ApplyChar(i, Math.Clamp((elapsed - CharInterval * i) / PerCharDuration, 0, 1));
    }
}
